using Velmoor.Engine.Collisions;
using Velmoor.Engine.Sound;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Props;

/// <summary>A passage: the hero walks in and comes out in another area. Who comes from there stands at its return point.</summary>
public sealed class AreaSwitchTrigger : MapPropBase
{
    private bool _waitsForOpening;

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
        if (_waitsForOpening && IsLevelReady)
            TryTriggerOverlappingPlayer();
    }

    public override bool CanPlayerTrigger()
    {
        _waitsForOpening = ClosedPlaces.FindReason(AreaKey, DifficultySystem.CurrentTier) is not null;
        return !_waitsForOpening;
    }

    public override void OnPlayerEnter()
    {
        if (!IsLevelReady)
            return;

        Audio.Play("places/Passage");
        LevelManager.Instance!.BuildArea(AreaData.Find(AreaKey));
    }
}
