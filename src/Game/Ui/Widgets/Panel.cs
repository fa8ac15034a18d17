using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>The body of a window, button, card or chip: shadow, lip, colours, edge and a thin light inside it.</summary>
public sealed class Panel : Graphic
{
    private static readonly Color Shadow = Color.Hex(0x120C18, 110);
    private static readonly Color Light = Color.White.WithAlpha(0.2f);
    private static readonly Color Hover = Color.White.WithAlpha(0.12f);
    private static readonly Color Shine = Color.White.WithAlpha(0.37f);

    private static readonly Sprite Rays = Icons.Find("Rays")!;

    private Cut? _cut;

    public required PanelLook Look { get; set => Show(ref field, value); }

    /// <summary>How it looks while the button it belongs to can't be used.</summary>
    public PanelLook? UnusableLook { get; set => Show(ref field, value); }

    /// <summary>How far it is pressed into its lip, 0 to 1.</summary>
    public float Sunk { get; set => Show(ref field, value); }

    protected override void Draw(UiPainter painter, Vector2 size)
    {
        var look = UnusableLook is not null && Shown is { IsInteractable: false } ? UnusableLook : Look;
        if (_cut is null || !_cut.Fits(look))
            _cut = new Cut(look);

        var lip = look.Lip is null ? 0f : PanelLook.LipHeight;
        var body = new Rect(0f, lip * 0.8f * Sunk, size.X, size.Y - lip);
        if (look.HasShadow)
            painter.Image(_cut.Shadow, new Rect(0f, 8f, size.X, size.Y), Shadow * Color);
        if (look.Lip is { } lipColor)
            painter.Image(_cut.Body, body with { Y = lip }, lipColor * Color);
        painter.Image(_cut.Body, body, Shade.Gradient is null ? look.Body * Color : Ink);
        if (Shown is { State: TouchState.Highlighted })
            painter.Image(_cut.Body, body, Hover * Color);
        if (look.Glows)
            painter.Image(Sprite.Glow, GlowOn(body), Shine * Color);
        if (look.Rays > 0f)
            painter.Image(Rays, body.Grow(-look.EdgeWidth), Color.White.WithAlpha(look.Rays) * Color);
        if (look.HasShine)
            painter.Image(_cut.Shine, body.Grow(-look.EdgeWidth - 1.5f), (look.Trim ?? Light) * Color);
        painter.Image(_cut.Edge, body, look.Edge * Color);
    }

    private static Rect GlowOn(Rect body) => new(body.Width * 0.02f, body.Y - body.Height * 0.06f, body.Width * 0.96f, body.Height * 0.96f);

    /// <summary>The shapes of a look.</summary>
    private sealed class Cut(PanelLook look)
    {
        public Sprite Body { get; } = new PanelSprite(look.Radius);
        public Sprite Edge { get; } = new PanelSprite(look.Radius, Line: look.EdgeWidth);
        public Sprite Shine { get; } = new PanelSprite(look.Radius - look.EdgeWidth - 1.5f, Line: 2.5f);
        public Sprite Shadow { get; } = new PanelSprite(look.Radius, Blur: 16f);

        /// <summary>Colours don't matter, so a card that scrolls on to another rarity keeps its shapes.</summary>
        public bool Fits(PanelLook other) => other.Radius == look.Radius && other.EdgeWidth == look.EdgeWidth;
    }
}

/// <summary>How a panel looks. Colours run from the top to the bottom.</summary>
public sealed record PanelLook(Shade Body, Color Edge)
{
    public const float LipHeight = 9f;

    public float Radius { get; init; } = 30f;
    public float EdgeWidth { get; init; } = 4.5f;

    /// <summary>The darker foot that a button sinks into. It takes its height from the panel's.</summary>
    public Color? Lip { get; init; }

    public bool HasShadow { get; init; }
    public bool HasShine { get; init; } = true;

    /// <summary>Lighter around the middle, to lift an icon.</summary>
    public bool Glows { get; init; }

    /// <summary>A thin rim inside the edge, instead of the light there.</summary>
    public Color? Trim { get; init; }

    /// <summary>How strongly light streams from the middle, 0 to 1.</summary>
    public float Rays { get; init; }

    public PanelLook(uint top, uint bottom, uint edge) : this(Shade.Down(Color.Hex(top), Color.Hex(bottom)), Color.Hex(edge))
    {
    }
}
