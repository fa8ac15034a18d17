namespace Velmoor.Engine.Ui;

/// <summary>How long something would like to be: at least, best, and its share of what room is left.</summary>
public readonly record struct Extent(float Min, float Preferred, float Flexible = 0f)
{
    /// <summary>In place of a share: it keeps its length also where all others are stretched.</summary>
    public const float Stiff = -1f;

    public static Extent Fixed(float length) => new(length, length);

    /// <summary>Enough for both, one over the other.</summary>
    public static Extent Max(Extent a, Extent b) =>
        new(MathF.Max(a.Min, b.Min), MathF.Max(a.Preferred, b.Preferred), MathF.Max(a.Flexible, b.Flexible));

    /// <summary>Enough for both, one after the other.</summary>
    public static Extent operator +(Extent a, Extent b) =>
        new(a.Min + b.Min, a.Preferred + b.Preferred, MathF.Max(0f, a.Flexible) + MathF.Max(0f, b.Flexible));
}

/// <summary>A component whose content asks for room, such as a text.</summary>
public interface IContent
{
    Extent Width { get; }

    /// <summary>How high it would be, were it so wide.</summary>
    Extent HeightFor(float width);
}
