using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that throws its own head, and grows another.</summary>
public sealed class PumpkinBomber : Pet_AttackBase
{
    private const float TossSeconds = 0.4f;
    private const float RegrowSeconds = 1.3f;

    public required GearLook Look { get; init; }

    // Its recipes with the head and without
    public required string Whole { get; init; }
    public required string Headless { get; init; }

    protected override void Strike(CharacterActor foe)
    {
        CallAfter(TossSeconds, BombToss);
        CallAfter(RegrowSeconds, ResetHead);
    }

    private void BombToss()
    {
        PlayAbilityEquipmentActions();
        Look.Piece = Headless;
    }

    private void ResetHead() => Look.Piece = Whole;
}
