using QV.GameActors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>The lines that describe a piece. Their colours are made for a dark ground.</summary>
public static class EquipmentTexts
{
    public const string Translation_EquipmentName = "Equipments/EquipmentName_";

    private const int PrimaryStatSize = 40;

    private static readonly IReadOnlyList<string> RarityWords = ["Common", "Magical", "Rare", "Legendary", "Unique"];

    public static string GetLocalizedText(string term, string fallback) => Terms.Find(term) ?? fallback;

    public static string GetName(EquipmentDataBase row) =>
        GetLocalizedText(Translation_EquipmentName + row.Key, row.Key.ColorChange(TextColors.Missing));

    public static string GetTypeLine(EquipmentSaveData piece, EquipmentDataBase row)
    {
        if (string.IsNullOrWhiteSpace(row.EquipmentType))
            return "Missing Equipment Type in Data.".ColorChange(TextColors.Missing);
        if (Terms.Find("Equipments/EquipmentType_" + row.EquipmentType) is not { } type)
            return $"Add EquipmentType: {row.EquipmentType} in EquipmentType_".ColorChange(TextColors.Missing);
        return $"{Terms.Find("EquipmentRarity_" + RarityWords.ElementAtOrDefault(piece.Rarity))} {type}";
    }

    /// <summary>Players count levels from 1.</summary>
    public static string GetLevelLine(EquipmentSaveData piece) =>
        $"{Translate.T("Equipments/EquipmentView_Level", piece.Level + 1)}/{UniqueEquipmentSaveData.GetMaxLevelForTier(piece.Tier) + 1}";

    /// <summary>Damage, health or attack. Damage is what the weapon would do in the leader's hand, whoever is looked at.</summary>
    public static string GetPrimaryStatLine(EquipmentSaveData piece, EquipmentDataBase row)
    {
        var text = GetPrimaryStat(piece, row);
        if (text.Length == 0)
            return text;
        return (HaveAffixBoostOnImplicit(piece, row) ? text.ColorChange(TextColors.Affix) : text).SizeChange(PrimaryStatSize);
    }

    /// <summary>For comparison: the damage of the weapon in hand, or what the hero's health becomes without the worn piece.</summary>
    public static string GetWornStatLine(UniqueEquipmentSaveData worn, UniqueEquipmentSaveData piece, int heroID)
    {
        if (worn.Row is not { } row)
            return "";
        if (PieceStats.FindImplicit(row, worn.Level)?.Tag == "MaxHealth")
            return Translate.T("EquipmentView_InPlaceOf", GetName(row), LevelGain.DescribeHealth(worn, piece, heroID));
        return GetPrimaryStat(worn, row) is { Length: > 0 } stat ? Translate.T("EquipmentView_NowWorn", GetName(row), stat) : "";
    }

    /// <summary>The piece's rolls of one kind, the most important first.</summary>
    /// <param name="withDetails">Adds what could have been rolled.</param>
    public static List<string> GetAffixLines(EquipmentSaveData piece, AffixSaveType kind, bool withDetails)
    {
        var rows = new List<(AffixData Row, AffixSave Roll)>();
        foreach (var saved in piece.SavedAffixes.Where(saved => saved.AffixSaveType == kind))
        {
            if (AffixData.GetAffixDataWithFallback(saved.Key, log: true) is { } row)
                rows.Add((row, saved));
            else
                Log.Warning($"SpawnAffixesText: missing affix data for key '{saved.Key}'.");
        }

        var shown = rows.Where(line => line.Row.ShowText).OrderByDescending(line => line.Row.SortPriority);
        return [.. shown.Select(line => Describe(line.Row, line.Roll))];

        string Describe(AffixData row, AffixSave roll) =>
            AffixData.GetAffixDesc(row.Key, roll) + (withDetails && row.MinValue < row.MaxValue ? " " + row.GetRollRange() : "");
    }

    /// <summary>Whether one of the piece's lines could have been rolled otherwise.</summary>
    public static bool HasDetails(EquipmentSaveData piece) => piece.SavedAffixes.Exists(static saved =>
        AffixData.GetAffixDataWithFallback(saved.Key, log: false) is { ShowText: true } row && row.MinValue < row.MaxValue);

