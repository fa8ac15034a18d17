using Raylib_cs;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>Draws the world of a game once a frame, for every camera. Only a window adds it to a game.</summary>
public sealed class WorldRenderer : EngineSystem
{
    private const float ShadowReach = 3f; // metres outside the picture from which a shadow may fall into it
    private const float MiddleOfBody = 0.8f;
    private const float PreloadMargin = 10f; // metres outside the picture in which ground gets ready
    private const int PreloadsInPlay = 2; // pieces of ground at a time
    private const int PreloadsUnderCover = 16;
    private const int PictureStep = 16; // pixels by which a picture grows, or a window that is being stretched would need a new one each frame
    private const float MostPlainPixels = 768f * 480f; // of any picture of the world; the interface stays sharp
    private const float MostPicturePixels = 2048f * 2048f;

    private readonly bool _isFine;
    private readonly Dictionary<CameraPicture, (Camera Camera, RenderTarget Target)> _pictures = [];
    private Painter? _painter;
    private PartCollector? _parts;
    private SoftFocus? _softFocus;
    private RenderTarget? _window;
    private EdgeSmoothing? _edgeSmoothing;
    private (float Time, Vector3 Eye, Vector2 Size) _blurredAt;

    /// <param name="isFine">False is for machines without a graphics card: fewer pixels and plainer shading.</param>
    public WorldRenderer(bool isFine)
    {
        _isFine = isFine;
        Portraits = new PortraitStudio(() => Painter);
    }

    public PortraitStudio Portraits { get; }

    /// <inheritdoc cref="Painter.IsDry"/>
    public bool IsDry
    {
        get => Painter.IsDry;
        set => Painter.IsDry = value;
    }

    public override FramePhase Phase => FramePhase.Drawing;

    /// <summary>It would add to the next picture what it added to the last: a blurred world that stands still, or none at all.</summary>
    internal bool IsStill => _pictures.Count == 0 && !WorldCover.IsAnyInPlay
        && (Camera.Main is not { } main || (Backdrop.Blur >= 1f && _blurredAt == PoseOf(main)));

    /// <summary>What the last frame took, for measurements.</summary>
    public (int Parts, int DrawCalls, int Loads) Drawn => (Parts.Count, Painter.DrawCalls, Painter.Loads);

    /// <summary>Made for the first picture of the world, so that a splash screen waits for none of its shaders and buffers.</summary>
    private Painter Painter => _painter ??= new Painter(_isFine);

    private Preloader Preloader => field ??= new Preloader(Painter);
    private PartCollector Parts => _parts ??= new PartCollector(Painter);
    private QuadCollector Quads => field ??= new QuadCollector(Painter);
    private SoftFocus SoftFocus => _softFocus ??= new SoftFocus();

    public override void Dispose()
    {
        foreach (var (_, target) in _pictures.Values)
            target.Dispose();
        _window?.Dispose();
        _edgeSmoothing?.Dispose();
        _softFocus?.Dispose();
        _painter?.Dispose();
    }

    protected internal override void Step()
    {
        _parts?.Count = 0;
        _painter?.DrawCalls = 0;
        _painter?.Loads = 0;
        var main = Camera.Main;
        foreach (var camera in Camera.InPlay)
        {
            if (camera.Picture is { ShownWidth: > 0f } picture)
                Draw(camera, TargetOf(picture, camera));
        }

        FreePictures();
        if (WorldCover.IsAnyInPlay)
            PrepareUnderCover(main);
        else if (main is not null)
            Show(main, Backdrop.Blur);
    }

    private static (float Time, Vector3 Eye, Vector2 Size) PoseOf(Camera camera) => (Time.Now, camera.Transform.Position, Screen.Size);

    /// <summary>
    /// Has the ground made, and then draws the world once, sharp and blurred: what a first picture takes long for, such as shaders to
    /// compile, happens while nobody looks.
    /// </summary>
    private void PrepareUnderCover(Camera? main)
    {
        var wasInTheMaking = WorldCover.IsGroundInTheMaking;
        WorldCover.IsGroundInTheMaking = main is not null && !Preload(main, ShadowReach, PreloadsUnderCover);
        if (wasInTheMaking && !WorldCover.IsGroundInTheMaking && main is not null)
            Show(main, blur: 0.5f);
    }

    private void Show(Camera main, float blur)
    {
        if (blur < 1f)
            DrawWindow(main);
        if (blur <= 0f)
            return;
        if (_blurredAt != PoseOf(main)) // behind a screen that pauses, the world stands still
        {
            _blurredAt = PoseOf(main);
            Draw(main, SoftFocus.Target);
            SoftFocus.Blur();
        }

        SoftFocus.Target.Show(Screen.Width, Screen.Height, blur);
    }

    /// <inheritdoc cref="Preloader.Prepare"/>
    private bool Preload(Camera camera, float around, int most) =>
        Preloader.Prepare(camera.View, camera.GroundAt(new Vector2(0.5f)) ?? camera.Transform.Position, around, most);

