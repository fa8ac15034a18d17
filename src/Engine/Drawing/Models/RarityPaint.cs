namespace Velmoor.Engine.Drawing.Models;

/// <summary>The colour of each rarity, from common up: on cards, and on the pieces themselves.</summary>
public static class RarityPaint
{
    private static readonly Color[] Colours =
        [Color.Hex(0xB9B4C4), Color.Hex(0x8ED66A), Color.Hex(0x5FB3F2), Color.Hex(0xB987F5), Color.Hex(0xF7B23E), Color.Hex(0xF26A5A)];

    public static int Count => Colours.Length;

    public static Color Of(int rarity) => Colours[Math.Clamp(rarity, 0, Colours.Length - 1)];
}
