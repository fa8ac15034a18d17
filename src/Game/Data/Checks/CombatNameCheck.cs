/*
 * Compares the names that combat tables use for each other and returns a message for each one that
 * does not fit. FindMistakes works in two directions. It first checks what abilities, buffs and
 * attack multipliers ask for, and _askedStats and _askedTags fill on the way; then it checks what
 * rows give against those sets, so this order must stay. Check adds the messages to a list that
 * lives as long as the instance, so use an instance for one run only.
 */
using System.Collections.Frozen;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;
using AbilityCall = QV.Abilities.AbilityCall;

namespace Velmoor.Game.Data.Checks;

/// <summary>
/// Finds stats, statuses, buffs and tags that rows name and nobody knows. A fight doesn't complain of them: the row would
/// just do nothing.
/// </summary>
/// <param name="placeOf">Where the row of an ability stands.</param>
internal sealed class CombatNameCheck(GameDataManager tables, Func<string, string> placeOf)
{
    /// <summary>What the rules ask for by name. Whoever lets them ask for another stat adds it here.</summary>
    private static readonly FrozenSet<string> StatsOfRules = FrozenSet.Create(
        StringComparer.Ordinal,
        "Armor", "Attack", "AttackSpeed", "BlockChance", "CastSpeed", "ChainLightningCount", "CooldownRecoveryRate", "CriticalChance",
        "CriticalDamage", "CriticalHitResistance", "CrushingBlow", "Damage", "DamageAgainstDebuff", "DamageAgainstStun", "DamageReduction",
        "DodgeChance", "ElementalResistance", "EliteDamage", "ExecutionThreshold", "ExpGain", "FireCount", "FireDamage", "FireResistance",
        "FreezeChance", "FreezeDuration", "Health", "HealthGeneration", "HealthRecovery", "IceDamage", "IgniteChance", "IgniteDamage",
        "IncreaseDebuffChance", "IncreaseDebuffDuration", "KillRecoverHpPercent", "KnockBack", "KnockBackBonus", "LifeLeech", "LightningDamage",
        "MATK", "MagicWeaponDamage", "Mana", "MaxDamage", "MaxHealth", "MaxMana", "MaxShield", "MaxStamina", "MeleeWeaponDamage", "MinDamage",
        "MountSpeed", "MovementSpeed", "MovementSpeedBoost", "PhysicalDamage", "PickUpRadius", "PierceChance", "PoisonChance", "PoisonDamage",
        "PoisonDuration", "Posture", "PotionRecovery", "RangeWeaponDamage", "Shield", "Simplicity", "SkillDamage", "SpellDamage", "Stamina",
        "WeaponDamage");

    private static readonly string[] KindsOfPieces = [.. Enum.GetNames<EquipmentGroup>(), .. Enum.GetNames<EquipmentType>()];
    private static readonly string[] Rollers = [.. KindsOfPieces, "Foe", "Skill"]; // no piece rolls what those have
    private static readonly string[] Sides = ["Player", "Enemy"];

    private readonly List<string> _mistakes = [];
    private readonly HashSet<string> _buffs = [.. tables.GetAllGameData<KivBuffData>()!.Select(row => row.Key)];
    /// <summary>
    /// A status may be named after an ability of either table, so the keys of both go into one set.
    /// </summary>
    private readonly HashSet<string> _abilities =
        [.. tables.GetAllGameData<KivAbilityData>()!.Select(row => row.Key), .. tables.GetAllGameData<AbilityData>()!.Select(row => row.Key)];

    private readonly HashSet<string> _askedStats = [];
    /// <summary>
    /// Elements and MATK count as asked for from the start, so an attack may carry them though no
    /// ability names them. Case is ignored here, but not in the sets of stats.
    /// </summary>
    private readonly HashSet<string> _askedTags = new([.. Enum.GetNames<ElementalType>(), "MATK"], StringComparer.OrdinalIgnoreCase);

