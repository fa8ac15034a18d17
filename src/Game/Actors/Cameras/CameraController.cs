using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Attacks.Feel;

namespace Velmoor.Game.Actors.Cameras;

/// <summary>
/// The camera of the game: it follows the hero, sees him larger in a wide window unless he fights a boss, steps back in a very
/// narrow one, shakes and pulses.
/// </summary>
public sealed class CameraController : Singleton
{
    private const float PortraitAspect = 0.5625f;
    private const float WideAspect = 1.2f;
    private const float WideFieldOfView = 32.5f;
    private const float WideOffset = -1f; // to the south, where foes shoot from up to 9 metres
    private const float ZoomSeconds = 1.2f;
    private const float MostLean = 2.5f; // the hero must see where he flees to
    private const float LeanSpeed = 3f;

    private Routine? _pulse;
    private float _uprightFieldOfView;
    private float _uprightOffset;
    private float _zoom; // 0 upright, 1 wide
    private float _lean; // metres to the east

    public static CameraController? Instance => Newest<CameraController>();

    /// <summary>A pulse of the field of view begins.</summary>
    public EventList OnFOVLerpEvents { get; } = new();

    public required Camera MainCamera { get; init; }
    public required FollowCamera VirtualCamera { get; init; }

    /// <summary>A veil over the far end of the picture, unseen until it gets a colour.</summary>
    public required Image FakeFog { get; init; }

    /// <summary>Width by height of the narrowest window for which it steps back further.</summary>
    public float AspectRatioThreshold { get; set; } = 0.46205357f;

    public float DistanceAtAspectRatioThreshold { get; set; } = 30f;

    /// <summary>Also in all wider windows.</summary>
    public float DistanceAt1080x1920 { get; set; } = 26f;

    public int DefaultCullingMask { get; private set; }
    public float DefaultWorldViewFOV { get; private set; }

    /// <summary>Whom the hero fights, and then sees fall.</summary>
    private static Boss? BossInPicture =>
        Scene.InPlay<Boss>() is [var boss, ..] && (StatsBarBoss.IsBossFightActive || boss.IsDead) ? boss : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        DefaultCullingMask = MainCamera.CullingMask;
        DefaultWorldViewFOV = _uprightFieldOfView = MainCamera.FieldOfView;
        _uprightOffset = VirtualCamera.Offset.Z;
        FitWindow();
        Zoom(float.PositiveInfinity);
    }

    protected override void OnFrameUpdate()
    {
        FitWindow(); // the player may resize it
        Zoom(Time.Delta);
        Lean(Time.Delta * LeanSpeed);
    }

    public static bool IsObjectVisible(BoxCollider collider) =>
        Instance?.MainCamera.Sees(collider.Bounds.Center, (collider.Bounds.HalfSize * 0.5f).Length()) == true;

    public void SetTarget(Transform target) => ChangeFollowTarget(target);

    public void ChangeFollowTarget(Transform target)
    {
        VirtualCamera.Follow = target;
        VirtualCamera.Snap();
    }

    public void ChangeLookAtTarget(Transform? target) => VirtualCamera.LookAt = target;

    public void ShakeCamera(float amplitude, float duration) => CombatFeelDirector.Instance?.PlayCameraImpact(amplitude, duration);

    public void SetFakeFogColor(Color color) => (FakeFog.Color, FakeFog.Enabled) = (color, color.A > 0);

    public void SetCullingMask(int mask) => MainCamera.CullingMask = mask;

    public void RestoreDefaultCullingMask() => MainCamera.CullingMask = DefaultCullingMask;

    /// <summary>Goes to a field of view and comes back. A new pulse takes over from a running one.</summary>
    public void LerpCameraFOV(float targetFOV, float duration)
    {
        _pulse?.Stop();
        _pulse = Start(Pulse(targetFOV, duration));
        OnFOVLerpEvents.Invoke();
    }

    private void FitWindow()
    {
        var span = AspectRatioThreshold - PortraitAspect;
        var narrowness = span == 0f ? 0f : Math.Clamp((Screen.Aspect - PortraitAspect) / span, 0f, 1f);
        VirtualCamera.Distance = float.Lerp(DistanceAt1080x1920, DistanceAtAspectRatioThreshold, narrowness);
    }

    /// <summary>A boss waits far in the north, and is tall: from near, its face would be outside the picture.</summary>
    private void Zoom(float seconds)
    {
        var goal = Screen.Aspect >= WideAspect && BossInPicture is null ? 1f : 0f;
        if (_zoom == goal)
            return;

        var step = seconds / ZoomSeconds;
        _zoom = Math.Clamp(goal, _zoom - step, _zoom + step);
        var share = Curves.SmoothStep(_zoom);
        DefaultWorldViewFOV = float.Lerp(_uprightFieldOfView, WideFieldOfView, share);
        VirtualCamera.Offset = VirtualCamera.Offset with { Z = float.Lerp(_uprightOffset, WideOffset, share) };
        if (_pulse is not { IsRunning: true })
            MainCamera.FieldOfView = DefaultWorldViewFOV;
    }

    /// <summary>A staff reaches farther than half an upright window shows: who fought with it was struck by a boss out of the picture.</summary>
    private void Lean(float most)
    {
        var goal = 0f;
        if (BossInPicture is { } boss && VirtualCamera.Follow is { } hero)
        {
            var halfWidth = MathF.Tan(float.DegreesToRadians(DefaultWorldViewFOV / 2f)) * VirtualCamera.Distance * Screen.Aspect;
            var aside = boss.Transform.Position.X - hero.Position.X;
            var outside = MathF.Abs(aside) + boss.Agent.Radius - halfWidth;
            var lean = MathF.Min(outside, 3f * MostLean - outside); // a distant boss stays out of the picture anyway
            goal = MathF.CopySign(Math.Clamp(lean, 0f, MostLean), aside);
        }

        var change = Math.Clamp(goal - _lean, -most, most);
        _lean += change;
        VirtualCamera.Offset += Vector3.UnitX * change;
    }

    private IEnumerator<Wait> Pulse(float target, float seconds)
    {
        var (start, half) = (MainCamera.FieldOfView, seconds * 0.5f);
        for (var passed = 0f; passed < seconds; passed += Time.Delta)
        {
            MainCamera.FieldOfView = passed < half
                ? float.Lerp(start, target, passed / half)
                : float.Lerp(target, DefaultWorldViewFOV, (passed - half) / half);
            yield return Wait.Frame;
        }

        MainCamera.FieldOfView = DefaultWorldViewFOV;
    }

    [Template("GameCamera")]
    private static void Build(SceneObject root)
    {
        var fog = root.AddChild("FakeFog", new Canvas { IsWide = true }).Object.AddChild("Fog", new Image
        {
            Shade = Shade.Down(Color.White, Color.Clear),
            Enabled = false,
            CatchesPointer = false,
        });
        fog.Between(0f, 0.6f, 1f, 1f);
        var (camera, follower) = (root.Add<Camera>(), root.Add<FollowCamera>());
        root.Add(new CameraController { MainCamera = camera, VirtualCamera = follower, FakeFog = fog });
        root.Add(new TalkCamera { Camera = camera, Follower = follower });
        root.Add<OcclusionController>();
    }
}
