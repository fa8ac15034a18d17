/*
 * Builds a framed picture with turning rays behind it. The rays lie in a masked box inside the
 * frame, while the picture hangs on the frame itself, outside that mask.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>A framed picture of something to be had, before light that turns slowly.</summary>
internal static class Showpiece
{
    /// <summary>
    /// Space above and below the picture: a side of 270 makes the frame 270 + 2 * 35 = 340 high.
    /// </summary>
    private const float Room = 35f;

    /// <returns>The picture, still empty.</returns>
    public static Image Add(SceneObject parent, PanelLook look, float pictureSide, float? width = null)
    {
        var frame = parent.AddChild("Showpiece", new Panel { Look = look with { Glows = true } }).Sized(width, pictureSide + 2f * Room).Object;
        var inside = frame.AddChild("Inside", new Box()).Filling(14f).Object;
        inside.Add(new Mask());
        // The rays are wider than the frame, and the mask cuts off what sticks out. Without a
        // given width 800 is assumed, which makes them 1040.
        AddRays(inside, (width ?? 800f) * 1.3f, Color.White.WithAlpha(0.4f));
        MissionSparks.Add(frame, playsAtOnce: width is null);
        return Kit.Icon(frame, "ShopItem_Image", null, pictureSide).At(Spot.Center);
    }

    /// <summary>
    /// The rays let the pointer through, so they take no presses from what lies beneath them.
    /// </summary>
    public static void AddRays(SceneObject parent, float side, Color color) =>
        parent.AddChild("Rays", new Image { Sprite = "Rays", Color = color, CatchesPointer = false }).Sized(side, side).At(Spot.Center).Object
            .Add(new UIRotator { RotationSpeed = -10f });
}
