using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>The red dot at a corner that says: here is something new.</summary>
public static class Badge
{
    private static readonly PanelLook Dot = new(0xF2564A, 0xD42F28, 0xFFFFFF) { Radius = 18f, EdgeWidth = 4.5f, HasShine = false, HasShadow = true };

    public static SceneObject Add(SceneObject parent, string name = "Badge") =>
        parent.AddChild(name, new Panel { Look = Dot, CatchesPointer = false }).Sized(36f, 36f).At(Spot.TopRight, 9f, 9f).Object;
}
