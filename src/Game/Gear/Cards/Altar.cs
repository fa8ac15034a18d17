using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>The dark, glowing table on which pieces and runes are laid out to be merged or made.</summary>
internal static class Altar
{
    public static readonly Color Violet = Color.Hex(0xB98CFF);

    private static readonly ParticleSettings Motes = new()
    {
        Loops = true,
        UsesUnscaledTime = true,
        Space = ParticleSpace.Local,
        Form = ParticleForm.Spark,
        Burst = 6,
        Rate = 5f,
        Room = new Vector3(4f, 0.6f, 0f),
        At = new Vector3(0f, -0.3f, 0f),
        Life = new Vector2(1.2f, 2f),
        Speed = new Vector2(0.15f, 0.4f),
        Size = new Vector2(0.18f, 0.4f),
        From = Color.Hex(0xD9B8FF, 120), // faint, since texts stand before them
        To = Violet.WithAlpha(0.3f),
    };

    public static Pane Add(Pane parent)
    {
        var altar = parent.Panel("Altar", Palette.Chip with { Radius = 39f, EdgeWidth = 6f });
        altar.Object.Get<ColumnLayout>().Alignment = Spot.Center;
        altar.Box.FlexibleHeight = 1f; // beside a bag it is as high
        var glow = new Image { Sprite = Sprite.Glow, Color = Violet.WithAlpha(0.55f), CatchesPointer = false };
        altar.Object.AddChild("Glow", glow).Filling(6f).Box.IgnoresLayout = true;
        altar.Object.AddChild("Motes", new Box()).Sized(0f, 0f).At(Spot.Center).Object.Add(new ParticleSystem { Settings = Motes });
        return altar;
    }
}
