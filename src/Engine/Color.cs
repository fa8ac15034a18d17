/*
 * Holds a colour as four bytes and converts it from and to hex text, shares from 0 to 1, mixes and
 * tints. Shares are clamped and rounded to the nearest byte, while multiplying two colours cuts
 * the fraction off: 128 by 128 gives 64. Operations return new values, and cover is handled as a
 * channel like the others.
 */
using System.Globalization;

namespace Velmoor.Engine;

/// <summary>A colour with its cover, one byte a channel, not premultiplied.</summary>
public readonly record struct Color(byte R, byte G, byte B, byte A = 255)
{
    public static readonly Color White = new(255, 255, 255);
    public static readonly Color Black = new(0, 0, 0);
    /// <summary>
    /// White rather than black, so that a mix between this and White changes only the cover and
    /// does not turn grey.
    /// </summary>
    public static readonly Color Clear = new(255, 255, 255, 0);

    /// <summary>From the way designers write it: <c>Color.Hex(0xC9633F)</c>.</summary>
    public static Color Hex(uint rgb, byte alpha = 255) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, alpha);

    /// <summary>Reads #RGB, #RGBA, #RRGGBB and #RRGGBBAA.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        // The hex style accepts no sign, space or 0x prefix, and a lone # fails as well. On
        // failure the result stays White.
        if (text.Length == 0 || text[0] != '#' ||
            !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return false;

        // The number alone loses leading zeros, so the count of digits decides: #00F and #000F
        // both read as 15, but are blue and opaque black.
        switch (text.Length - 1)
        {
            case 3:
                color = new Color(Twice(value >> 8), Twice(value >> 4), Twice(value));
                return true;
            case 4:
                color = new Color(Twice(value >> 12), Twice(value >> 8), Twice(value >> 4), Twice(value));
                return true;
            case 6:
                color = Hex(value);
                return true;
            case 8:
                color = Hex(value >> 8, (byte)value);
                return true;
            default:
                return false;
        }
    }

    public static Color Lerp(Color from, Color to, float amount)
    {
        amount = Math.Clamp(amount, 0f, 1f);
        return new Color(Mix(from.R, to.R), Mix(from.G, to.G), Mix(from.B, to.B), Mix(from.A, to.A));

        // Adding a half before the cast rounds to nearest: 0 to 255 at 0.5 gives 128. The clamped
        // amount keeps the sum within a byte.
        byte Mix(byte a, byte b) => (byte)(a + (b - a) * amount + 0.5f);
    }

    /// <summary>
    /// Replaces the cover, whatever it was; Faded scales the present one.
    /// </summary>
    public Color WithAlpha(float alpha) => this with { A = ToByte(alpha) };

    /// <summary>With only a share of its cover left.</summary>
    public Color Faded(float share) => WithAlpha(A / 255f * share);

    /// <summary>Each channel multiplied: how a tint acts on a picture.</summary>
    public static Color operator *(Color a, Color b) =>
        new((byte)(a.R * b.R / 255), (byte)(a.G * b.G / 255), (byte)(a.B * b.B / 255), (byte)(a.A * b.A / 255));

    public override string ToString() => A == 255 ? $"#{R:X2}{G:X2}{B:X2}" : $"#{R:X2}{G:X2}{B:X2}{A:X2}";

    /// <summary>From 0 to 1 to a channel.</summary>
    internal static byte ToByte(float share) => (byte)(Math.Clamp(share, 0f, 1f) * 255f + 0.5f);

    /// <summary>
    /// Masks to the lowest hex digit, so callers only shift, and repeats it: 8 becomes 0x88, which
    /// is 8 * 17 = 136.
    /// </summary>
    private static byte Twice(uint digit) => (byte)((digit & 15) * 17);
}
