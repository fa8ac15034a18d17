using Raylib_cs;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>
/// Draws one picture at a time: fill its lists, then <see cref="Paint"/>. It knows parts, surfaces and quads,
/// no scene objects.
/// </summary>
internal sealed class Painter : IDisposable
{
    private const int FramesUntilForgotten = 600;
    private const float SightRadius = 1.5f;
    private const float InFrontOfBodies = 0.7f; // metres: what bursts inside a body is seen in front of it

    // The card calls corners that run clockwise a back; with x to the right and z away from us they are our fronts.
    private const int HideBacks = 0;
    private const int HideFronts = 1;

    private readonly Dictionary<SurfaceKind, GpuProgram> _programs;
    private readonly GpuProgram _shadows;
    private readonly GpuProgram _outlines;
    private readonly GpuProgram _quads;
    private readonly ShadowMap _shadowMap;
    private readonly ChanceMap _chance = new();
    private readonly Dictionary<MeshData, SurfaceBatch> _surfaces = [];
    private readonly Vector4[] _lamps = new Vector4[Shaders.MostLamps];
    private readonly Vector3[] _lampColours = new Vector3[Shaders.MostLamps];
    private readonly float[] _lampsFar = new float[Shaders.MostLamps];
    private int _lampCount;
    private int _frame;

    /// <param name="isFine">False is for machines without a graphics card: plainer shading and coarser shadows.</param>
    public Painter(bool isFine)
    {
        IsFine = isFine;
        _programs = Enum.GetValues<SurfaceKind>().ToDictionary(kind => kind, kind => isFine ? Shaders.Compile(kind) : PlainShaders.Compile(kind));
        _shadows = new GpuProgram(Shaders.ShadowVertex, Shaders.ShadowFragment);
        _outlines = new GpuProgram(Shaders.OutlineVertex, Shaders.OutlineFragment);
        _quads = new GpuProgram(Shaders.QuadVertex, Shaders.QuadFragment);
        _shadowMap = new ShadowMap(isFine ? 2048 : 1024);
        Parts = new PartKit(isFine);
        SubjectParts = new PartKit(isFine);
    }

    public bool IsFine { get; }

    /// <summary>The camera wants haze, clouds, rich colours and soft shadows.</summary>
    public bool HasFilm { get; set; } = true;

    /// <summary>Does everything but the drawing itself, so that the processor's part can be measured without a graphics card.</summary>
    public bool IsDry { get; set; }

    /// <summary>The middle of the <see cref="Cameras.Camera.Subject"/>.</summary>
    public Vector3? InSight { get; set; }

    /// <summary>Metres from the eye to the ground in the middle of the picture. Haze counts from there.</summary>
    public float FocusDistance { get; set; }

    /// <summary>Counts on until somebody sets it back.</summary>
    public int DrawCalls { get; set; }

    /// <summary>Meshes that were sent to the card. Counts on, too.</summary>
    public int Loads { get; set; }

    /// <summary>All that is solid but the <see cref="SubjectParts"/>.</summary>
    public PartKit Parts { get; }

    /// <summary>The body of the <see cref="Cameras.Camera.Subject"/>, drawn after all that floats, or he would drown in it.</summary>
    public PartKit SubjectParts { get; }

    /// <summary>What lies flat on the ground: drawn over it and under everything that stands.</summary>
    public QuadBatch Marks { get; } = new();

    /// <summary>What floats in the air. It never covers the <see cref="Cameras.Camera.Subject"/>.</summary>
    public QuadBatch Air { get; } = new();

    /// <summary>What burns or bleeds on the <see cref="Cameras.Camera.Subject"/>: the only thing that floats before him.</summary>
    public QuadBatch OnSubject { get; } = new();

    public void Clear()
    {
        Parts.Clear();
        SubjectParts.Clear();
        foreach (var surface in _surfaces.Values)
            surface.Batch.Clear();
        Marks.Clear();
        Air.Clear();
        OnSubject.Clear();
        _lampCount = 0;
    }

    /// <summary>A mesh of its own, such as a piece of ground.</summary>
    public ref PartInstance Add(MeshData mesh, SurfaceKind kind)
    {
        Load(mesh);
        var surface = _surfaces[mesh];
        surface.Kind = kind;
        return ref surface.Batch.Add();
    }

