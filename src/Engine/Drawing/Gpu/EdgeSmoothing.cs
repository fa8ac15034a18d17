using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Shows a picture with its edges blurred along their length.</summary>
internal sealed class EdgeSmoothing : IDisposable
{
    private const string FragmentProgram = """
        #version 330
        in vec2 fragTexCoord;
        uniform sampler2D texture0;
        out vec4 result;
        vec3 at(vec2 texels) { return texture(texture0, fragTexCoord + texels / vec2(textureSize(texture0, 0))).rgb; }
        float light(float x, float y) { return dot(at(vec2(x, y)), vec3(0.3, 0.59, 0.11)); }
        void main()
        {
            float a = light(-0.5, -0.5), b = light(0.5, -0.5), c = light(-0.5, 0.5), d = light(0.5, 0.5);
            vec2 along = vec2(c + d - a - b, a + c - b - d);
            along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.06), -3.0, 3.0);
            result = vec4((at(along * -0.5) + at(along * -0.17) + at(along * 0.17) + at(along * 0.5)) / 4.0, 1.0);
        }
        """;

    private readonly Shader _program = Raylib.LoadShaderFromMemory(null, FragmentProgram);

    public void Show(RenderTarget picture, int width, int height)
    {
        Raylib.BeginShaderMode(_program);
        picture.Show(width, height);
        Raylib.EndShaderMode();
    }

    public void Dispose() => Raylib.UnloadShader(_program);
}
