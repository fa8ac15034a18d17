using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>Bars the way into a boss room while the boss rests, and tells for how long.</summary>
public sealed class BossRoomEntryBlocker : Component
{
    private const float RefreshSeconds = 0.25f;

    private MapPropLabel? _countdownLabel;
    private float _nextRefresh;

    public required AreaSwitchTrigger EntryTrigger { get; set; }

    /// <summary>What the countdown stands over; the blocker itself when null.</summary>
    public Transform? LabelAnchor { get; set; }

    public List<SceneObject> BlockedObjects { get; set; } = [];
    public List<NavObstacle> BlockingObstacles { get; set; } = [];

    protected override void OnActivated() => Refresh();

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow >= _nextRefresh)
            Refresh();
    }

    protected override void OnDeactivated() => SetBlocked(false);

    protected override void OnTeardown() => _countdownLabel?.Object.Destroy();

    public void Refresh()
    {
        _nextRefresh = Time.UnscaledNow + RefreshSeconds;
        var remaining = BossRoomCooldown.GetRemainingSeconds(EntryTrigger.AreaKey, DifficultySystem.CurrentTier);
        if (remaining > 0)
        {
            _countdownLabel ??= MapPropLabel.Show(Template.Named("MapPropLabel"), LabelAnchor ?? Transform);
            _countdownLabel.SetOffset(Vector3.UnitY * 3f); // over the passage's own name
            _countdownLabel.SetLabelText(BossRoomCooldown.DescribeWait(remaining));
        }

        SetBlocked(remaining > 0);
    }

    public void SetBlocked(bool blocked)
    {
        _countdownLabel.OrNull()?.Object.Active = blocked;
        foreach (var thing in BlockedObjects)
        {
            if (thing.Exists() && !IsSelfOrAncestor(thing))
                thing.Active = blocked;
        }

        foreach (var obstacle in BlockingObstacles)
            obstacle.OrNull()?.Enabled = blocked;
    }

    /// <summary>Hiding that would hide the blocker for good.</summary>
    private bool IsSelfOrAncestor(SceneObject thing)
    {
        var above = Object;
        while (above is not null && above != thing)
            above = above.Parent;
        return above is not null;
    }
}
