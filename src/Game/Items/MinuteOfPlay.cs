using System.Globalization;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Items;

/// <summary>
/// What a minute of play brings at the hero's level: a price or a present that is written in minutes is worth the same all along the
/// road. Measured on the whole road: 240 gold and 5 scrolls at level 8, 1,100 and 9 at 40, 17,600 and 37 at 228.
/// </summary>
public static class MinuteOfPlay
{
    private const string Unit = " min";

    private static int Level => PartySaveData.PlayerLevel;

    /// <param name="digits">So many are not 0: one for what is added to a price, so that the sum stays easy to read.</param>
    public static int Gold(float minutes = 1f, int digits = 2) => Round((double)minutes * (100L + Level * (100L + Level) / 4), digits);
    public static int Scrolls(float minutes) => Math.Max(1, Round((double)minutes * (4L + Level / 6), digits: 2));

    /// <summary>Reads "0.5 min": the gold or scrolls that so many minutes bring. 0 for all else.</summary>
    public static int Read(string amount, ItemType type)
    {
        if (!amount.EndsWith(Unit, StringComparison.Ordinal)
            || !float.TryParse(amount[..^Unit.Length], NumberStyles.Float, CultureInfo.InvariantCulture, out var minutes) || minutes <= 0f)
            return 0;

        return type switch
        {
            ItemType.Gold => Gold(minutes),
            ItemType.UpgradeMaterials or (>= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots) => Scrolls(minutes),
            _ => 0,
        };
    }

    private static int Round(double amount, int digits)
    {
        var unit = 1L;
        while (amount / unit >= MathF.Pow(10f, digits))
            unit *= 10L;
        return int.CreateSaturating((long)(amount / unit + 0.5d) * unit);
    }
}
