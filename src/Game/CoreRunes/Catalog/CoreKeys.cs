/*
 * Gives the core affixes their fixed identifiers, which CoreAffixTable puts into its rows and
 * CoreRuneContentCatalog indexes. Each has to begin with exactly "CoreRune_" and differ from the
 * others by more than upper and lower case, or building that index throws. The constant's name may
 * change freely; its text may not, since a saved rune whose key is no longer in the index loses
 * its name, its description and its range.
 */
namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>The keys of the core affixes. Saves hold them, so they stay when a core gets another name.</summary>
public static class CoreKeys
{
    public const string FireCombustion = "CoreRune_Fire_Combustion";
    public const string FireThermalShock = "CoreRune_Fire_ThermalShock";
    public const string FireFurnaceRhythm = "CoreRune_Fire_FurnaceRhythm";
    public const string FirePhoenixSpark = "CoreRune_Fire_PhoenixSpark";
    /// <summary>
    /// Used by a legacy row: it has to stay so that saved runes still resolve, though new ones
    /// don't roll it.
    /// </summary>
    public const string FireWildfire = "CoreRune_Fire_Wildfire";

    public const string IceShatterpoint = "CoreRune_Ice_Shatterpoint";
    public const string IcePermafrost = "CoreRune_Ice_Permafrost";
    public const string IceGlacialGuard = "CoreRune_Ice_GlacialGuard";
    public const string IceWinterOrbit = "CoreRune_Ice_WinterOrbit";

    /// <summary>
    /// This text and the next differ from their constants and from the names shown to players.
    /// Aligning them would cut off the runes saved with them.
    /// </summary>
    public const string PoisonVenomBurst = "CoreRune_Poison_ToxicBloom";
    public const string PoisonCarrionCloud = "CoreRune_Poison_VenomEcho";
    public const string PoisonPlagueCarrier = "CoreRune_Poison_PlagueCarrier";
    public const string PoisonCorrosiveCycle = "CoreRune_Poison_CorrosiveCycle";

    public const string LightningStormChain = "CoreRune_Lightning_StormChain";
    public const string LightningOvercharge = "CoreRune_Lightning_Overcharge";
    public const string LightningStaticStep = "CoreRune_Lightning_StaticStep";
    public const string LightningThunderhead = "CoreRune_Lightning_Thunderhead";

    public const string PhysicalMomentumBreaker = "CoreRune_Physical_MomentumBreaker";
    public const string PhysicalBloodrush = "CoreRune_Physical_Bloodrush";
    public const string PhysicalExecutionRhythm = "CoreRune_Physical_ExecutionRhythm";
    /// <summary>
    /// Shown to players as "Reversal Impact"; the key doesn't follow the display name.
    /// </summary>
    public const string PhysicalCounterforce = "CoreRune_Physical_Counterforce";

    public const string ShadowUmbralEcho = "CoreRune_Shadow_UmbralEcho";
    public const string ShadowMarkedForNight = "CoreRune_Shadow_MarkedForNight";
    public const string ShadowVanishingEdge = "CoreRune_Shadow_VanishingEdge";
    public const string ShadowSoulHarvest = "CoreRune_Shadow_SoulHarvest";

    public const string GuardianLastBastion = "CoreRune_Guardian_LastBastion";
    public const string GuardianAegisPulse = "CoreRune_Guardian_AegisPulse";
    public const string GuardianRetaliationWard = "CoreRune_Guardian_RetaliationWard";
    public const string GuardianUnbroken = "CoreRune_Guardian_Unbroken";

    public const string SummonPackInstinct = "CoreRune_Summon_PackInstinct";
    public const string SummonSacrificialPact = "CoreRune_Summon_SacrificialPact";
    public const string SummonEchoingCommand = "CoreRune_Summon_EchoingCommand";
    public const string SummonAlphaBond = "CoreRune_Summon_AlphaBond";
}
