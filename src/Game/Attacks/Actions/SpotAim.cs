using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>The spot at which a launch is aimed, and the circles that show where its shots will lie.</summary>
internal sealed class SpotAim(StylizedAnimationState_BulletLauncher state)
{
    private const string EachFrame = "UpdateAttackIndicator";

    private readonly List<DynamicAttackIndicataor_Sphere> _circles = []; // the state's own, then its copies
    private Vector3? _cachedTarget;
    private bool _hasPreview;

    /// <summary>Takes the place of the owner's target.</summary>
    public Vector3? LockedTarget { get; set; }

    private BulletLauncher Launcher => state.Launcher;
    private bool Follows => state.AnimationData is { AnticipationDuration: > 0f };

    public void Show()
    {
        if (state.AttackIndicator is not { } first)
            return;

        _cachedTarget = GetAimPoint();
        _hasPreview = Launcher.PrepareTargetPreview(GetTargetPosition()); // laid out where the target stands; Update moves it
        var count = Math.Max(1, Launcher.TargetPreviewPoints.Count);
        while (_circles.Count < count)
            _circles.Add(_circles.Count == 0 ? first : first.CreateCopy());
        for (var i = 0; i < _circles.Count; i++)
            _circles[i].Object.Active = i < count;
        Trace("DoAction");
        Update(mayFollow: true);
    }

    /// <summary>Late in each frame, so that the circles stay put while their owner moves.</summary>
    /// <param name="mayFollow">False while the owner is held: then they stay where they are.</param>
    public void Update(bool mayFollow)
    {
        if (state.AttackIndicator is not { Object.Active: true } || _cachedTarget is not { } spot)
            return;

        var speed = state.AttackIndicatorFollowSpeed;
        if (Follows && mayFollow)
            _cachedTarget = spot = Vector3.Lerp(spot, GetAimPoint(), speed > 0f ? MathF.Min(Time.Delta * speed, 1f) : 1f);
        if (_hasPreview)
            Launcher.MoveTargetPreview(spot);

        var points = Launcher.TargetPreviewPoints;
        for (var i = 0; i < _circles.Count; i++)
        {
            _circles[i].Transform.Position = i < points.Count ? points[i].SpawnPosition : spot;
            _circles[i].SetFill(state.AnticipationProgress);
        }

        Trace(EachFrame);
    }

    /// <returns>The center of the launch.</returns>
    public Vector3 AimLauncher()
    {
        Hide();
        var shown = !_hasPreview && Launcher.IsFirePointTarget() ? _cachedTarget : null;
        if ((LockedTarget ?? shown) is { } center)
        {
            Launcher.SetOverrideSpawnPosition(center);
            Trace("HandleActionPointEvent.OverrideApplied");
        }
        else
        {
            Launcher.ClearOverrideSpawnPosition();
            Trace("HandleActionPointEvent.OverrideCleared");
        }

        return LockedTarget ?? _cachedTarget ?? GetTargetPosition();
    }

    public void Release()
    {
        Hide();
        Launcher.ClearTargetPreview();
        Launcher.ClearOverrideSpawnPosition();
        Trace("ReleaseAction");
        (_cachedTarget, _hasPreview) = (null, false);
    }

    private Vector3 GetTargetPosition() => LockedTarget ?? (state.Owner.OrNull()?.Target.OrNull()?.Transform ?? Launcher.Transform).Position;

    private Vector3 GetAimPoint() =>
        LockedTarget is null && state.Owner.OrNull()?.Target.OrNull() is { } target ? state.Foresee(target.Transform) : GetTargetPosition();

    private void Hide()
    {
        foreach (var circle in _circles)
            circle.Object.Active = false;
    }

    private void Trace(string context)
    {
        if (!state.ShowAttackIndicatorDebugLogs || state.AttackIndicator?.Transform is not { } circle)
            return;

        var error = Vector3.Distance(circle.Position, GetTargetPosition());
        if (context == EachFrame && error < state.AttackIndicatorDebugPositionThreshold)
            return;

        var parent = circle.Object.Parent;
        Log.Info($"[BulletLauncherIndicator] {state.Object.Name} {context} target={GetTargetPosition()} cached={_cachedTarget} "
            + $"indicatorWorld={circle.Position} indicatorLocal={circle.LocalPosition} parent={parent?.Name ?? "<null>"} "
            + $"parentWorld={parent?.Transform.Position ?? Vector3.Zero} track={Follows} hasCached={_cachedTarget is not null} error={error:F3}");
    }
}
