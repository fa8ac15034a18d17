using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Rows;

/// <summary>An affix that pieces can roll. Rows of one family share the AffixKey, and with it their text.</summary>
[Table("AffixData")]
public sealed class AffixData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    [Term("Affixes/", "_Desc")]
    public string AffixKey { get; init; } = "";

    public bool ShowText { get; init; }

    /// <summary>Abilities or buffs that it grants.</summary>
    [KeyOf(typeof(KivAbilityData), typeof(AbilityData), typeof(KivBuffData), IsList = true)]
    public string AbilityKey { get; init; } = "";

    public string AddAbilityTarget { get; init; } = "";
    public string AbilityReceiver { get; init; } = "";

    /// <summary>Without it nobody rolls the affix any more, and pieces that have it show it as removed.</summary>
    public bool Available { get; init; }

    public string StatTag { get; init; } = "";

    [OneOf(typeof(CalculationType))]
    public string CalculationType { get; init; } = "";

    /// <summary>Shown behind the value.</summary>
    public string Suffix { get; init; } = "";

    [OneOf(typeof(AffixType))]
    public string AffixType { get; init; } = "";

    public int MinValue { get; init; }
    public int MaxValue { get; init; }
    public string StatModifierTarget { get; init; } = "";

    /// <summary>What a piece must be tagged with to roll it.</summary>
    public string EquipmentTags { get; init; } = "";

    /// <summary>Affixes that can't stand beside it.</summary>
    public string BlockedKeys { get; init; } = "";

    public int SortPriority { get; init; }

    public AffixType GetAffixType() => Names.Parse<AffixType>(AffixType);
    public CalculationType GetCalculationType() => GameValue.GetCalculationType(CalculationType);
    public List<string> GetAbilityKeys() => [.. DelimitedStringParser.SplitEntries(AbilityKey).Distinct(StringComparer.OrdinalIgnoreCase)];
    public List<string> GetBlockedKeys() => DelimitedStringParser.SplitEntries(BlockedKeys);

    public int GetRolledMinMaxValue(AffixSave save) => (int)MathF.Floor(save.rolledValue / 100f * (MaxValue - MinValue) + MinValue);

    /// <summary>Every piece of this row has an affix of this family.</summary>
    public bool IsImplicitForEquipment(EquipmentDataBase? equipment) =>
        equipment?.GetImplicitKeys().Contains(AffixKey, StringComparer.OrdinalIgnoreCase) == true;

    /// <summary>An affix without tags fits everything.</summary>
    public bool MatchEquipmentTags(IEnumerable<string> categories)
    {
        var tags = DelimitedStringParser.SplitEntries(EquipmentTags);
        return tags.Count == 0 || categories.Any(category => tags.Contains(category.Trim(), StringComparer.OrdinalIgnoreCase));
    }

    /// <summary>The row of a key, or one of its family when old pieces name a row that is gone.</summary>
    /// <param name="log">Tells what happened when the row itself is not there.</param>
    public static AffixData? GetAffixDataWithFallback(string? key, bool log)
    {
        if (string.IsNullOrWhiteSpace(key))
            return null;
        if (!GameDataManager.IsInitialized)
        {
            Report($"AffixData lookup skipped because GameDataManager is not initialized. Key='{key}'.");
            return null;
        }

        if (GameDataManager.Instance.GetGameDataWithKey<AffixData>(key) is { } exact)
            return exact;

        var family = DeriveAffixKeyFallback(key);
        var substitute = GetEquipmentAffixDataByAffixKey(family)
            .OrderByDescending(row => row.SortPriority).ThenBy(row => row.ID).FirstOrDefault();
        Report(substitute is null
            ? $"AffixData lookup failed. Missing row key '{key}' and no AffixKey fallback matched."
            : $"AffixData fallback lookup used. Missing row key '{key}', using AffixKey '{family}' -> row key '{substitute.Key}'.");
        return substitute;

        void Report(string text)
        {
            if (log)
                Log.Warning(text);
        }
    }

    /// <summary>The family that a key was made from: "FireDamage_03" belongs to "FireDamage".</summary>
    public static string DeriveAffixKeyFallback(string? key) =>
        (key ?? "").Trim().TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9').TrimEnd('_', '-', ' ', '/');

    /// <summary>The rows of a family that can still be rolled.</summary>
    public static List<AffixData> GetEquipmentAffixDataByAffixKey(string affixKey) =>
        string.IsNullOrWhiteSpace(affixKey) || !GameDataManager.IsInitialized
            ? []
            : [.. (GameDataManager.Instance.GetAllGameData<AffixData>() ?? [])
                .Where(row => row.Available && row.AffixKey.Trim().Equals(affixKey, StringComparison.OrdinalIgnoreCase))];

    /// <summary>What an affix does, as cards say it, with the least that it gives.</summary>
    public static string GetAffixDesc(string? affixKey) => GetAffixDesc(affixKey, roll: null);

    /// <summary>What an affix does with one piece's roll.</summary>
    public static string GetAffixDesc(string? affixKey, AffixSave? roll)
    {
        if (string.IsNullOrWhiteSpace(affixKey))
            return "---";
        if (GetAffixDataWithFallback(affixKey, log: true) is not { } affix)
            return $"Affixes/{affixKey}_Desc".GetTranslation();
        if (!affix.Available)
            return $"{affixKey} no longer exists in Ability Data.".ColorChange(TextColors.Missing);

        var value = roll is null ? affix.MinValue : affix.GetRolledMinMaxValue(roll);
        var text = Translate.T($"Affixes/{affix.AffixKey}_Desc").FillValue(affix.GetDisplayValueForDescription(value), affix.Suffix);
        return GameDataValue.FillForDisplay(text, affix.Key);
    }

    public static string GetAffixRangeString(string statTag, float min, float max) =>
        FormatRange(StringConst.GetDisplayStatTag(statTag, min), StringConst.GetDisplayStatTag(statTag, max));

    /// <summary>What it can roll, in the unit of its own line.</summary>
    public string GetRollRange() => FormatRange(GetDisplayValueForDescription(MinValue), GetDisplayValueForDescription(MaxValue) + Suffix);

    private static string FormatRange(string min, string max) => $"({min}-{max})".SizeChange(30).ColorChange(TextColors.Locked);

    private string GetDisplayValueForDescription(int value) =>
        StringConst.GetDisplayNumber(StatTag, UsesMultiplierBaselineDisplay() ? value - 100 : value);

    /// <summary>Faster hands are kept as 103 percent and shown as 3.</summary>
    private bool UsesMultiplierBaselineDisplay() =>
        AffixKey.Equals("IncreaseAnimSpeed", StringComparison.OrdinalIgnoreCase) && GetAffixType() == Gear.AffixType.Ability && Suffix == "%";
}
