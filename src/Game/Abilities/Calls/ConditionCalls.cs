/*
 * Builds the registry in which AbilityPlan.Read looks up the conditions of a row. An entry checks
 * its arguments at that moment and, as a rule, adds a test to the plan through When; Cooldown sets
 * plan state instead, and DistanceTraveled does both. The tests run later in the order of the
 * row's calls and stop at the first that fails, so a roll or a distance is used up only if
 * everything before it held. A plan may have no owner while it is read, so entries can't count on
 * one.
 */
using QV.Abilities;
using Velmoor.Game.Actors;
using static Velmoor.Game.Abilities.AbilityConditionResolver;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>What may stand in the column "Conditions".</summary>
internal static class ConditionCalls
{
    public static readonly AbilityBindingRegistry<AbilityPlan> Registry = Build();

    private static AbilityBindingRegistry<AbilityPlan> Build()
    {
        var registry = new AbilityBindingRegistry<AbilityPlan>();
        // Adds no test, and a plan without tests holds.
        registry.Register("None", (_, call) => call.Args(0));
        registry.Register("WhileBuffActive", WhileBuffActive);
        Add("AttackHasTag", call => call.Args(1).Parameters[0], (context, tag) => context.AttackData?.HasTag(tag) == true);
        // Without an attack the left side is null, which equals neither true nor false: even an
        // expected "false" fails then.
        Add("AttackWasCritical", call => call.Args(0, 1).Flag(0, true), (context, expected) => context.Attack?.isCritical == expected);
        Add("OwnerHasBuff", call => call.Args(1).Parameters[0], (context, key) => context.Owner.HasBuff(key));
        // A second argument of false turns the test round, so that it holds while the owner lacks
        // the status.
        Add("OwnerHasStatus", call => (Key: call.Args(1, 2).Text(0), Expected: call.Flag(1, true)),
            (context, status) => HasStatus(context.Owner, status.Key) == status.Expected);
        Add("TargetHasAnyStatus", ReadKeys, (context, keys) => HasAnyStatus(context.Defender, keys));
        Add("TargetIsElite", call => call.Args(0), (context, _) => DynamicFunctions.Condition_GameActorIsElite(context.Defender));
        // A percentage from 0 to 100, whereas the health ratios below run from 0 to 1.
        Add("RollChance", call => call.Args(1).Number(0, 0f, 100f), (_, percent) => DynamicFunctions.GetRollChance(percent));
        Add("RollStatusChance", call => (Stat: call.Args(2).Text(0), Status: call.Status(1)),
            (context, roll) => RollStatusChance(roll.Stat, roll.Status, context.Owner));
        Add("OwnerIsMoving", call => call.Args(0), (context, _) => context.Owner.isMoving);
        Add("OwnerHealthRatioAbove", call => call.Ratio(), (context, ratio) => context.Owner.GetHealthRatio() > ratio);
        Add("OwnerHealthRatioBelow", call => call.Ratio(), (context, ratio) => context.Owner.GetHealthRatio() < ratio);
        // Differs from Below only on the boundary: at exactly 0.5, a ratio of 0.5 passes here but
        // neither Below nor Above.
        Add("OwnerHealthRatioAtMost", call => call.Ratio(), (context, ratio) => context.Owner.GetHealthRatio() <= ratio);
        Add("AttackerHealthRatioAbove", call => call.Ratio(), (context, ratio) => HealthRatioOf(context.Attacker) > ratio);
        Add("AttackerHealthRatioBelow", call => call.Ratio(), (context, ratio) => HealthRatioOf(context.Attacker) < ratio);
        Add("Never", call => call.Args(0), (_, _) => false);
        registry.Register("Cooldown", Cooldown);
        registry.Register("DistanceTraveled", DistanceTraveled);
        return registry;

        // The arguments are read once, when the row is bound
        void Add<T>(string name, Func<AbilityCall, T> read, Func<AbilityContext, T, bool> test) => registry.Register(name, (plan, call) =>
        {
            var arguments = read(call);
            plan.When(context => test(context, arguments));
        });
    }

    /// <summary>Null for somebody who is missing or has no health at all: no comparison holds then.</summary>
    public static float? HealthRatioOf(GameActor? actor) => actor.Exists() && actor.GetMaxHealth() >= 1 ? actor.GetHealthRatio() : null;

    private static void WhileBuffActive(AbilityPlan plan, AbilityCall call)
    {
        var key = call.Args(1).Text(0);
        // A plan without an owner passes, so that a row can be checked before any buff exists.
        // With an owner, a missing buff or another key throws, and the test below relies on that
        // when it uses BoundBuff.
        plan.RequireWhenBound(plan.BoundBuff?.BuffKey == key, "WhileBuffActive requires its exact Buff instance: " + key);
        // A buff that has been taken off no longer has root data.
        plan.When(_ => plan.BoundBuff!.RootBuffData is not null);
    }

    /// <summary>No test: while it runs, the ability isn't asked at all.</summary>
    private static void Cooldown(AbilityPlan plan, AbilityCall call)
    {
        // A plan has room for one cooldown, so a second call in the same row throws.
        call.Args(1, 2).Require(plan.Cooldown is null);
        plan.Cooldown = new AbilityCooldown(plan.Owner!, plan.Data.Key, call.PositiveNumber(0));
        // Start writes into the owner's ready times, so a plan that is only being checked must not
        // reach it.
        if (call.Flag(1, false) && plan.Owner is not null)
            plan.Cooldown.Start(); // it rests before the first execution, too
    }

    private static void DistanceTraveled(AbilityPlan plan, AbilityCall call)
    {
        var metres = call.Args(1).PositiveNumber(0);
        // Each call has an odometer of its own, so two distances in one row are measured apart.
        // The plan's list and the test share the same object.
        var odometer = new Odometer();
        plan.Odometers.Add(odometer);
        plan.When(context => odometer.HasPassed(context.Owner, metres));
    }

    /// <summary>
    /// Reads through Text, so one blank key among several makes the whole call invalid.
    /// </summary>
    private static string[] ReadKeys(AbilityCall call) => [.. call.Args(1, int.MaxValue).Parameters.Select((_, index) => call.Text(index))];

    /// <summary>
    /// One matching status is enough. ReadKeys demands at least one key, so the loop always has
    /// something to ask.
    /// </summary>
    private static bool HasAnyStatus(GameActor? actor, string[] keys)
    {
        foreach (var key in keys)
        {
            if (HasStatus(actor, key))
                return true;
        }

        return false;
    }
}