    private void DrawWindow(Camera main)
    {
        var scale = _isFine ? Screen.RenderScale : MathF.Min(1f, MathF.Sqrt(MostPlainPixels / (Screen.Width * Screen.Height)));
        var size = Screen.Size * scale;
        if (_window is null || _window.Width != (int)size.X || _window.Height != (int)size.Y)
        {
            _window?.Dispose();
            _window = new RenderTarget((int)size.X, (int)size.Y);
        }

        Draw(main, _window);
        if (IsDry)
            return;
        if (_isFine)
            (_edgeSmoothing ??= new EdgeSmoothing()).Show(_window, Screen.Width, Screen.Height);
        else
            _window.Show(Screen.Width, Screen.Height);
    }

    /// <summary>Has the pixels that are seen, and up to twice as many each way, so that edges are smooth.</summary>
    private RenderTarget TargetOf(CameraPicture picture, Camera camera)
    {
        var seen = MathF.Ceiling(picture.ShownWidth / PictureStep) * PictureStep;
        var most = MathF.Sqrt((_isFine ? MostPicturePixels : MostPlainPixels) * picture.Width / picture.Height);
        var width = (int)MathF.Min(seen * 2f, most);
        if (_pictures.TryGetValue(picture, out var known))
        {
            if (known.Target.Width == width)
                return known.Target;
            known.Target.Dispose();
        }

        var target = new RenderTarget(width, width * picture.Height / picture.Width);
        picture.TextureId = target.Texture.Id;
        _pictures[picture] = (camera, target);
        return target;
    }

    /// <summary>A picture goes with its camera: large ones take tens of megabytes on the card.</summary>
    private void FreePictures()
    {
        foreach (var (picture, (camera, target)) in _pictures)
        {
            if (camera.Exists())
                continue;
            picture.TextureId = 0;
            target.Dispose();
            _pictures.Remove(picture);
        }
    }

    private void Draw(Camera camera, RenderTarget target)
    {
        camera.AnnounceDrawing();
        var view = camera.View;
        var mood = camera.Mood ?? (camera.Picture is null ? Daylight.Current : Daylight.Plain);
        target.Background = camera.Picture is null ? mood.Haze : null;

        Preload(camera, ShadowReach, most: int.MaxValue); // what is seen must be there: all begins before the first is waited for
        if (camera.Picture is null)
            Preload(camera, PreloadMargin, PreloadsInPlay);
        Painter.Clear();
        Painter.HasFilm = camera.HasFilm;
        Parts.HasContours = mood.Contour.A > 0;
        Parts.Background = _isFine ? float.PositiveInfinity : camera.Background;
        Quads.Subject = Parts.Subject = camera.Subject.OrNull();
        Painter.InSight = Parts.Subject?.Transform.Position + Vector3.UnitY * MiddleOfBody;
        Painter.FocusDistance = (view.Eye.Y - camera.GroundHeight) / MathF.Max(0.1f, -view.Forward.Y);
        Quads.Relief = camera.Picture is null ? AreaInPlay.Relief : null; // the stage of a portrait is level
        foreach (var renderer in Renderer.InPlay)
        {
            if ((camera.CullingMask & (1 << renderer.Object.Layer)) != 0)
                Collect(renderer, view, target.Height);
        }

        var ground = GroundSeen(view, camera.GroundHeight);
        foreach (var lamp in Lamp.InPlay)
        {
            var place = lamp.Transform.Position;
            if (view.Sees(place, lamp.Range))
                Painter.AddLamp(place, lamp.Range, lamp.Color, lamp.StrengthNow * mood.LampStrength, Vector3.Distance(place, ground.Center) - lamp.Range);
        }

        Painter.Paint(view, mood, Time.Now, ground, target);
        if (camera.Picture is null)
            Painter.ForgetUnwanted(isAreaNew: WorldCover.IsAnyInPlay);
    }

    private void Collect(Renderer renderer, in View view, int pixels)
    {
        switch (renderer)
        {
            case Models.Model model:
                Parts.Add(model, view, pixels, ShadowReach);
                break;
            case Models.Scenery scenery:
                Parts.Add(scenery, view, pixels, ShadowReach);
                break;
            case Surface surface:
                Parts.Add(surface, view);
                break;
            case Effects.Shards shards:
                Parts.Add(shards);
                break;
            case Effects.ParticleSystem { IsOnScreen: true }:
                break; // belongs to the interface
            case Effects.ParticleSystem { Settings.Form: Effects.ParticleForm.Solid } chips:
                Parts.Add(chips);
                break;
            default:
                Quads.Add(renderer, view);
                break;
        }
    }

    /// <summary>A circle round the ground in the picture. Its size changes in steps, or shadows would shimmer.</summary>
    private static (Vector3 Center, float Radius) GroundSeen(in View view, float height)
    {
        var above = view.Eye.Y - height;
        var farthest = MathF.Max(26f, above / MathF.Max(0.1f, -view.Forward.Y) * 1.5f);
        Span<Vector3> corners = stackalloc Vector3[4];
        var center = Vector3.Zero;
        for (var i = 0; i < 4; i++)
        {
            var way = view.DirectionAt(new Vector2(i & 1, i >> 1));
            var length = way.Y < -0.01f ? MathF.Min(above / -way.Y, farthest) : farthest;
            corners[i] = (view.Eye + way * length) with { Y = height };
            center += corners[i] / 4f;
        }

        var radius = 0f;
        foreach (var corner in corners)
            radius = MathF.Max(radius, Vector3.Distance(corner, center));
        return (center, MathF.Ceiling((radius + 1f) / 2f) * 2f);
    }
}
