using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Details;

/// <summary>What a piece gains at one rarity, each line behind a lock in that rarity's colour.</summary>
public sealed class AffixPanel : Component
{
    private static readonly IReadOnlyList<Color> RankColors =
        [Color.Hex(0xC9C9C9), Color.Hex(0x00AF43), Color.Hex(0x297AAF), Color.Hex(0xA72662), Color.Hex(0xF1B417), Color.Hex(0xCF3400)];

    public static bool IsUnlocked(int rank, int tier) => rank == 0 || EquipmentData.IsUnlocked((UniqueEquipmentRank)rank, tier);

    public static Color GetRankColor(int rank) => RankColors[rank];

    /// <summary>It hides itself when the rank brings nothing.</summary>
    public void Bind(int rank, int tier, EquipmentData row)
    {
        var lines = GetLines(rank, row);
        var isUnlocked = IsUnlocked(rank, tier);
        Object.DestroyChildren();
        Object.Active = lines.Count > 0;
        foreach (var text in lines)
        {
            var line = Kit.In(Object).Row("Affix", spacing: 15f, Spot.Left);
            var padlock = Kit.Icon(line.Object, isUnlocked ? "UnlockedIcon" : "LockIcon", isUnlocked ? "Unlocked" : "Lock", 45f);
            padlock.Color = GetRankColor(rank);
            line.Text("", color: Palette.Cream).Flexible(width: 1f).Text = isUnlocked ? text : text.ColorAll(TextColors.Locked);
        }
    }

    /// <summary>What a rank brings, in the player's words.</summary>
    internal static List<string> GetLines(int rank, EquipmentData row)
    {
        if (EquipmentAffixTable.TryGetSlotDescriptions(row, rank, out var descriptions))
            return descriptions;

        var shown = row.GetAffixListByRank(rank).Where(key => AffixData.GetAffixDataWithFallback(key, log: true)?.ShowText == true);
        return [.. shown.Select(AffixData.GetAffixDesc)];
    }

    internal static List<AffixPanel> AddAll(Pane parent) =>
        [.. Enum.GetNames<UniqueEquipmentRank>().Select(rank => parent.Column(rank).Object.Add<AffixPanel>())];
}
