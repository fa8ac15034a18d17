using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>Kills a target outright whose health is down to the skill's value, in percent.</summary>
public sealed class SkillController_Execution : SkillController_StylizedAnimationBase
{
    private const string ExecutionFX = "ExecutionFX";

    /// <summary>Without a row of attacks nothing that waits for a kill would hear of it.</summary>
    [KeyOf(typeof(AttackData))] private const string AttackKey = "Default";

    public override bool CanCastSKill() => base.CanCastSKill() && FindVictim() is not null;

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        if (FindVictim() is not { } victim) // asked again: during a wind-up he may have turned to somebody healthy
            return;

        var position = victim.Transform.Position;
        victim.KillGameActor(new AttackMessage
        {
            attacker = owner,
            defender = victim,
            attackData = CombatRows.Find<AttackData>(AttackKey),
            attackerPosition = owner!.Transform.Position,
            defenderPosition = position,
        });
        PoolingSystem.PlayEffect(Template.Named(ExecutionFX), position);
    }

    private CharacterActor? FindVictim()
    {
        if (OwnerTarget is not CharacterActor { IsDead: false } target)
            return null;

        var percent = SkillData!.GetSkillValue(Level, owner!.CombatUnit, owner.owner.OrNull()?.CombatUnit);
        return target.GetCurrentHealth() * 100L <= (long)percent * target.GetMaxHealth() ? target : null;
    }
}