    /// <summary>Sends a mesh to the card, unless it is there.</summary>
    public void Load(MeshData mesh)
    {
        if (Keeps(mesh))
            return;
        _surfaces[mesh] = new SurfaceBatch(new PartBatch(IsFine ? mesh : mesh.Coarse?.Invoke() ?? mesh, capacity: 1)) { LastWanted = _frame };
        Loads++;
    }

    /// <summary>Whether the card has a mesh. Whoever asks wants it, so it stays there for a while.</summary>
    public bool Keeps(MeshData mesh)
    {
        if (!_surfaces.TryGetValue(mesh, out var surface))
            return false;
        surface.LastWanted = _frame;
        return true;
    }

    /// <param name="far">Metres from its light to the middle of the picture: the nearest lamps are drawn.</param>
    public void AddLamp(Vector3 place, float range, Color color, float strength, float far)
    {
        var index = _lampCount;
        if (index < Shaders.MostLamps)
            _lampCount++;
        else if (_lampsFar.Max() is var farthest && far < farthest)
            index = Array.IndexOf(_lampsFar, farthest);
        else
            return;

        _lamps[index] = new Vector4(place, range);
        _lampColours[index] = Linear(color) * strength;
        _lampsFar[index] = far;
    }

    /// <summary>Draws into the framebuffer that is bound, which has this size in pixels.</summary>
    /// <param name="groundSeen">A round piece of ground that holds all that is visible, for the shadows.</param>
    public void Paint(in View view, Mood mood, float time, (Vector3 Center, float Radius) groundSeen, RenderTarget target)
    {
        Rlgl.DrawRenderBatchActive();
        Parts.Upload();
        SubjectParts.Upload();
        foreach (var surface in _surfaces.Values)
            surface.Batch.Upload();

        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(HideBacks);

        _shadowMap.Aim(groundSeen.Center, groundSeen.Radius, mood.SunDirection);
        _shadowMap.Begin();
        Clear(IsDry);
        _shadows.Use();
        _shadows.Set("viewProjection", _shadowMap.SunView);
        _shadows.Set("time", time);
        Rlgl.SetCullFace(HideFronts); // lit sides can't shade themselves then
        DrawBodies(Parts, asShadow: true);
        DrawBodies(SubjectParts, asShadow: true);
        DrawSurfaces(SurfaceKind.Standing);
        Rlgl.SetCullFace(HideBacks);
        _shadowMap.End();

        target.Begin();
        Clear(IsDry);
        Light(_programs[SurfaceKind.Standing], view, mood, time);
        SetSight(_programs[SurfaceKind.Standing]);
        DrawBodies(Parts); // first, so that the ground behind it costs nothing
        DrawSurfaces(SurfaceKind.Standing);
        foreach (var kind in (ReadOnlySpan<SurfaceKind>)[SurfaceKind.Ground, SurfaceKind.Water])
        {
            Light(_programs[kind], view, mood, time, isFloor: true);
            DrawSurfaces(kind);
        }

        DrawQuads(Marks, view, mood, time, towardsEye: 0.1f); // over planks and pebbles, under all that is higher than a sole
        DrawOutlines(Parts, view, mood, time);
        DrawQuads(Air, view, mood, time, InFrontOfBodies);
        _programs[SurfaceKind.Standing].Use(); // still lit
        DrawBodies(SubjectParts);
        DrawOutlines(SubjectParts, view, mood, time);
        DrawQuads(OnSubject, view, mood, time, InFrontOfBodies);

        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.SetCullFace(HideFronts); // as the drawing library's own things need it
        Rlgl.DisableDepthTest();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        target.End();
    }

    /// <summary>
    /// Frees the ground that nobody has wanted for some seconds. Call it once for each picture of the world: while a screen hides it,
    /// all is kept.
    /// </summary>
    /// <param name="isAreaNew">What this picture lacks belonged to the last area, and goes at once.</param>
    public void ForgetUnwanted(bool isAreaNew)
    {
        _frame++;
        var framesKept = isAreaNew ? 1 : FramesUntilForgotten;
        foreach (var (mesh, surface) in _surfaces)
        {
            if (_frame - surface.LastWanted <= framesKept)
                continue;
            surface.Batch.Dispose();
            _surfaces.Remove(mesh);
        }
    }

