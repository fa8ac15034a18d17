using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>A compiled program with its settings by name.</summary>
internal sealed unsafe class GpuProgram : IDisposable
{
    private readonly Dictionary<string, int> _places = [];
    private readonly Shader _shader;

    public GpuProgram(string vertex, string fragment)
    {
        _shader = Raylib.LoadShaderFromMemory(vertex, fragment);
        if (_shader.Id == 0 || _shader.Id == Rlgl.GetShaderIdDefault())
            throw new InvalidOperationException("A shader does not compile on this machine; the lines above say why");
    }

    public void Use() => Rlgl.EnableShader(_shader.Id);

    public void Set(string name, float value) => Set(name, &value, ShaderUniformDataType.Float);
    public void Set(string name, int value) => Set(name, &value, ShaderUniformDataType.Int);
    public void Set(string name, Vector2 value) => Set(name, &value, ShaderUniformDataType.Vec2);
    public void Set(string name, Vector3 value) => Set(name, &value, ShaderUniformDataType.Vec3);
    public void Set(string name, Vector4 value) => Set(name, &value, ShaderUniformDataType.Vec4);

    public void Set(string name, ReadOnlySpan<Vector3> values)
    {
        fixed (Vector3* data = values)
            Set(name, data, ShaderUniformDataType.Vec3, values.Length);
    }

    public void Set(string name, ReadOnlySpan<Vector4> values)
    {
        fixed (Vector4* data = values)
            Set(name, data, ShaderUniformDataType.Vec4, values.Length);
    }

    /// <summary>The drawing library counts the other way round than System.Numerics.</summary>
    public void Set(string name, Matrix4x4 value) => Rlgl.SetUniformMatrix(Place(name), Matrix4x4.Transpose(value));

    public void Dispose() => Raylib.UnloadShader(_shader);

    private void Set(string name, void* value, ShaderUniformDataType type, int count = 1)
    {
        var place = Place(name);
        if (place >= 0 && count > 0)
            Rlgl.SetUniform(place, value, (int)type, count);
    }

    private int Place(string name)
    {
        if (!_places.TryGetValue(name, out var place))
            _places[name] = place = Raylib.GetShaderLocation(_shader, name);
        return place;
    }
}
