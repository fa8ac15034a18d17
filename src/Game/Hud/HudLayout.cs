using Velmoor.Engine.Ui;
using static Velmoor.Engine.Ui.Spot;

namespace Velmoor.Game.Hud;

/// <summary>
/// Where all pieces of the HUD stand: <c>HudLayout.Mission.Put(panel)</c>. A wide window has room to spare and fewer pixels to
/// the unit, so there they go to the corners and grow.
/// </summary>
public sealed record HudLayout(Placement Upright, Placement Wide)
{
    /// <summary>From this width on, in units, the skill bar and the menu bar fit side by side.</summary>
    internal const float UsualWideFrom = 2700f;

    private const float Larger = 1.35f;

    public static readonly HudLayout Player = new(new(TopLeft, 15f, -9f), new(TopLeft, 30f, -24f, 1.5f));

    /// <summary>They lie over open screens, so they grow only where they stay clear of a full window's close button.</summary>
    public static readonly HudLayout Counters = new(new(TopRight, -18f, -9f), new(TopRight, -30f, -27f, 1.17f)) { WideFrom = 3050f };

    public static readonly HudLayout Mission = new(new(TopLeft, 18f, -132f), new(TopLeft, 30f, -216f, 1.1f));
    public static readonly HudLayout Wanted = new(new(TopRight, -18f, -132f), new(TopRight, -252f, -186f, 1.15f));

    /// <summary>The column of the top function button, the dailies and the passes.</summary>
    public static readonly HudLayout Features = new(new(TopRight, -18f, -360f), new(TopRight, -30f, -186f, Larger));

    /// <summary>The column of offers and heroes for sale.</summary>
    public static readonly HudLayout Offers = new(new(TopLeft, 18f, -360f), new(TopLeft, 30f, -474f, 1.25f));

    /// <summary>The row of buffs and timed rewards.</summary>
    public static readonly HudLayout Buffs = new(new(BottomRight, -18f, 345f), new(BottomRight, -30f, 300f, Larger));

    /// <summary>The cards of what is at work on the hero, above the area's sign.</summary>
    public static readonly HudLayout Cards = new(new(BottomLeft, 24f, 471f), new(BottomLeft, 36f, 357f, 1.15f));

    /// <summary>For a bar of up to 680 x 100 units.</summary>
    public static readonly HudLayout CampBar = new(new(Top, 0f, -348f), new(Top, 0f, -24f, 1.2f));

    public static readonly HudLayout AreaSign = new(new(BottomLeft, 24f, 345f), new(BottomLeft, 36f, 195f, Larger));
    public static readonly HudLayout Waves = new(new(Top, 0f, -462f), new(Top, 0f, -168f, Larger));
    public static readonly HudLayout Dungeon = new(new(Top, 0f, -150f), new(Top, 0f, -24f, Larger));
    public static readonly HudLayout Skills = new(new(Bottom, 0f, 204f), new(BottomLeft, 30f, 30f, 1.25f));
    public static readonly HudLayout MenuBar = new(new(Bottom, 0f, 9f), new(BottomRight, -24f, 21f, Larger));

    /// <summary>A boss's bar and clock take the place of the menu bar, which is hidden then. At the top they would cover the boss.</summary>
    public static readonly HudLayout BossBar = new(new(Bottom, 0f, 102f), new(Bottom, 0f, 171f, Larger));
    public static readonly HudLayout BossClock = new(new(Bottom, 0f, 3f), new(Bottom, 0f, 21f, Larger));

    /// <summary>How far the pieces along the top reach down in the middle of the window, in units.</summary>
    public static float TopRowsHeight => HudPlace.WindowWidth >= UsualWideFrom ? 165f : 465f;

    /// <summary>The scale of the bars over heads, whose small digits need the same help as the HUD's.</summary>
    public static float BarScale => HudPlace.WindowWidth >= UsualWideFrom ? Larger : 1f;

    /// <summary>The width of the window, in units, from which the wide place is used.</summary>
    public float WideFrom { get; init; } = UsualWideFrom;

    /// <param name="thing">Has its size already, and a parent that covers the window.</param>
    public T Put<T>(T thing) where T : Component
    {
        thing.At(Upright.Spot, Upright.Right, Upright.Up).Object.Add(new HudPlace { Upright = Upright, Wide = Wide, WideFrom = WideFrom });
        return thing;
    }
}
