using System.Text.RegularExpressions;
using QV.Affixes;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;

namespace Velmoor.Game.Tests.Promises;

/// <summary>A text that promises numbers, and what brings them about.</summary>
/// <param name="Name">The table and the key of its row.</param>
/// <param name="Effect">The stat, ability or buff behind it, which decides how it is proved.</param>
internal sealed partial record Promise(string Name, string Effect, Func<string> Text, Func<HeroBase, IDisposable?> PutOn)
{
    /// <summary>Of the tables that ship with the game; their texts need a running one.</summary>
    public static IEnumerable<Promise> All =>
    [
        .. ShippedTables.RowsOf<AffixData>("AffixData").Where(row => row.Available).Select(Of),
        .. ShippedTables.RowsOf<EquipmentAffixData>("EquipmentAffixData").Select(Of),
        .. ShippedTables.RowsOf<EquipmentSetAffixData>("EquipmentSetAffixData").Select(Of),
        .. ShippedTables.RowsOf<CharacterData>("CharacterData").Where(row => row.InnateAbilities.Length > 0).Select(Of),
        .. ShippedTables.RowsOf<SkillData>("SkillData").Where(row => row.Available).Select(Of),
        .. CoreRuneContentCatalog.GetSupportDefinitions().Select(row => row.Candidate)
            .Where(support => support.StatTag != "MagicWeaponDamage") // it raises the hero's own magic, a few points, by less than one
            .Select(Of),
    ];

    /// <summary>The numbers as the player reads them, in their order. "Half" and "one hit in four" are per cent.</summary>
    public float[] ReadNumbers() => [.. Number.Matches(Markup.Replace(Text(), "")).Select(Read)];

    private static float Read(Match number) =>
        number.Groups["of"] is { Success: true, Value: var of } ? 100f / Read(of) : Read(number.Value.ToLowerInvariant());

    private static float Read(string number) => number switch
    {
        "half" => 50f,
        "twice" or "two" => 2f,
        "three" or "third" => 3f,
        "four" => 4f,
        "five" => 5f,
        "six" => 6f,
        "seven" => 7f,
        "eight" => 8f,
        "nine" => 9f,
        "ten" => 10f,
        _ => float.Parse(number, PlayerCulture.Current),
    };

    private static Promise Of(AffixData row) => new(
        $"Affix {row.Key}", row.AffixKey, () => AffixData.GetAffixDesc(row.Key), hero => KivEquipmentAffixBindings.CreateHandle(row, hero, hero, hero));

    private static Promise Of(AffixGrantData row, IEnumerable<AffixGrantData> together) => new(
        $"{row.GetType().Name} {row.Key}",
        row.AffixType == nameof(QV.Affixes.AffixType.StatGrant) ? row.ValueKey : KivEquipmentAffixBindings.GrantKey(row),
        () => row.DescriptionKey.Length == 0 ? "" : row.GetDescription(),
        hero =>
        {
            var all = new AffixHandle();
            foreach (var grant in together)
                all.Track(KivEquipmentAffixBindings.CreateHandle(grant, hero, hero, hero));
            return all;
        });

    /// <summary>With what else its line brings.</summary>
    private static Promise Of(EquipmentAffixData row) => Of(row, ShippedTables.RowsOf<EquipmentAffixData>("EquipmentAffixData")
        .Where(other => other.EquipmentDataKey == row.EquipmentDataKey && other.AffixIndex == row.AffixIndex));

    /// <summary>With all that the set gives for as many pieces.</summary>
    private static Promise Of(EquipmentSetAffixData row) => Of(row, ShippedTables.RowsOf<EquipmentSetAffixData>("EquipmentSetAffixData")
        .Where(other => other.SetKey == row.SetKey && other.RequiredCount <= row.RequiredCount));

    private static Promise Of(CharacterData row) => new(
        $"Hero {row.Key}", row.GetInnateAbilities()[0], row.GetInnateDescription, hero => hero.GrantAbility(row.GetInnateAbilities()[0], hero, hero));

    /// <summary>As it is found, in the hand of somebody who can cast it.</summary>
    private static Promise Of(SkillData row) => new(
        $"Skill {row.Key}", row.Key, () => $"{SkillData.GetSkillDescription(row)} {HitLine.Describe(row)}",
        hero =>
        {
            SkillBook.Teach((HeroPlayer)hero, row);
            return new AffixHandle();
        });

    /// <summary>A support at its least, on a rune whose core and other supports do nothing here.</summary>
    private static Promise Of(CoreRuneAffixCandidate support) => new(
        $"Rune {support.Key}", support.StatTag + (CoreRuneContentCatalog.UsesPercentSupportCalculation(support.StatTag) ? "%" : ""), () => CoreRuneDisplayText.GetDescription(support.Key, support.MinRollPercent),
        hero =>
        {
            CoreRuneFeature.IsEnabled = true;
            var others = Enumerable.Range(1, 4).Select(i => new AffixSave { Key = $"CoreRuneSupport_{i}" });
            hero.RefreshCoreRune(RuneChest.Give(CoreKeys.GuardianUnbroken, others.Append(new AffixSave { Key = support.Key, UsesPercentSupportCalculation = true })));
            var rune = new AffixHandle();
            rune.Track(() => hero.RefreshCoreRune(null));
            return rune;
        });

    [GeneratedRegex("<.*?>")]
    private static partial Regex Markup { get; }

    [GeneratedRegex(
        @"\bone (\w+ )*in (?<of>\w+)|\d+([.,]\d+)?|\b(half|twice|two|three|third|four|five|six|seven|eight|nine|ten)\b", RegexOptions.IgnoreCase)]
    private static partial Regex Number { get; }
}
