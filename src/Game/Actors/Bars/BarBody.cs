/*
 * Builds the images and labels that characters' bars have in common and holds the parts that a bar
 * writes to. Add sizes the root, puts a dark track in it and fills that with trail, health and
 * texts. AddTrack, AddFill and AddText also serve for extra parts, as when StatsBarBoss adds its
 * posture bar.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Actors.Bars;

/// <summary>What is seen of every character's bar. Nothing in it catches the pointer, which steers the hero right through it.</summary>
public sealed class BarBody : Component
{
    public required Image Health { get; init; }
    public required Image Trail { get; init; }
    public required Label HealthText { get; init; }
    public required Label Attack { get; init; }
    public required Label Level { get; init; }
    public required Label Name { get; init; }

    /// <summary>
    /// The name is 10 larger than the other letters and stands above the bar. With 36 for letters
    /// it is 46 high, in a box of 52 that is raised by 56.
    /// </summary>
    internal static BarBody Add(SceneObject root, float width, float height, Color color, float letters = 28f)
    {
        Box.Of(root).Sized(width, height);
        var body = AddTrack(root, "Body", height).Object;
        // Added before Health, so it lies beneath it and only the part that reaches past the
        // health is seen.
        var trail = AddFill(body, "Trail", Color.Hex(0xFFF0C8), height);
        return body.Add(new BarBody
        {
            Trail = trail,
            Health = AddFill(body, "Health", color, height),
            HealthText = AddText(body, "HealthText", letters),
            Level = AddText(body, "Level", letters, TextAlign.End).Sized(90f, height).At(Spot.Left, -96f),
            Attack = AddText(body, "Attack", letters, TextAlign.End, Palette.Gold).Sized(90f, height).At(Spot.Left, -128f),
            Name = AddText(body, "Name", letters + 10f).Sized(width + 300f, letters + 16f).At(Spot.Top, 0f, letters + 20f),
        });
    }

    internal static Image AddTrack(SceneObject parent, string name, float height) => parent.AddChild(name, new Image
    {
        Sprite = new PanelSprite(height * 0.45f),
        Color = Palette.Dark.WithAlpha(0.88f),
        CatchesPointer = false,
    });

    internal static Image AddFill(SceneObject track, string name, Color color, float height)
    {
        // The rim grows with the height up to 5: a height of 20 gives 3.6, and 46 gives 5 instead
        // of 8.28. Taken off the track's corner radius, it keeps the two curves parallel, at 46
        // with radii of 20.7 and 15.7.
        var rim = MathF.Min(height * 0.18f, 5f);
        var shade = Shade.Down(Color.Lerp(color, Color.White, 0.3f), color);
        var fill = new Image { Sprite = new PanelSprite(height * 0.45f - rim), Shade = shade, CatchesPointer = false };
        return track.AddChild(name, fill).Filling(rim);
    }

    internal static Label AddText(SceneObject parent, string name, float size, TextAlign align = TextAlign.Center, Color? color = null) =>
        parent.AddChild(name, new Label
        {
            Style = new TextStyle { Size = size, Weight = 900, Wrap = false, Align = align, VerticalAlign = TextAlign.Center },
            Color = color ?? Palette.Cream,
            Outline = 4f,
            CatchesPointer = false,
        });
}