    /// <summary>What a merge to a tier brings: new lines, or else the rarity that will, more levels, and another roll.</summary>
    public static string GetTierGain(EquipmentData row, int tier)
    {
        var lines = GetNewLines(tier);
        var next = Enumerable.Range(tier, GameValue.MaxUniqueEquipmentTier + 1 - tier).FirstOrDefault(later => GetNewLines(later).Count > 0);
        var gain = lines.Count > 0 ? Translate.T("EquipmentMerge/NewLines", string.Join(", ", lines))
            : next > 0 ? Translate.T("EquipmentMerge/NoNewLines", GameValue.GetRarityTextFromTier(next).Trim())
            : "";
        var rest = row.GetImplicitAffixes().Any(static affix => affix.MinValue < affix.MaxValue) ? Translate.T("EquipmentMerge/NewRoll") : "";
        if (EquipmentLevels.HasLevels(row.GetEquipmentGroup()))
            rest = $"{Translate.T("EquipmentMerge/MoreLevels", UniqueEquipmentSaveData.GetMaxLevelForTier(tier) + 1)} {rest}";
        return $"{gain}\n{rest}".Trim();

        List<string> GetNewLines(int atTier)
        {
            var rank = GameValue.ConvertTierToRarityIndex(atTier);
            return rank == GameValue.ConvertTierToRarityIndex(atTier - 1) ? [] : AffixPanel.GetLines(rank, row);
        }
    }

    /// <summary>What the player has and what the next level takes, in red where it is too little.</summary>
    public static string GetCostLine(UpgradeNeeds needs)
    {
        return Price(CurrencyType.Gold, needs.Gold) + (needs.TakesScrolls ? "   " + Price(needs.Currency, needs.Material) : "");

        static string Price(CurrencyType currency, int need)
        {
            var owned = Wallet.Amount(currency);
            var price = PlayerCulture.Write($"{need:N0}").ColorChange(owned < need ? TextColors.Missing : "#FFFFFF");
            return PlayerCulture.Write($"{CurrencyItem.GetSpriteTag(currency)}{owned:N0} / {price}");
        }
    }

    public static bool HaveAffixBoostOnImplicit(EquipmentSaveData piece, EquipmentDataBase row) =>
        row.GetEquipmentGroup() == EquipmentGroup.Weapon && HasRolled(piece, "WeaponDamage");

    private static string GetPrimaryStat(EquipmentSaveData piece, EquipmentDataBase row) => row.GetEquipmentGroup() switch
    {
        EquipmentGroup.Weapon => GetWeaponDisplayValue(piece, row),
        EquipmentGroup.Amulets => GetAmuletsDisplayValue(row),
        EquipmentGroup.Pets when row.MaxValue > 0 => GetPetLine(piece, row),
        EquipmentGroup.None => "",
        _ => GetHealthLine(piece, row),
    };

    private static string GetWeaponDisplayValue(EquipmentSaveData piece, EquipmentDataBase row)
    {
        var (min, max) = GetDamage(piece, row);
        var isRaised = HasRolled(piece, "WeaponDamage") || HasRolled(piece, "UltimateDamage");
        return $"{GetDamageName(row)} {Number(min)} - {Number(max)}";

        string Number(int value) => isRaised ? $"{value}".ColorChange(TextColors.Affix) : $"{value}";
    }

    private static string GetAmuletsDisplayValue(EquipmentDataBase row) => Translate.T("Affixes/Attack_Desc").FillValue($"{row.MinValue}%");

    private static string GetHealthLine(EquipmentSaveData piece, EquipmentDataBase row) =>
        Translate.T("EquipmentView_Health", GameValue.GetUniqueEquipmentHealthBoost(piece.Level))
        + (row.MaxValue > 0 ? AffixData.GetAffixRangeString("Armor", row.MinValue, row.MaxValue) : "");

    private static string GetPetLine(EquipmentSaveData piece, EquipmentDataBase row)
    {
        var (min, max) = GetDamage(piece, row);
        return Translate.T("EquipmentView_PetDamage", min, max);
    }

    internal static string GetDamageName(EquipmentDataBase weapon) =>
        Translate.T(GameValue.UsesMagicAttack(weapon) ? "StatTag/MATK" : "EquipmentView_Damage");

    internal static (int Min, int Max) GetDamage(EquipmentSaveData piece, EquipmentDataBase row) =>
        GameValue.GetMinMaxDamage(row, piece.Level, new CombatUnit(), PieceStats.OfLeaderWith(piece, row));

    private static bool HasRolled(EquipmentSaveData piece, string statTag) =>
        piece.SavedAffixes.Exists(saved => AffixData.GetAffixDataWithFallback(saved.Key, log: false)?.StatTag == statTag);
}