    public List<string> FindMistakes()
    {
        // Made into a list because the gifts are gone through several times, and GivenStats would
        // read the tables anew each time.
        var given = GivenStats().ToList();
        var attacks = tables.GetAllGameData<AttackData>()!;
        var givenStats = given.Select(gift => gift.Stat).ToHashSet();
        foreach (var ability in tables.GetAllGameData<KivAbilityData>()!)
            CheckAbility(ability, givenStats, attacks);
        foreach (var buff in tables.GetAllGameData<KivBuffData>()!)
            CheckBuff(buff, givenStats);
        // A multiplier passes when the rules know its stat, even if no row gives it.
        foreach (var tag in attacks.SelectMany(row => DelimitedStringParser.SplitEntries(row.DamageMultiplier).Select(tag => (row.Key, Tag: tag))))
            Check(StatsOfRules.Contains(tag.Tag) || givenStats.Contains(tag.Tag), At("AttackData", tag.Key, "DamageMultiplier"), tag.Tag, "a stat that something gives");

        // What an ability asks for by a wrong name is not asked for by its right one: that is no second mistake. Nor does a broken row ask.
        var allAsk = _mistakes.Count == 0 && tables.GetAllGameData<KivAbilityData>()!.All(TableCheck.IsWhole);
        // Counts how many rows give each stat, for the milder test below.
        var countOfStat = given.CountBy(gift => gift.Stat).ToDictionary();
        foreach (var (place, stat) in given)
        {
            // While allAsk is false, the list of asked stats may have gaps, so only a stat given
            // by a single row is reported. If nobody asks for a stat that two rows give, it passes
            // now, but both rows are reported once allAsk is true.
            var isAsked = StatsOfRules.Contains(stat) || _askedStats.Contains(stat) || (!allAsk && countOfStat[stat] > 1);
            Check(isAsked, place, stat, $"a stat that a rule or an ability asks for; {nameof(StatsOfRules)} in {nameof(CombatNameCheck)} lists those of the rules");
        }

        // Tags have no such middle way: without allAsk none is reported. allAsk was settled before
        // the loop above, so a stat reported there does not silence the tags.
        foreach (var (key, tag) in attacks.SelectMany(row => DelimitedStringParser.SplitEntries(row.Tags).Select(tag => (row.Key, tag))))
            Check(!allAsk || _askedTags.Contains(tag), At("AttackData", key, "Tags"), tag, "an element, MATK or a tag that an ability asks for");

        // These columns are compared with fixed lists, need nothing from the sets above and match
        // case exactly.
        CheckEach<EquipmentData>("EquipmentTags", row => row.EquipmentTags, KindsOfPieces, "a group or type of pieces");
        CheckEach<AffixData>("EquipmentTags", row => row.EquipmentTags, Rollers, "a group or type of pieces, Foe or Skill");
        CheckEach<CharacterData>("TargetTag", row => row.TargetTag, Sides, "Player or Enemy");
        CheckEach<CharacterData>("AttackTargets", row => row.AttackTargets, Sides, "Player or Enemy");
        return _mistakes;
    }

    /// <summary>
    /// The table name ends up in a file path. CheckEach and GrantedStats take it from the row's
    /// class, while rows of KivBuffData are placed under "BuffData" by hand.
    /// </summary>
    private static string At(string table, string key, string column) => $"tables/{table}.json, row \"{key}\", {column}";

    private void CheckEach<T>(string column, Func<T, string> read, string[] known, string expected) where T : class, IGameData
    {
        foreach (var row in tables.GetAllGameData<T>()!)
        {
            foreach (var entry in DelimitedStringParser.SplitEntries(read(row)))
                Check(known.Contains(entry), At(typeof(T).Name, row.Key, column), entry, expected);
        }
    }

    /// <summary>
    /// Yields a pair for each row and not for each stat, so that a mistake can name its row and the
    /// rows can be counted. Affixes of other types and buffs without a stat are left out; an
    /// upgrade always counts.
    /// </summary>
    private IEnumerable<(string Place, string Stat)> GivenStats()
    {
        foreach (var row in tables.GetAllGameData<AffixData>()!.Where(row => row.GetAffixType() is AffixType.Stat or AffixType.AbilityAndStat))
            yield return (At("AffixData", row.Key, "StatTag"), row.StatTag);
        foreach (var row in tables.GetAllGameData<KivBuffData>()!.Where(row => row.StatTag.Length > 0))
            yield return (At("BuffData", row.Key, "StatTag"), row.StatTag);
        foreach (var row in tables.GetAllGameData<UpgradeData>()!)
            yield return (At("UpgradeData", row.Key, "StatTag"), row.StatTag);
        foreach (var gift in GrantedStats<EquipmentAffixData>().Concat(GrantedStats<EquipmentSetAffixData>()).Concat(GrantedStats<SkillAffixData>()))
            yield return gift;
    }

