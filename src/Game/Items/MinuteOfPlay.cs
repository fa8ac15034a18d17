using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Items;

/// <summary>
/// What a minute of play brings at the hero's level: a price or a present that is written in minutes is worth the same all along the
/// road. Measured on the whole road: 240 gold and 5 scrolls at level 8, 1,100 and 9 at 40, 17,600 and 37 at 228.
/// </summary>
public static class MinuteOfPlay
{
    private static int Level => PartySaveData.PlayerLevel;

    /// <param name="digits">So many are not 0: one for what is added to a price, so that the sum stays easy to read.</param>
    public static int Gold(float minutes = 1f, int digits = 2) => Round((double)minutes * (100L + Level * (100L + Level) / 4), digits);
    public static int Scrolls(int minutes) => Round(minutes * (4L + Level / 6), digits: 2);

    /// <summary>Turns an entry whose gold or scrolls are minutes into what they bring now. All else stays as it is.</summary>
    public static GetItem Bring(GetItem entry)
    {
        if (entry.itemType == ItemType.Gold)
            entry.value = Gold(entry.value);
        else if (entry.itemType is ItemType.UpgradeMaterials or (>= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots))
            entry.value = Scrolls(entry.value);
        return entry;
    }

    private static int Round(double amount, int digits)
    {
        var unit = 1L;
        while (amount / unit >= MathF.Pow(10f, digits))
            unit *= 10L;
        return int.CreateSaturating((long)(amount / unit + 0.5d) * unit);
    }
}
