using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>Bars the way into a boss room before the story has come there and while the boss rests, and tells why.</summary>
public sealed class BossRoomEntryBlocker : Component
{
    private const float RefreshSeconds = 0.25f;

    private MapPropLabel? _reasonLabel;
    private float _nextRefresh;

    public required AreaSwitchTrigger EntryTrigger { get; set; }

    /// <summary>What the reason stands over; the blocker itself when null.</summary>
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

    protected override void OnTeardown() => _reasonLabel?.Object.Destroy();

    public void Refresh()
    {
        _nextRefresh = Time.UnscaledNow + RefreshSeconds;
        var reason = ClosedPlaces.FindReason(EntryTrigger.AreaKey, DifficultySystem.CurrentTier);
        if (reason is not null)
        {
            _reasonLabel ??= MapPropLabel.Show(Template.Named("MapPropLabel"), LabelAnchor ?? Transform);
            _reasonLabel.SetOffset(Vector3.UnitY * 3f); // over the passage's own name
            _reasonLabel.SetLabelText(reason);
        }

        SetBlocked(reason is not null);
    }

    public void SetBlocked(bool blocked)
    {
        _reasonLabel.OrNull()?.Object.Active = blocked;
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
