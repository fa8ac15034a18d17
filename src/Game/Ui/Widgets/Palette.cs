using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>The colours, panels and letters of the interface. A change here changes every screen.</summary>
public static class Palette
{
    public static readonly Color Ink = Color.Hex(0x4A2E22);
    public static readonly Color FadedInk = Color.Hex(0x73553C);
    public static readonly Color LetterInk = Color.Hex(0x2B3F7A);
    public static readonly Color Cream = Color.Hex(0xFFF6E0);
    public static readonly Color Gold = Color.Hex(0xFFE7A0);
    public static readonly Color Dark = Color.Hex(0x2A1C24);
    public static readonly Color IconShadow = Color.Hex(0x2A1C24, 110);
    public static readonly Color Dim = Color.Hex(0x17111F, 175);

    public static readonly PanelLook Paper = new(0xFFF4D8, 0xEBD3A3, 0x6B4630) { Radius = 50f, EdgeWidth = 7f, HasShadow = true };
    public static readonly PanelLook Letter = new(0xFFFFFF, 0xF3EEE4, 0x8C93A8) { Radius = 12f, EdgeWidth = 4f, HasShadow = true };
    public static readonly PanelLook Banner = new(0xC9633F, 0x9A3F2C, 0x4A241C) { Radius = 38f, EdgeWidth = 6f, HasShadow = true };
    public static readonly PanelLook Panel = new(0xFFFBEA, 0xF6E6C2, 0xC9A874) { Radius = 27f };
    public static readonly PanelLook MarkedPanel = new(0xFFF3B8, 0xF9D77E, 0xDE8F2A) { Radius = 27f };
    public static readonly PanelLook Hollow = new(0xDCC293, 0xD2B582, 0xB08F5E) { Radius = 36f };
    public static readonly PanelLook Chip = new(0x3A3150, 0x2B2340, 0x5B4E78) { Radius = 30f };
    public static readonly PanelLook Slate = new(0x1F1930, 0x161122, 0x5B4E78) { Radius = 36f, HasShine = false };
    public static readonly PanelLook Mark = new(0x3A3150, 0x2B2340, 0x2A1C24) { Radius = 22f, EdgeWidth = 3f, HasShine = false };
    public static readonly PanelLook Track = new(0x2A1C24, 0x3A2A34, 0x2A1C24) { Radius = 36f, HasShine = false };
    public static readonly PanelLook Frame = new(0xA9D2E8, 0x5F8FB4, 0x3C5A78) { Radius = 39f, EdgeWidth = 6f };
    public static readonly PanelLook TrackOn = new(0x9BE05A, 0x4FA93A, 0x2A1C24) { Radius = 36f };
    public static readonly PanelLook Knob = new(0xFFFBEA, 0xEBD3A3, 0x2A1C24) { Radius = 39f, HasShadow = true };
    public static readonly PanelLook StickRing = new(Shade.Down(Color.Hex(0x3A3150, 90), Color.Hex(0x2B2340, 90)), Color.Hex(0xFFF6E0, 120))
    {
        Radius = 165f,
        EdgeWidth = 6f,
        HasShine = false,
    };

    public static readonly PanelLook EmptyCard = new(0xD9C39A, 0xCBB284, 0xA98C60) { Radius = 27f };
    public static readonly PanelLook Tab = new(0xE2C794, 0xD6B67E, 0xB08F5E) { Radius = 27f };
    public static readonly PanelLook ChosenTab = new(0xF5A94A, 0xDE7F2A, 0x6B4630) { Radius = 27f };
    public static readonly PanelLook Toast = Chip with { Radius = 36f, HasShadow = true };

    /// <summary>By rarity, from common up.</summary>
    public static readonly IReadOnlyList<PanelLook> Cards =
    [
        Card(0, 0x7C758C), Card(1, 0x3E9A3E), Card(2, 0x2F6FC8), Card(3, 0x6B3FC4, trim: 0xE9DFFB),
        Card(4, 0xD97A1E, trim: 0xFFE9A0, rays: 0.2f), Card(5, 0xB82F3C, trim: 0xFFD24A, rays: 0.3f),
    ];

    /// <summary>For names on paper, where the cards' own green and orange would be too pale.</summary>
    public static Color RarityInk(int rarity) => Color.Lerp(Cards[Math.Clamp(rarity, 0, Cards.Count - 1)].Body.BottomLeft, Dark, 0.25f);

    private static readonly PanelLook Spend = Button(0x9BE05A, 0x4FA93A, 0x2C6A26);
    private static readonly PanelLook Go = Button(0xFFB84D, 0xE07F1F, 0x8A4410);
    private static readonly PanelLook Magic = Button(0xB98CFF, 0x7444CC, 0x3F2380);
    private static readonly PanelLook Danger = Button(0xF2725E, 0xC93B35, 0x7A1F22);
    private static readonly PanelLook Plain = Button(0xFFFBEA, 0xEBD3A3, 0xA98C60) with { Edge = Color.Hex(0x6B4630) };

    public static readonly PanelLook Unusable = Button(0xB9B4C4, 0x9A94A8, 0x6A6478);

    public static PanelLook Of(Meaning meaning) => meaning switch
    {
        Meaning.Spend => Spend,
        Meaning.Go => Go,
        Meaning.Magic => Magic,
        Meaning.Danger => Danger,
        _ => Plain,
    };

    private static PanelLook Card(int rarity, uint bottom) =>
        new(Shade.Down(RarityPaint.Of(rarity), Color.Hex(bottom)), Dark) { Radius = 27f, HasShadow = true, Glows = true };

    /// <summary>A rare card has a metal rim, and the best ones shine.</summary>
    private static PanelLook Card(int rarity, uint bottom, uint trim, float rays = 0f) =>
        Card(rarity, bottom) with { Trim = Color.Hex(trim), Rays = rays };

    private static PanelLook Button(uint top, uint bottom, uint lip) =>
        new(top, bottom, 0x2A1C24) { Radius = 30f, HasShadow = true, Lip = Color.Hex(lip) };
}

/// <summary>What a button does, told by its colour.</summary>
public enum Meaning
{
    /// <summary>Pays for something or makes it better.</summary>
    Spend,

    /// <summary>Equips, goes, continues.</summary>
    Go,

    /// <summary>Merges and does magic.</summary>
    Magic,

    /// <summary>Closes, deletes, leaves.</summary>
    Danger,

    /// <summary>Everything that needs no colour.</summary>
    Plain,
}

/// <summary>The sizes of letters. None is below 26.</summary>
public static class Letters
{
    public const float Smallest = 26f;

    public static readonly TextStyle Text = new() { Size = 34f, MinSize = Smallest, VerticalAlign = TextAlign.Center };
    public static readonly TextStyle Centered = Text with { Align = TextAlign.Center };
    public static readonly TextStyle Small = Text with { Size = 28f };
    public static readonly TextStyle Heading = Text with { Size = 40f, Weight = 900 };
    public static readonly TextStyle Title = Centered with { Size = 56f, Weight = 900 };

    /// <summary>On buttons, tabs and cards.</summary>
    public static readonly TextStyle Caption = Title with { Size = 42f };
}
