namespace Velmoor.Engine.Sprites;

/// <summary>The colours at the corners of what is drawn, blended in between; or a gradient of several colours.</summary>
public readonly record struct Shade(Color TopLeft, Color TopRight, Color BottomLeft, Color BottomRight)
{
    /// <summary>Takes the place of the corners, which then only tint it.</summary>
    public Gradient? Gradient { get; init; }

    public static implicit operator Shade(Color color) => new(color, color, color, color);
    public static implicit operator Shade(Gradient gradient) => (Shade)Color.White with { Gradient = gradient };

    public static Shade Down(Color top, Color bottom) => new(top, top, bottom, bottom);
    public static Shade Across(Color left, Color right) => new(left, right, left, right);

    public static Shade operator *(Shade shade, Color tint) => shade with
    {
        TopLeft = shade.TopLeft * tint,
        TopRight = shade.TopRight * tint,
        BottomLeft = shade.BottomLeft * tint,
        BottomRight = shade.BottomRight * tint,
    };

    /// <summary>The colour at a place given as shares of width and height.</summary>
    public Color At(float across, float down)
    {
        var color = TopLeft == TopRight && TopLeft == BottomLeft && TopLeft == BottomRight
            ? TopLeft
            : Color.Lerp(Color.Lerp(TopLeft, TopRight, across), Color.Lerp(BottomLeft, BottomRight, across), down);
        return Gradient is null ? color : Gradient.At(Gradient.IsAcross ? across : down) * color;
    }
}

/// <summary>Colours along a way, from 0 to 1. Two keys at the same place make a hard edge.</summary>
public sealed class Gradient
{
    private readonly (float At, Color Color)[] _keys;

    public bool IsAcross { get; }
    public ReadOnlySpan<(float At, Color Color)> Keys => _keys;

    public Gradient(bool isAcross, params ReadOnlySpan<(float At, Color Color)> keys)
    {
        ArgumentOutOfRangeException.ThrowIfZero(keys.Length);
        IsAcross = isAcross;
        _keys = [.. keys];
        Array.Sort(_keys, static (a, b) => a.At.CompareTo(b.At));
    }

    public Color At(float place)
    {
        if (place <= _keys[0].At)
            return _keys[0].Color;
        for (var i = 1; i < _keys.Length; i++)
        {
            var (before, next) = (_keys[i - 1], _keys[i]);
            if (place <= next.At)
                return Color.Lerp(before.Color, next.Color, (place - before.At) / MathF.Max(next.At - before.At, 1e-6f));
        }
        return _keys[^1].Color;
    }
}
