using QV.GameActors;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>What called foes do for their caller: they make it immune, or take a share off its damage.</summary>
internal sealed class OwnerProtection(Component source)
{
    private StatModifier? _damageReduction;
    private CharacterActor? _protectedOwner;

    public void Set(CharacterActor? owner, bool isImmune, float reductionPercent)
    {
        Clear();
        if (owner is not { IsDead: false })
            return;

        _protectedOwner = owner;
        owner.SetDamageImmunitySource(source, isImmune);
        if (reductionPercent <= 0f || owner.CombatUnit is not { } stats)
            return;

        _damageReduction ??= new StatModifier { DebugName = "SkillController_CallEnemy:" + source.Object.Name };
        _damageReduction.AttachToCombatUnit(stats, "DamageReduction", MathF.Min(reductionPercent, 100f), CalculationType.Additive);
    }

    public void Clear()
    {
        _protectedOwner?.SetDamageImmunitySource(source, isImmune: false);
        _protectedOwner = null;
        _damageReduction?.RemoveFromCombatUnit();
    }
}
