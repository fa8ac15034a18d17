/*
 * Swaps the hero for an animated bear while TransformationSkill keeps him running. The base calls
 * Change at the start and ChangeBack at the end; both switch what is visible and add or remove the
 * boost ability. That step runs inside KeepWounds, because it may move his maximum health.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Heroes.Skills.Transformations;

/// <summary>For three seconds the hero is a bear, as wounded as he was.</summary>
public sealed class Werebear : TransformationSkill
{
    [KeyOf(typeof(KivAbilityData))] public const string WearbearBoost = "WerebearBoost";

    /// <summary>Its object is on only meanwhile.</summary>
    public required Animator wereBear { get; init; }

    protected override float Seconds => 3f;

    protected override void Change(CharacterActor hero)
    {
        ShowBear(hero, true);
        wereBear.SetFloat(CharacterActor.anim_y, 1f);
        // Copied once, so later changes to the hero's own value don't reach the bear.
        wereBear.SetFloat("MovementAnimSpeed", hero.animator.GetFloat("MovementAnimSpeed"));
        KeepWounds(hero, () => hero.AddAbility(WearbearBoost, hero, hero));
    }

    protected override void ChangeBack(CharacterActor hero)
    {
        ShowBear(hero, false);
        KeepWounds(hero, () => hero.RemoveAbility(WearbearBoost));
    }

    /// <summary>In whole percent. Whoever lives keeps at least one.</summary>
    private static void KeepWounds(CharacterActor hero, Action changeMaximum)
    {
        // Both must be read before the maximum changes. With 45 of 200, 100 * 45 / 200 is cut to
        // 22 percent; 1 of 200 gives 0 and is raised to 1. The long factor prevents an overflow.
        var (health, maximum) = (hero.GetCurrentHealth(), hero.GetMaxHealth());
        changeMaximum();
        if (health > 0 && !hero.IsDead)
            hero.SetHealthByRatio(Math.Max(1, (int)(100L * health / maximum)));
    }

    private void ShowBear(CharacterActor hero, bool isBear)
    {
        wereBear.Object.Active = isBear;
        hero.View.SetRenderersVisible(!isBear);
        (hero as HeroBase)?.uniqueWeapon?.Find<Model>()?.Enabled = !isBear;
    }
}
