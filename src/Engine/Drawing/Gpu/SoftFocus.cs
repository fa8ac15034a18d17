using Raylib_cs;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>A small picture of the world, smoothed until nothing in it draws the eye.</summary>
internal sealed class SoftFocus : IDisposable
{
    private const int Smaller = 5;
    private const int Rounds = 2;

    private const string FragmentProgram = """
        #version 330
        in vec2 fragTexCoord;
        uniform sampler2D texture0;
        uniform vec2 way;
        out vec4 result;
        void main()
        {
            vec3 sum = texture(texture0, fragTexCoord).rgb * 0.227;
            sum += (texture(texture0, fragTexCoord + way * 1.385).rgb + texture(texture0, fragTexCoord - way * 1.385).rgb) * 0.3162;
            sum += (texture(texture0, fragTexCoord + way * 3.231).rgb + texture(texture0, fragTexCoord - way * 3.231).rgb) * 0.0703;
            result = vec4(sum, 1.0);
        }
        """;

    private readonly Shader _program = Raylib.LoadShaderFromMemory(null, FragmentProgram);
    private RenderTarget? _target;
    private RenderTarget? _other;

    /// <summary>Where the world is to be drawn first.</summary>
    public RenderTarget Target
    {
        get
        {
            var (width, height) = (Math.Max(1, Screen.Width / Smaller), Math.Max(1, Screen.Height / Smaller));
            if (_target is null || _target.Width != width || _target.Height != height)
            {
                FreeTargets();
                _target = new RenderTarget(width, height);
                _other = new RenderTarget(width, height);
            }

            return _target;
        }
    }

    public void Blur()
    {
        for (var i = 0; i < Rounds; i++)
        {
            Smooth(Target, _other!, new Vector2(1f / Target.Width, 0f));
            Smooth(_other!, Target, new Vector2(0f, 1f / Target.Height));
        }
    }

    public void Dispose()
    {
        Raylib.UnloadShader(_program);
        FreeTargets();
    }

    private void FreeTargets()
    {
        _target?.Dispose();
        _other?.Dispose();
    }

    private void Smooth(RenderTarget from, RenderTarget to, Vector2 way)
    {
        Raylib.BeginTextureMode(to.Pixels);
        Raylib.BeginShaderMode(_program);
        Raylib.SetShaderValue(_program, Raylib.GetShaderLocation(_program, "way"), way, ShaderUniformDataType.Vec2);
        from.Show(to.Width, to.Height);
        Raylib.EndShaderMode();
        Raylib.EndTextureMode();
    }
}
