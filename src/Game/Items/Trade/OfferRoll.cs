/*
 * Merges rows of equal signature into groups, then draws up to four different offers from them for
 * one sale board.
 */
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Trade;

/// <summary>All rows that say the same. They are one offer, with their weights added.</summary>
public sealed record AuctionHouseOfferGroup(AuctionHouseData Representative, float TotalWeight);

/// <summary>Draws the offers of a board.</summary>
public static class OfferRoll
{
    /// <summary>
    /// Negative weights count as 0. The first row speaks for its group, including whether it must
    /// show.
    /// </summary>
    public static List<AuctionHouseOfferGroup> BuildOfferGroups(IEnumerable<AuctionHouseData> rows) =>
    [
        .. rows.GroupBy(row => row.GetOfferSignatureKey())
            .Select(same => new AuctionHouseOfferGroup(same.First(), same.Sum(row => Math.Max(0f, row.Weight)))),
    ];

    public static List<AuctionHouseData> RollHouseDataFromGroups(List<AuctionHouseOfferGroup> groups)
    {
        const int slots = AuctionHouseManager.ItemCountPerHouse;
        // Must-show offers take slots in list order; a fifth one is left out.
        var offers = groups.Select(group => group.Representative).Where(row => row.MustShow).Take(slots).ToList();
        var others = groups.FindAll(group => !group.Representative.MustShow);
        while (offers.Count < slots && others.Count > 0)
        {
            // Up to four groups all fit, so list order is enough and no dice are needed.
            var next = groups.Count > slots ? GetWeightedRandomData(others) : others[0];
            others.Remove(next);
            offers.Add(next.Representative);
        }

        return offers;
    }

    /// <summary>
    /// When no weight is left, an even pick still fills the slot.
    /// </summary>
    private static AuctionHouseOfferGroup GetWeightedRandomData(List<AuctionHouseOfferGroup> groups) =>
        groups.Sum(group => group.TotalWeight) > 0f ? Dice.Pick(groups, group => group.TotalWeight) : Dice.Pick(groups);
}
