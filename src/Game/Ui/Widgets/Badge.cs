using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Small marks at the corner of a button or card.</summary>
public static class Badge
{
    public static readonly PanelLook Red = new(0xF2564A, 0xD42F28, 0xFFFFFF) { Radius = 18f, HasShine = false, HasShadow = true };

    /// <summary>The red dot that says: here is something new.</summary>
    public static SceneObject Add(SceneObject parent, string name = "Badge") =>
        parent.AddChild(name, new Panel { Look = Red, CatchesPointer = false }).Sized(36f, 36f).At(Spot.TopRight, 9f, 9f).Object;

    /// <summary>The green arrow that says: this can be made better. It is hidden to begin with.</summary>
    public static SceneObject AddArrow(SceneObject parent, string name, float size, Spot spot, float right, float up)
    {
        var arrow = Kit.Icon(parent, name, "UpgradeArrow", size).At(spot, right, up);
        arrow.Box.Pivot = new Vector2(0.5f);
        arrow.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 90f); // the picture points right
        arrow.Object.Active = false;
        return arrow.Object;
    }
}
