/*
 * Turns the trigger names of a row into settings of its plan. Most add a Trigger, which KivAbility
 * hands to its TriggerListener when it begins; the other two set flags, OnInit for a run at the
 * start and OnUpdate for a run on each tick.
 */
using QV.Abilities;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>What may stand in the column "Triggers". None takes arguments.</summary>
internal static class TriggerCalls
{
    public static readonly AbilityBindingRegistry<AbilityPlan> Registry = Build();

    private static AbilityBindingRegistry<AbilityPlan> Build()
    {
        var registry = new AbilityBindingRegistry<AbilityPlan>();
        Add("OnAbilityInit", plan => plan.OnInit = true);
        Add("OnUpdate", plan => plan.OnUpdate = true);
        Listen("OnBeforeAttackMessageCreated", Trigger.OnBeforeAttackMessageCreated);
        // The name in a row need not match the enum: "OnHit" stands for OnAttackAfterHit,
        // "OnBeingHit" for OnDamageTaken and "OnKill" for OnKillTarget.
        Listen("OnHit", Trigger.OnAttackAfterHit);
        Listen("OnAttackBeforeHit", Trigger.OnAttackBeforeHit);
        Listen("OnBeingHit", Trigger.OnDamageTaken);
        Listen("OnKill", Trigger.OnKillTarget);
        Listen("OnEliteKilled", Trigger.OnEliteKilled);
        Listen("OnHealthReachesZero", Trigger.OnHealthReachesZero);
        Listen("OnDeath", Trigger.OnDeath);
        Listen("OnDodged", Trigger.OnDodged);
        Listen("OnBlock", Trigger.OnBlock);
        Listen("OnStartMoving", Trigger.OnStartMoving);
        Listen("OnStartStanding", Trigger.OnStartStanding);
        Listen("OnGoldPickUp", Trigger.OnGoldPickUp);
        Listen("OnHealExcludeLifeLeech", Trigger.OnHealExcludeLifeLeech);
        return registry;

        void Listen(string name, Trigger trigger) => Add(name, plan => plan.Triggers.Add(trigger));

        void Add(string name, Action<AbilityPlan> configure) => registry.Register(name, (plan, call) =>
        {
            // Checked before the plan is touched, so a call with arguments leaves no trigger
            // behind.
            call.Args(0);
            configure(plan);
        });
    }
}
