using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Places things while a screen is written: <c>window.AddChild("Gold", new Label()).Sized(200, 60).At(Spot.TopLeft, 20, -20)</c>.</summary>
public static class Placing
{
    /// <summary>Gives a thing a size of its own, to which groups don't add. What is left out fits the content.</summary>
    public static T Sized<T>(this T thing, float? width = null, float? height = null) where T : Component
    {
        var box = Box.Of(thing.Object);
        box.AnchorMin = box.AnchorMax = new Vector2(0.5f);
        box.SizeDelta = new Vector2(width ?? 0f, height ?? 0f);
        (box.MinWidth, box.MinHeight) = (width, height);
        (box.PreferredWidth, box.PreferredHeight) = (width, height);
        (box.FlexibleWidth, box.FlexibleHeight) = (width is null ? null : Extent.Stiff, height is null ? null : Extent.Stiff);
        (box.FitsWidth, box.FitsHeight) = (width is null, height is null);
        return thing;
    }

    /// <summary>Puts the same spot of a thing and of its parent together, then moves it right and up. No group moves it.</summary>
    public static T At<T>(this T thing, Spot spot, float right = 0f, float up = 0f) where T : Component
    {
        var box = Box.Of(thing.Object);
        box.IgnoresLayout = true;
        box.AnchorMin = box.AnchorMax = box.Pivot = spot.Share();
        box.AnchoredPosition = new Vector2(right, up);
        return thing;
    }

    /// <summary>Fills the parent but for some room at its sides. No group moves it.</summary>
    public static T Filling<T>(this T thing, Margins margins = default) where T : Component =>
        thing.Between(0f, 0f, 1f, 1f, margins);

    /// <summary>Fills a part of the parent, given as shares from its lower left corner, but for some room at the sides.</summary>
    public static T Between<T>(this T thing, float left, float bottom, float right, float top, Margins margins = default) where T : Component
    {
        var box = Box.Of(thing.Object);
        box.IgnoresLayout = true;
        (box.AnchorMin, box.AnchorMax) = (new Vector2(left, bottom), new Vector2(right, top));
        box.SizeDelta = -new Vector2(margins.Across, margins.Down);
        box.AnchoredPosition = new Vector2(margins.Left, margins.Bottom) * (Vector2.One - box.Pivot) - new Vector2(margins.Right, margins.Top) * box.Pivot;
        return thing;
    }

    /// <summary>Its share of the room in the row or column around it. What is left out stays as it is.</summary>
    public static T Flexible<T>(this T thing, float? width = null, float? height = null) where T : Component
    {
        var box = Box.Of(thing.Object);
        (box.FlexibleWidth, box.FlexibleHeight) = (width ?? box.FlexibleWidth, height ?? box.FlexibleHeight);
        return thing;
    }
}
