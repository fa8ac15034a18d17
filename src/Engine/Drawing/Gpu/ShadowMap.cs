using Raylib_cs;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>What the sun sees: how far its light gets at every spot of the visible ground.</summary>
internal sealed class ShadowMap : IDisposable
{
    private const float Depth = 70f;

    private readonly int _size;
    private readonly uint _buffer;
    private readonly uint _texture;

    public ShadowMap(int size)
    {
        _size = size;
        _buffer = Rlgl.LoadFramebuffer();
        Rlgl.EnableFramebuffer(_buffer);
        _texture = Rlgl.LoadTextureDepth(size, size, false);
        Rlgl.FramebufferAttach(_buffer, _texture, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        if (!Rlgl.FramebufferComplete(_buffer))
            throw new InvalidOperationException("This graphics driver refuses the shadow map");
        Rlgl.DisableFramebuffer();
    }

    /// <summary>From the world to what the sun sees.</summary>
    public Matrix4x4 SunView { get; private set; }

    /// <summary>Covers a round piece of ground. It moves in whole texels, or the edges of shadows would crawl.</summary>
    public void Aim(Vector3 center, float radius, Vector3 direction)
    {
        direction = Vector3.Normalize(direction);
        var right = Vector3.Normalize(Vector3.Cross(MathF.Abs(direction.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY, direction));
        var up = Vector3.Cross(direction, right);
        var texel = 2f * radius / _size;
        var across = MathF.Round(Vector3.Dot(center, right) / texel) * texel;
        var along = MathF.Round(Vector3.Dot(center, up) / texel) * texel;
        var depth = Vector3.Dot(center, direction);
        SunView = new Matrix4x4(
            right.X / radius, up.X / radius, direction.X * 2f / Depth, 0f,
            right.Y / radius, up.Y / radius, direction.Y * 2f / Depth, 0f,
            right.Z / radius, up.Z / radius, direction.Z * 2f / Depth, 0f,
            -across / radius, -along / radius, -depth * 2f / Depth, 1f);
    }

    public void Begin()
    {
        Rlgl.EnableFramebuffer(_buffer);
        Rlgl.Viewport(0, 0, _size, _size);
        Rlgl.ColorMask(false, false, false, false);
    }

    public void End()
    {
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.DisableFramebuffer();
    }

    /// <summary>Binds the map high up, where the drawing library does not reach.</summary>
    public void Bind(GpuProgram program)
    {
        const int Slot = 10;
        Rlgl.ActiveTextureSlot(Slot);
        Rlgl.EnableTexture(_texture);
        program.Set("shadowMap", Slot);
        Rlgl.ActiveTextureSlot(0);
    }

    public void Dispose()
    {
        Rlgl.UnloadFramebuffer(_buffer);
        Rlgl.UnloadTexture(_texture);
    }
}
