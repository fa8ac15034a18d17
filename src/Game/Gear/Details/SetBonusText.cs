using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Ui;
using static Velmoor.Game.Gear.Details.EquipmentTexts;

namespace Velmoor.Game.Gear.Details;

/// <summary>Describes the set that a piece belongs to: its bonuses and its members, white as far as somebody wears them.</summary>
public static class SetBonusText
{
    private const string RichHeaderColor = "#F6C453";
    private const string ActiveColor = "#FFFFFF";
    private const string InactiveColor = "#787878";
    private const int DefaultSetAbilityRequiredPieces = 3;

    /// <summary>Empty for a piece without set bonuses.</summary>
    /// <param name="worn">All that the hero wears. Two of a kind count twice.</param>
    public static string BuildSetAbilityPanelText(EquipmentData row, IReadOnlyList<UniqueEquipmentSaveData> worn)
    {
        var entries = GetSetBonusAffixEntries(row);
        if (entries.Count == 0)
            return "";

        var setKey = row.SetKey.Trim();
        var members = GetSetMembers(setKey);
        var pieces = worn.Count(piece => members.Exists(member => member.ID == piece.ID));
        var lines = new List<string>();
        if (setKey.Length > 0)
            lines.Add(Translate.T("Equipments/EquipmentView_SetTitle", GetLocalizedSetName(setKey)).ColorChange(RichHeaderColor));
        foreach (var entry in entries.Where(entry => !string.IsNullOrWhiteSpace(entry.Description))) // one line may speak for several rows
            lines.Add(Light(FormatSetAbilityLine(entry), pieces >= entry.RequiredPieces));
        if (members.Count > 0)
            lines.AddRange("", Translate.T("Equipments/EquipmentSet_Title").ColorChange(InactiveColor));
        foreach (var member in members)
            lines.Add(Light("• " + GetEquipmentDisplayName(member).EscapeRichText(), worn.Any(piece => piece.ID == member.ID)));
        return string.Join('\n', lines);
    }

    /// <summary>The set's own rows, or else the bonus for three that the piece's row names.</summary>
    private static List<SetBonusAffixEntry> GetSetBonusAffixEntries(EquipmentData row)
    {
        if (EquipmentSetAffixTable.Select(row.SetKey) is [_, ..] bonuses)
            return [.. bonuses.Select(bonus => new SetBonusAffixEntry(bonus.RequiredCount, bonus.GetDescription()))];

        var keys = DelimitedStringParser.SplitEntries(row.SetBonusAffixAt3)
            .Distinct(StringComparer.OrdinalIgnoreCase).Order(StringComparer.OrdinalIgnoreCase);
        return [.. keys.Select(key => new SetBonusAffixEntry(DefaultSetAbilityRequiredPieces, AffixData.GetAffixDesc(key)))];
    }

    private static List<EquipmentData> GetSetMembers(string setKey) =>
    [
        .. from row in GameDataManager.Instance.GetAllGameData<EquipmentData>() ?? []
           where row.Available && setKey.Length > 0 && row.SetKey.Trim().Equals(setKey, StringComparison.OrdinalIgnoreCase)
           orderby row.GetEquipmentGroup(), row.ID
           select row,
    ];

    private static string FormatSetAbilityLine(SetBonusAffixEntry entry) => $"({entry.RequiredPieces}) - {entry.Description.Trim()}";

    private static string GetLocalizedSetName(string setKey) => GetLocalizedText("Equipments/EquipmentSetName_" + setKey, setKey);

    private static string GetEquipmentDisplayName(EquipmentData row) => GetLocalizedText(Translation_EquipmentName + row.Key, row.Key);

    private static string Light(string text, bool isActive) => isActive ? text.ColorChange(ActiveColor) : text.ColorAll(InactiveColor);

    private readonly record struct SetBonusAffixEntry(int RequiredPieces, string Description);
}
