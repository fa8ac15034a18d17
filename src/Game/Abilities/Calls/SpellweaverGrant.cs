/*
 * Checks the arguments of a weaving feature when the row is read, and on execution leases that
 * feature from the hero's SpellweaverRuntime until CleanupState gives it back.
 */
using QV.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Holds one feature of a hero's weaving song for as long as the ability lasts.</summary>
internal sealed class SpellweaverGrant : AbilityEffect
{
    public SpellweaverFeature Feature { get; }
    public float Value { get; }
    public float Secondary { get; }
    public float Interval { get; }

    private IDisposable? Lease { get; set; }

    public SpellweaverGrant(AbilityCall call)
    {
        // TryParse also accepts bare numbers, so IsDefined is needed to refuse one that names no
        // feature.
        call.Require(Enum.TryParse<SpellweaverFeature>(call.Optional(0), out var feature) && Enum.IsDefined(feature));
        Feature = feature;
        (Secondary, Interval) = feature switch
        {
            SpellweaverFeature.CooldownOnBasic => (call.Args(4).PositiveNumber(2), call.PositiveNumber(3)),
            SpellweaverFeature.HealOnDamage => (0f, call.Args(3).PositiveNumber(2)),
            _ => (0f, 0f),
        };
        // CooldownOnBasic and HealOnDamage have had their 4 and 3 arguments checked above and have
        // an interval over 0; other features must have exactly 2.
        call.Require(Interval > 0f || call.Parameters.Count == 2);
        Value = call.PositiveNumber(1, most: 100f);
    }

    public override void CleanupState()
    {
        Lease?.Dispose();
        Lease = null;
    }

    protected override void Execute(AbilityContext context)
    {
        // Repeated executions keep the first lease; an owner that is no hero gets none.
        if (context.Owner is HeroBase hero)
            Lease ??= SpellweaverRuntime.GetOrCreate(hero).Acquire(Feature, Value, Secondary, Interval);
    }
}
