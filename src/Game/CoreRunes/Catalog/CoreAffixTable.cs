/*
 * Defines the core affixes as data: each row joins a key and a family to a range of percentages
 * and to the English words for it. The helper at the end turns a row into a candidate for rolling
 * plus its texts. CoreRuneContentCatalog reads both lists: the current one feeds the pool that
 * rolls draw from, and both go into its index by key, through which runes find their affix again.
 * Nothing here carries out an effect; a description only tells the player about it, so changing
 * the sentence doesn't change what the rune does.
 */
using static Velmoor.Game.CoreRunes.Catalog.CoreKeys;
using static Velmoor.Game.CoreRunes.CoreRuneFamily;

namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>The core affixes with the least and the most that they roll, in percent. A rune has one, which gives its effect.</summary>
internal static class CoreAffixTable
{
    /// <summary>
    /// Being listed is not enough to be rolled: CreatePool leaves out families that can't be
    /// crafted, here Lightning and Summon, though their rows are still found by key. To retire a
    /// core, move its row to the legacy list; if it is deleted, saved runes with its key show as
    /// unknown. Keep at least five values in a range, one for each rarity. Thermal Shock, 4 to 8,
    /// has just that: 4 for the lowest rarity and 8 for the highest. Combustion, 35 to 55, has 21
    /// values, which split into 35-38, 39-42, 43-46, 47-50 and 51-55.
    /// </summary>
    public static readonly IReadOnlyList<CoreRuneContentDefinition> Rows =
    [
        Core(Fire, FireCombustion, 35, 55, "Combustion",
            "At 4 Ignite stacks, consume the stacks and request an explosion for {0}% of the triggering hit."),
        Core(Fire, FireThermalShock, 4, 8, "Thermal Shock",
            "A Fire hit consumes all Frost stacks on the target and gains {0}% damage per stack consumed."),
        Core(Fire, FireFurnaceRhythm, 12, 20, "Furnace Rhythm",
            "Every third Fire hit grants {0}% bonus Fire damage for 3 seconds."),
        Core(Fire, FirePhoenixSpark, 15, 25, "Phoenix Spark",
            "When health reaches zero, request a Phoenix save that restores {0}% health. Long internal cooldown."),

        Core(Ice, IceShatterpoint, 35, 60, "Shatterpoint",
            "A critical hit against a Frosted target requests a shatter for {0}% of the triggering hit."),
        Core(Ice, IcePermafrost, 15, 30, "Permafrost",
            "Every third Ice hit on the same target applies Frost and deals {0}% bonus damage."),
        Core(Ice, IceGlacialGuard, 6, 12, "Glacial Guard",
            "Blocking requests a Frost barrier equal to {0}% of maximum health."),
        Core(Ice, IceWinterOrbit, 25, 45, "Winter Orbit",
            "Standing still releases a Frost pulse that deals {0}% damage to nearby enemies."),

        Core(Poison, PoisonVenomBurst, 40, 65, "Venom Burst",
            "Applying Poison to an enemy triggers a venom burst for {0}% of the applying hit. Four-second cooldown per target."),
        Core(Poison, PoisonCarrionCloud, 45, 75, "Carrion Cloud",
            "Killing a Poisoned enemy releases a toxic cloud that Poisons up to 3 nearby enemies and deals {0}% of the killing hit."),
        Core(Poison, PoisonPlagueCarrier, 25, 45, "Plague Carrier",
            "Every third hit against a Poisoned target requests a plague jump for {0}% damage."),
        Core(Poison, PoisonCorrosiveCycle, 35, 60, "Corrosive Cycle",
            "Every fourth Poison tick deals {0}% bonus damage to the afflicted enemy."),

        Core(Lightning, LightningStormChain, 35, 60, "Storm Chain",
            "A Lightning critical hit from any attack except Chain Lightning requests a chain strike dealing {0}% damage to another target."),
        Core(Lightning, LightningOvercharge, 12, 24, "Overcharge",
            "A Lightning critical hit grants {0}% Lightning damage for 3 seconds. Re-triggering refreshes the duration."),
        Core(Lightning, LightningStaticStep, 20, 40, "Static Step",
            "Dashing or warping requests a Static pulse dealing {0}% damage at the destination."),
        Core(Lightning, LightningThunderhead, 45, 75, "Thunderhead",
            "A Lightning critical hit against an Elite requests a thunderbolt dealing {0}% damage. Two-second cooldown per target."),

        Core(Physical, PhysicalMomentumBreaker, 15, 30, "Momentum Breaker",
            "Starting to move grants {0}% Physical damage for 4 seconds."),
        Core(Physical, PhysicalBloodrush, 10, 20, "Bloodrush",
            "A kill requests Bloodrush, granting {0}% Attack Speed for a short duration."),
        Core(Physical, PhysicalExecutionRhythm, 5, 12, "Execution Rhythm",
            "Every fourth Physical hit requests an execute check with {0}% increased threshold."),
        Core(Physical, PhysicalCounterforce, 25, 45, "Reversal Impact",
            "Blocking empowers your next Physical hit within 4 seconds to deal {0}% more damage."),

        Core(Shadow, ShadowUmbralEcho, 30, 50, "Umbral Echo",
            "Every third skill use requests an echo at {0}% effectiveness."),
        Core(Shadow, ShadowMarkedForNight, 30, 55, "Marked for Night",
            "The third hit on the same target requests a Shadow detonation for {0}% damage."),
        Core(Shadow, ShadowVanishingEdge, 20, 35, "Vanishing Edge",
            "Dodging grants {0}% bonus damage for 4 seconds."),
        Core(Shadow, ShadowSoulHarvest, 8, 15, "Soul Harvest",
            "Every third kill grants {0}% damage for 6 seconds."),

        Core(Guardian, GuardianLastBastion, 10, 20, "Last Bastion",
            "When health reaches zero, request Last Bastion and prevent death for {0}% of maximum health."),
        Core(Guardian, GuardianAegisPulse, 6, 12, "Aegis Pulse",
            "Every third block requests an Aegis pulse that grants allies a {0}% maximum-health barrier."),
        Core(Guardian, GuardianRetaliationWard, 20, 35, "Retaliation Ward",
            "Taking damage requests a retaliation strike for {0}% of damage received. Short cooldown."),
        Core(Guardian, GuardianUnbroken, 10, 18, "Unbroken",
            "After taking damage four times, request Unbroken for {0}% Damage Reduction."),

        Core(Summon, SummonPackInstinct, 25, 45, "Pack Instinct",
            "Every fourth Summon hit requests a coordinated strike for {0}% combined damage."),
        Core(Summon, SummonSacrificialPact, 12, 22, "Sacrificial Pact",
            "When a Summon dies, request a pact that grants its owner {0}% damage for a short duration."),
        Core(Summon, SummonEchoingCommand, 35, 55, "Echoing Command",
            "Every third skill use requests all Summons to repeat their basic action at {0}% power."),
        Core(Summon, SummonAlphaBond, 8, 16, "Alpha Bond",
            "Summoning a creature requests Alpha Bond, granting all Summons {0}% Attack Speed."),
    ];

    /// <summary>No longer rolled. Runes that have one keep working.</summary>
    public static readonly IReadOnlyList<CoreRuneContentDefinition> LegacyRows =
    [
        Core(Fire, FireWildfire, 30, 50, "Wildfire",
            "Killing an Ignited enemy requests a spreading flame that deals {0}% damage."),
    ];

    /// <summary>
    /// The key also serves as affix key and stat tag, so no two cores share either. The weights
    /// keep their defaults, 100 within the family and 0 outside it: a Fire core weighs 100 in a
    /// Fire roll and 0 in an Ice roll. The value is rolled, as that is the default too. Both limits
    /// are included and belong between 1 and 100, because the rarity bands are computed from limits
    /// clamped to that range. The description goes through string.Format with the value as its sole
    /// argument, so "{0}" may be repeated, but "{1}" or a lone brace would throw when the text is
    /// shown.
    /// </summary>
    private static CoreRuneContentDefinition Core(CoreRuneFamily family, string key, int min, int max, string name, string description) =>
        new(new() { Key = key, Family = family, AffixKey = key, StatTag = key, MinRollPercent = min, MaxRollPercent = max }, name, description);
}
