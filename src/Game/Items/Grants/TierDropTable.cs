namespace Velmoor.Game.Items.Grants;

/// <summary>How likely each tier is for a piece out of a chest.</summary>
public sealed class TierDropTable(params TierDrop[] drops)
{
    public const int TotalWeight = 100;

    public static readonly TierDropTable LowUniqueEquipmentTierDropTable = new(new(Tier: 0, Weight: 95), new(Tier: 1, Weight: 5));

    public static readonly TierDropTable HighUniqueEquipmentTierDropTable =
        new(new(Tier: 1, Weight: 65), new(Tier: 2, Weight: 30), new(Tier: 3, Weight: 5));

    public IReadOnlyList<TierDrop> Drops => drops;

    /// <summary>The table of a kind of piece that is drawn by chance.</summary>
    public static TierDropTable Of(ItemType kind) =>
        kind == ItemType.HighUniqueEquipment ? HighUniqueEquipmentTierDropTable : LowUniqueEquipmentTierDropTable;

    public int RollTier() => ResolveTier(Dice.Range(0, TotalWeight));

    public int ResolveTier(int roll)
    {
        var sum = 0;
        foreach (var drop in drops)
        {
            sum += drop.Weight;
            if (roll >= 0 && roll < sum)
                return drop.Tier;
        }

        throw new ArgumentOutOfRangeException(nameof(roll));
    }
}

public readonly record struct TierDrop(int Tier, int Weight)
{
    public float Probability => (float)Weight / TierDropTable.TotalWeight;
}
