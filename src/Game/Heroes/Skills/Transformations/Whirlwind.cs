using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Transformations;

/// <summary>A short spin that takes the hero along and hurts all it touches.</summary>
public sealed class Whirlwind : TransformationSkill
{
    /// <summary>Its object is on only meanwhile.</summary>
    public required AttackDamageOverTime wwHitBox { get; init; }

    /// <summary>The wind and the hero's pose.</summary>
    public required SceneObject whirlwindPFX { get; init; }

    protected override float Seconds => 1.5f;

    protected override void Change(CharacterActor hero) => wwHitBox.Object.Active = whirlwindPFX.Active = true;

    protected override void ChangeBack(CharacterActor hero) => wwHitBox.Object.Active = whirlwindPFX.Active = false;
}
