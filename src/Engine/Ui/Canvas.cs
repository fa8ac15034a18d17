using System.Runtime.InteropServices;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui.Pointing;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Ui;

/// <summary>
/// Where a tree of boxes meets the window. On an object of its own it keeps at least 1080 x 1920 units for them, or 2100 x 1440
/// in a wide window, whichever makes a unit larger. Its boxes stand in the middle, no wider than a screen wants to be. Inside
/// another canvas it only lifts its part above, or puts it below, others. Switched off, it hides its part.
/// </summary>
/// <remarks>
/// A screen is a template whose calls read like the screen: things are added to their parents and placed in one go.
/// What a row, column or grid holds needs no place; what is given no size takes that of its content.
/// <code>
/// [Template("WishView")]
/// private static void Build(SceneObject root)
/// {
///     var window = root.AddChild("Window", new Image { Sprite = new PanelSprite(50f) }).Sized(900f, 1200f).Object;
///     window.AddChild("Title", new Label { Text = "Wishes" }).Sized(height: 60f).At(Spot.Top, 0f, -40f);
///     var list = window.AddChild("List", new ColumnLayout { Spacing = 12f }).Filling(new Margins(40f, 120f, 40f, 200f)).Object;
///     foreach (var wish in wishes)
///         list.AddChild(wish.Key, new Label { Text = wish.Key });
///     var make = window.AddChild("Make", new Image { Sprite = new PanelSprite(24f) }).Sized(400f, 110f).At(Spot.Bottom, 0f, 50f);
///     make.Object.Add(new Button()).OnClick.Wire(view.MakeWish);
/// }
/// </code>
/// A test taps by name: <c>game.Tap("Make")</c>. The name of a thing is what a player would call it.
/// </remarks>
public sealed class Canvas : UiComponent
{
    private const float WidestColumn = 3f / 4f; // of its height, in an upright window

    private static readonly Vector2 Upright = new(1080f, 1920f);
    private static readonly Vector2 Wide = new(2100f, 1440f);

    [ThreadStatic] private static List<Canvas>? _inPlay;

    /// <summary>Higher ones are drawn later and touched first. Among equals the one that came into play last is on top.</summary>
    public int Order
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Sort();
        }
    }

    /// <summary>Takes the whole window instead of the column, for what belongs to the world behind.</summary>
    public bool IsWide { get; set => Ask(ref field, value); }

    /// <summary>How many pixels of the window a unit takes.</summary>
    public static float PixelsPerUnit => MathF.Max(FitInto(Upright), FitInto(Wide));

    /// <summary>The window is wider than high: there are 2100 x 1440 units at least, and not 1080 x 1920.</summary>
    public static bool IsWindowWide => FitInto(Wide) > FitInto(Upright);

    /// <summary>The window's size in units.</summary>
    public Vector2 WindowSize => Screen.Size / PixelsPerUnit;

    /// <summary>From back to front.</summary>
    internal static ReadOnlySpan<Canvas> InPlay => CollectionsMarshal.AsSpan(_inPlay);

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        Box.Canvas = this;
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        (_inPlay ??= []).Add(this);
        Sort();
        Pointers.EnsureRunning();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        _inPlay!.Remove(this);
    }

    internal (Vector2 Size, Vector2 Position) Cover()
    {
        Transform.LocalScale = new Vector3(PixelsPerUnit, PixelsPerUnit, 1f);
        var size = WindowSize;
        if (!IsWide)
            size.X = MathF.Min(size.X, IsWindowWide ? Wide.X : size.Y * WidestColumn);
        return (size, Screen.Size / 2f + (Box.Pivot - new Vector2(0.5f)) * size * PixelsPerUnit);
    }

    private static float FitInto(Vector2 reference) => MathF.Min(Screen.Width / reference.X, Screen.Height / reference.Y);

    private static void Sort()
    {
        Changes.MarkLook();
        var canvases = CollectionsMarshal.AsSpan(_inPlay);
        for (var i = 1; i < canvases.Length; i++) // keeps the order of equals
        {
            for (var at = i; at > 0 && canvases[at - 1].Order > canvases[at].Order; at--)
                (canvases[at], canvases[at - 1]) = (canvases[at - 1], canvases[at]);
        }
    }
}
