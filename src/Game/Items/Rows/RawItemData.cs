/*
 * Row of the raw material table, found by key, that also answers which regions' trade boards may
 * ask for the material.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Items.Rows;

/// <summary>A raw material.</summary>
[Table("RawItemData")]
public sealed class RawItemData : IGameData
{
    public int ID { get; init; }

    [Term("Items/")]
    public string Key { get; init; } = "";

    [Icon("RawItemIcons/")]
    public string IconPath { get; init; } = "";

    /// <summary>
    /// RandomAuctionData.GetCostAmount divides by Rarity + 1, so a total of 12 asks for 12 pieces
    /// at rarity 0 but 2 at rarity 5.
    /// </summary>
    [Within(0, 5)]
    public int Rarity { get; init; }

    public string DropFrom { get; init; } = "";

    [KeyOf(typeof(AreaData), IsNameList = true)]
    public string AvailableArea { get; init; } = "";

    /// <summary>Trade boards may ask for it.</summary>
    public bool AuctionEnabled { get; init; }

    /// <summary>The regions whose boards may ask for it.</summary>
    [KeyOf(typeof(RegionData), IsNameList = true)]
    public string AuctionAvailableRegion { get; init; } = "";

    public static RawItemData? Find(string? key) => GameDataManager.Instance.GetGameDataWithKey<RawItemData>(key);

    public Sprite? GetIcon() => Icons.Find("RawItemIcons/" + IconPath);

    /// <summary>
    /// The purchase check asks this again, so changing either column also closes requests already
    /// on a board.
    /// </summary>
    public bool IsAuctionCostAvailable(string regionKey) =>
        AuctionEnabled && DelimitedStringParser.SplitNames(AuctionAvailableRegion).Contains(regionKey);
}
