using Velmoor.Engine.Ui;
using static Velmoor.Engine.Ui.Spot;

namespace Velmoor.Game.Hud;

/// <summary>Where all pieces of the HUD stand: <c>HudLayout.Mission.Put(panel)</c>. In a wide window they go to the corners.</summary>
public sealed record HudLayout(Placement Upright, Placement Wide)
{
    public static readonly HudLayout Player = new(new(TopLeft, 15f, -9f), new(TopLeft, 24f, -18f));
    public static readonly HudLayout Counters = new(new(TopRight, -18f, -9f), new(TopRight, -24f, -18f));
    public static readonly HudLayout Mission = new(new(TopLeft, 18f, -132f), new(TopLeft, 24f, -141f));
    public static readonly HudLayout Wanted = new(new(TopRight, -18f, -132f), new(TopRight, -186f, -117f));

    /// <summary>The column of the top function button, the dailies and the passes.</summary>
    public static readonly HudLayout Features = new(new(TopRight, -18f, -360f), new(TopRight, -24f, -117f));

    /// <summary>The column of offers and heroes for sale.</summary>
    public static readonly HudLayout Offers = new(new(TopLeft, 18f, -360f), new(TopLeft, 24f, -360f));

    /// <summary>The row of buffs and timed rewards.</summary>
    public static readonly HudLayout Buffs = new(new(BottomRight, -18f, 345f), new(BottomRight, -24f, 222f));

    /// <summary>The cards of what is at work on the hero, above the area's sign.</summary>
    public static readonly HudLayout Cards = new(new(BottomLeft, 24f, 471f), new(BottomLeft, 24f, 267f));

    /// <summary>For a bar of up to 680 x 100 units.</summary>
    public static readonly HudLayout CampBar = new(new(Top, 0f, -360f), new(Top, 0f, -18f));

    public static readonly HudLayout AreaSign = new(new(BottomLeft, 24f, 345f), new(BottomLeft, 24f, 147f));
    public static readonly HudLayout Waves = new(new(Top, 0f, -462f), new(Top, 0f, -126f));
    public static readonly HudLayout Dungeon = new(new(Top, 0f, -150f), new(Top, 0f, -18f));
    public static readonly HudLayout Skills = new(new(Bottom, 0f, 222f), new(BottomLeft, 24f, 24f));
    public static readonly HudLayout MenuBar = new(new(Bottom, 0f, 9f), new(BottomRight, -18f, 15f));

    /// <summary>
    /// A boss's bar and clock take the place of the menu bar, which is hidden then. In the middle of a wide window they would cover the
    /// boss, or the end of his marks.
    /// </summary>
    public static readonly HudLayout BossBar = new(new(Bottom, 0f, 102f), new(BottomRight, -48f, 114f));
    public static readonly HudLayout BossClock = new(new(Bottom, 0f, 3f), new(BottomRight, -48f, 15f));

    /// <summary>How far the rows at the foot of an upright window reach up, with a line of text above the area's sign.</summary>
    public static float BottomRowsHeight => Canvas.IsWindowWide ? 0f : 465f;

    /// <param name="thing">Has its size already, and a parent that covers the window.</param>
    public T Put<T>(T thing) where T : Component
    {
        thing.At(Upright.Spot, Upright.Right, Upright.Up).Object.Add(new HudPlace { Upright = Upright, Wide = Wide });
        return thing;
    }
}
