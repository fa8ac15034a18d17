using Velmoor.Engine.Collisions;
using Velmoor.Engine.Sound;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props;

/// <summary>A passage: the hero walks in and comes out in another area. Who comes from there stands at its return point.</summary>
public sealed class AreaSwitchTrigger : MapPropBase
{
    private string? _closedBecause; // while the hero stands before a closed place, which may open

    /// <summary>Where it leads.</summary>
    public string AreaKey { get; set; } = "Default";

    /// <summary>Lies outside the trigger, or the hero would be sent straight back.</summary>
    public required Transform ReturnPoint { get; set; }

    private static bool IsLevelReady => LevelManager.Instance is { IsReady: true };

    protected override void OnStarted()
    {
        base.OnStarted();
        if (ClonedMapPropLabel is MapPropLabel_AreaSwitcher label && AreaData.Find(AreaKey) is not null)
            label.SetText(AreaData.AreaNameTermPrefix + AreaKey);
    }

    protected override void OnFrameUpdate()
    {
        if (_closedBecause is not null && IsLevelReady)
            TryTriggerOverlappingPlayer();
    }

    protected override void OnOverlapBegin(Collider other)
    {
        base.OnOverlapBegin(other);
        if (_closedBecause is { } reason && IsPlayerCollider(other) && Find<BossRoomEntryBlocker>() is null) // which always shows it
            HintViewManager.PlayRawMessage(reason);
    }

    public override bool CanPlayerTrigger()
    {
        _closedBecause = ClosedPlaces.FindReason(AreaKey, DifficultySystem.CurrentTier);
        return _closedBecause is null;
    }

    public override void OnPlayerEnter()
    {
        if (!IsLevelReady)
            return;

        Audio.Play("places/Passage");
        LevelManager.Instance!.BuildArea(AreaData.Find(AreaKey));
    }
}
