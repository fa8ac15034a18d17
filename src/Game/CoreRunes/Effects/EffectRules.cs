/*
 * Maps core keys to the events, conditions and counts that make a core fire. A caller asks Of for
 * the rules of one core; EffectRule.Matches then tests an event against a rule, and
 * RuleProgress.Advance counts the matches and applies the cooldown. The rows hold only conditions
 * and an effect key, so a change here alters when an effect fires and not what it does. They are
 * immutable records, built once and shared by all callers.
 */
using static Velmoor.Game.Attacks.ElementalType;
using static Velmoor.Game.CoreRunes.Catalog.CoreKeys;
using static Velmoor.Game.CoreRunes.Effects.CoreRuneRuntimeTrigger;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>When each core acts. What it does then stands in <see cref="CoreEffects"/>.</summary>
internal static class EffectRules
{
    /// <summary>
    /// A row without a RequiredCount fires on its first match, and one without PerTarget counts for
    /// the wearer over all targets. FireCombustion reads the stacks themselves: at 3 Ignite it
    /// waits, at 4 it fires and latches, and at 5 it stays quiet until the stacks drop below 4 or
    /// the status is forgotten. FireThermalShock needs the Frost count that WearerEvents puts into
    /// AttackBeforeHit. LightningStaticStep has two rows that share one cooldown through
    /// RuleProgress, so a dash at 10.0 seconds holds back a warp until 11.0.
    /// </summary>
    private static readonly EffectRule[] Rows =
    [
        new(FireCombustion, StatusStackChanged, "CombustionExplosion")
        { RequiredCount = 4, RequiredTag = "Ignite", PerTarget = true, UsesAbsoluteStackCount = true, ConsumedStacks = 4 },
        new(FireThermalShock, AttackBeforeHit, "ThermalShock")
        { RequiredElement = Fire, RequiredTag = "Frost", PerTarget = true, ConsumesAllStatusStacks = true },
        new(FireWildfire, Kill, "WildfireSpread") { RequiredTag = "Ignite", PerTarget = true },
        new(FireFurnaceRhythm, AttackHit, "FurnaceOverheat") { RequiredCount = 3, RequiredElement = Fire },
        new(FirePhoenixSpark, HealthReachesZero, "PhoenixSave") { CooldownSeconds = 60f },

        new(IceShatterpoint, AttackHit, "ShatterExplosion")
        { RequiredElement = Ice, RequiredTag = "Frost", RequireCritical = true, PerTarget = true },
        new(IcePermafrost, AttackHit, "PermafrostFreeze") { RequiredCount = 3, RequiredElement = Ice, PerTarget = true },
        new(IceGlacialGuard, Block, "GlacialBarrier") { CooldownSeconds = 2f },
        new(IceWinterOrbit, StopMoving, "WinterPulse") { CooldownSeconds = 4f },

        new(PoisonVenomBurst, StatusStackChanged, "VenomBurst") { RequiredTag = "Poison", PerTarget = true, CooldownSeconds = 4f },
        new(PoisonCarrionCloud, Kill, "CarrionCloud") { RequiredTag = "Poison", PerTarget = true },
        new(PoisonPlagueCarrier, AttackHit, "PlagueJump") { RequiredCount = 3, RequiredTag = "Poison", PerTarget = true },
        new(PoisonCorrosiveCycle, StatusTick, "Corrode") { RequiredCount = 4, RequiredTag = "Poison", PerTarget = true },

        new(LightningStormChain, AttackHit, "StormChain")
        { RequiredElement = Lightning, RequireCritical = true, ExcludedAttackKey = "ChainLightning" },
        new(LightningOvercharge, AttackHit, "OverchargeSurge") { RequiredElement = Lightning, RequireCritical = true },
        new(LightningStaticStep, Dash, "StaticPulse") { CooldownSeconds = 1f },
        new(LightningStaticStep, Warp, "StaticPulse") { CooldownSeconds = 1f },
        new(LightningThunderhead, EliteHit, "Thunderbolt")
        { RequiredElement = Lightning, RequireCritical = true, PerTarget = true, CooldownSeconds = 2f },

        new(PhysicalMomentumBreaker, StartMoving, "ArmMomentumBreaker"),
        new(PhysicalBloodrush, Kill, "Bloodrush"),
        new(PhysicalExecutionRhythm, AttackHit, "ExecutionCheck") { RequiredCount = 4, RequiredElement = Physical, PerTarget = true },
        new(PhysicalCounterforce, Block, "ArmCounterforce"),

        new(ShadowUmbralEcho, SkillUsed, "UmbralEcho") { RequiredCount = 3 },
        new(ShadowMarkedForNight, AttackHit, "NightDetonation") { RequiredCount = 3, PerTarget = true },
        new(ShadowVanishingEdge, Dodge, "ArmVanishingEdge"),
        new(ShadowSoulHarvest, Kill, "SoulHarvest") { RequiredCount = 3 },

        new(GuardianLastBastion, HealthReachesZero, "LastBastion") { CooldownSeconds = 60f },
        new(GuardianAegisPulse, Block, "AegisPulse") { RequiredCount = 3 },
        new(GuardianRetaliationWard, DamageTaken, "RetaliationStrike") { CooldownSeconds = 2f },
        new(GuardianUnbroken, DamageTaken, "Unbroken") { RequiredCount = 4 },

        new(SummonPackInstinct, SummonHit, "PackStrike") { RequiredCount = 4 },
        new(SummonSacrificialPact, SummonDied, "SacrificialPact"),
        new(SummonEchoingCommand, SkillUsed, "EchoingCommand") { RequiredCount = 3 },
        new(SummonAlphaBond, SummonSpawned, "AlphaBond"),
    ];

    /// <summary>
    /// Null or an unknown key equals no row and gives an empty array. A core with two triggers gets
    /// both rules, in table order.
    /// </summary>
    public static EffectRule[] Of(string? coreKey) =>
        Array.FindAll(Rows, rule => rule.CoreKey.Equals(coreKey, StringComparison.OrdinalIgnoreCase));
}