    public void Dispose()
    {
        Parts.Dispose();
        SubjectParts.Dispose();
        foreach (var surface in _surfaces.Values)
            surface.Batch.Dispose();
        Marks.Dispose();
        Air.Dispose();
        OnSubject.Dispose();
        _shadowMap.Dispose();
        _chance.Dispose();
        foreach (var program in _programs.Values)
            program.Dispose();
        _shadows.Dispose();
        _outlines.Dispose();
        _quads.Dispose();
    }

    private static void Clear(bool isDry)
    {
        if (!isDry)
            Rlgl.ClearScreenBuffers();
    }

    private void DrawBodies(PartKit kit, bool asShadow = false)
    {
        for (var i = 0; i < kit.Bodies.Length; i++)
        {
            if (kit.Bodies[i] is { } batch && (IsFine || !asShadow || i % ShapeKit.Levels != ShapeKit.Speck))
                Draw(batch, asShadow);
        }
    }

    private void DrawSurfaces(SurfaceKind kind)
    {
        foreach (var surface in _surfaces.Values)
        {
            if (surface.Kind == kind)
                Draw(surface.Batch);
        }
    }

    private void Draw(PartBatch batch, bool asShadow = false)
    {
        if (batch.Count == 0)
            return;
        if (!IsDry)
            batch.Draw(asShadow);
        DrawCalls++;
    }

    private void SetSight(GpuProgram program) =>
        program.Set("inSight", new Vector4(InSight ?? default, InSight is null ? 0f : SightRadius));

    private void DrawOutlines(PartKit kit, in View view, Mood mood, float time)
    {
        _outlines.Use();
        _outlines.Set("viewProjection", view.ToPicture);
        _outlines.Set("time", time);
        _outlines.Set("eye", view.Eye);
        SetSight(_outlines);
        _outlines.Set("contour", new Vector3(mood.Contour.R, mood.Contour.G, mood.Contour.B) / 255f);
        Rlgl.SetCullFace(HideFronts);
        foreach (var batch in kit.Hulls)
        {
            if (batch is not null)
                Draw(batch);
        }

        Rlgl.SetCullFace(HideBacks);
    }

    private void DrawQuads(QuadBatch batch, in View view, Mood mood, float time, float towardsEye)
    {
        if (batch.IsEmpty)
            return;

        DrawCalls++;
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply); // may draw things of the library and leave its own shader
        Light(_quads, view, mood, time);
        _quads.Set("towardsEye", towardsEye);
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        batch.Draw(IsDry);
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
    }

    private void Light(GpuProgram program, in View view, Mood mood, float time, bool isFloor = false)
    {
        var share = isFloor ? Linear(mood.Floor) : Vector3.One;
        program.Use();
        program.Set("viewProjection", view.ToPicture);
        program.Set("eye", view.Eye);
        program.Set("time", time);
        program.Set("sunView", _shadowMap.SunView);
        program.Set("sunDirection", Vector3.Normalize(mood.SunDirection));
        program.Set("sunColour", Linear(mood.Sun) * mood.SunStrength * share);
        program.Set("skyColour", Linear(mood.Sky) * mood.SkyStrength * share);
        program.Set("bounceColour", Linear(mood.Bounce) * mood.BounceStrength);
        program.Set("limelight", mood.Limelight);
        program.Set("lampStrength", mood.LampStrength);
        program.Set("haze", new Vector4(Linear(mood.Haze), HasFilm ? mood.HazeStrength : 0f));
        program.Set("hazeRange", new Vector2(mood.HazeFrom, mood.HazeTo) + new Vector2(FocusDistance));
        program.Set("taps", IsFine && HasFilm ? 2 : 1);
        program.Set("richness", HasFilm ? 1.12f : 1f);
        program.Set("clouds", HasFilm ? mood.Clouds : 0f);
        program.Set("opening", mood.Opening with { Z = mood.Opening.Z * 0.5f });
        program.Set("lampCount", _lampCount);
        program.Set("lamps", _lamps.AsSpan(0, _lampCount));
        program.Set("lampColours", _lampColours.AsSpan(0, _lampCount));
        _shadowMap.Bind(program);
        _chance.Bind(program);
    }

    private static Vector3 Linear(Color colour) => new(Linear(colour.R), Linear(colour.G), Linear(colour.B));
    private static float Linear(byte channel) => MathF.Pow(channel / 255f, 2.2f);

    private sealed class SurfaceBatch(PartBatch batch)
    {
        public PartBatch Batch { get; } = batch;
        public SurfaceKind Kind { get; set; }
        public int LastWanted { get; set; }
    }
}