    private IEnumerable<(string Place, string Stat)> GrantedStats<T>() where T : AffixGrantData
    {
        foreach (var row in tables.GetAllGameData<T>()!)
        {
            // A row that grants no stat is passed over and is no mistake.
            if (row.TryGetStatGrant(out var stat, out _))
                yield return (At(typeof(T).Name, row.Key, "ValueKey"), stat);
        }
    }

    private void CheckAbility(KivAbilityData ability, HashSet<string> givenStats, IReadOnlyList<AttackData> attacks)
    {
        var place = placeOf(ability.Key);
        foreach (var call in ability.GetConditionCalls())
            CheckCondition(place, call, givenStats, attacks);
        // Any parameter of an effect may hold placeholders, so all are searched. Plain text in
        // them is not checked.
        foreach (var text in ability.GetEffectCalls().SelectMany(call => call.Parameters))
            CheckValue(place, text, givenStats);
    }

    private void CheckCondition(string place, AbilityCall call, HashSet<string> givenStats, IReadOnlyList<AttackData> attacks)
    {
        // A missing parameter becomes an empty name and goes through the same check as any other
        // name.
        var first = call.Parameters.FirstOrDefault() ?? "";
        // Names are normalized first, so the cases need only one spelling each. A condition
        // without a case here passes unchecked.
        switch (QvAbilityData.NormalizeConditionName(call.Name))
        {
            case "OwnerHasBuff":
                Check(_buffs.Contains(first), place, first, "a key of BuffData");
                break;
            case "OwnerHasStatus":
                CheckStatus(place, first);
                break;
            case "TargetHasAnyStatus":
                foreach (var status in call.Parameters)
                    CheckStatus(place, status);
                break;
            case "AttackHasTag":
                // The tag is noted even when no attack has it. The next line then reports the
                // ability, and that mistake alone makes allAsk false.
                _askedTags.Add(first);
                Check(attacks.Any(attack => attack.HasTag(first)), place, first, "a tag that some attack has");
                break;
            case "RollStatusChance":
                CheckAsked(place, first, givenStats);
                break;
        }
    }

    private void CheckBuff(KivBuffData buff, HashSet<string> givenStats)
    {
        // These two columns only count as asking, which keeps the rows that give such a stat from
        // being reported. Whether something gives it is checked for placeholders alone, through
        // CheckValue.
        _askedStats.UnionWith([buff.DurationBonusStatTag, buff.ScalingStatTag]);
        foreach (var text in (string[])[buff.Value, buff.TickValue, buff.SecondaryValue, buff.AnimationSpeedPercent])
            CheckValue(At("BuffData", buff.Key, "Value"), text, givenStats);
    }

    /// <summary>
    /// One set of names covers three kinds: a standard status, the key of a buff or the key of an
    /// ability.
    /// </summary>
    private void CheckStatus(string place, string status) =>
        Check(GameActor.IsStandardStatusKey(status) || _buffs.Contains(status) || _abilities.Contains(status), place, status, "a status, a buff or an ability");

    private void CheckValue(string place, string text, HashSet<string> givenStats)
    {
        // A text without braces has no matches and passes. Each placeholder is judged alone, so
        // one text can add several mistakes.
        foreach (var placeholder in GameDataValue.AnyBraces.Matches(text).Select(found => found.Value))
        {
            var (source, key, _) = GameDataValue.ParseInput(placeholder);
            // The source decides where the key is looked up. For CombatUnit with the key Attack,
            // the stat is noted as asked for and passes, as the rules know it. For SkillSaveData
            // the key must be a skill, and for others only the source itself is checked.
            if (source is "CombatUnit" or "CombatUnitOwner")
                CheckAsked(place, key, givenStats);
            else if (source == "SkillSaveData")
                Check(tables.GetGameDataWithKey<SkillData>(key) is not null, place, placeholder, "a key of SkillData");
            else
                Check(AbilityValueResolver.IsSource(source), place, placeholder, "a value that abilities know");
        }
    }

    private void CheckAsked(string place, string stat, HashSet<string> givenStats)
    {
        // Noted before the check and whatever its outcome, since FindMistakes later needs each
        // stat that was asked for.
        _askedStats.Add(stat);
        Check(StatsOfRules.Contains(stat) || givenStats.Contains(stat), place, stat, "a stat that something gives");
    }

    private void Check(bool isRight, string place, string found, string expected)
    {
        if (!isRight)
            _mistakes.Add($"{place}: found \"{found}\", expected {expected}");
    }
}
