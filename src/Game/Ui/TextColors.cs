namespace Velmoor.Game.Ui;

/// <summary>What colours in a text tell the player.</summary>
public static class TextColors
{
    /// <summary>A number that grows.</summary>
    public const string Value = "#FFCD54";

    /// <summary>A name, a duration, a distance.</summary>
    public const string Highlight = "#49BBFF";

    /// <summary>What a piece of gear gives.</summary>
    public const string Gain = "#00C51F";

    /// <summary>What a piece has rolled.</summary>
    public const string Affix = "#5285EF";

    /// <summary>What does not count yet, or could have been.</summary>
    public const string Locked = "#707070";

    /// <summary>What the player has too little of, or an author has forgotten.</summary>
    public const string Missing = "#B43D3D";
}
