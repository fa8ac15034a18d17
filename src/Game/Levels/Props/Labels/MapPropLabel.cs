using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Labels;

/// <summary>The words that float over a prop.</summary>
public class MapPropLabel : ScreenSpaceUIElement
{
    private const float BounceDuration = 0.4f;
    private static readonly Vector3 BounceScale = new(0.2f, 0.2f, 0f);

    public required Label LabelText { get; init; }

    /// <summary>Makes a label that follows something. Its owner destroys it.</summary>
    public static MapPropLabel Show(Template template, Transform target)
    {
        var label = template.Instantiate().Get<MapPropLabel>();
        label.Bind(target);
        return label;
    }

    public virtual void Bind(Transform target) => SetTarget(target);

    public string GetLabelText() => LabelText.Text;
    public void SetLabelText(string text) => LabelText.Text = text;
    public Color GetLabelColor() => LabelText.Color;
    public void SetLabelColor(Color color) => LabelText.Color = color;

    /// <summary>A piece of the HUD that would cover it pushes it aside. At the foot of an upright window it would read as a part of the HUD.</summary>
    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        var (window, place) = (references.MainCanvas, Transform.LocalPosition);
        Transform.LocalPosition = place.Y < HudLayout.BottomRowsHeight - window.Height / 2f
            ? place - Vector3.UnitY * window.Height // out of sight
            : place + new Vector3(HudPlace.WayClear(Box.Of(Object), window), 0f);
    }

    public void PlayBounceAnimation()
    {
        ResetBounceAnimation();
        LabelText.Transform.PunchScale(BounceScale, BounceDuration, swings: 7, elasticity: 0.55f);
    }

    public void ResetBounceAnimation()
    {
        Tween.KillAll(LabelText.Transform);
        LabelText.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Makes an object a column that stands on the place it follows, and lets clicks through.</summary>
    public static SceneObject AsColumn(SceneObject root)
    {
        root.Add(new CanvasGroup { BlocksPointer = false });
        root.Add(new ColumnLayout { Alignment = Spot.Bottom, Spacing = 3f }).Sized().Box.Pivot = new Vector2(0.5f, 0f);
        return root;
    }

    /// <summary>Outlined letters that can be read on any ground.</summary>
    public static Label AddText(SceneObject parent, string name = "Text", string text = "", float size = 42f) =>
        Kit.Label(parent, name, text, Letters.Caption with { Size = size, Wrap = false }, Palette.Cream, outline: 4.5f);

    [Template("MapPropLabel")]
    private static void Build(SceneObject root) =>
        root.Add(new MapPropLabel { LabelText = AddText(AsColumn(root)), Offset = Vector3.UnitY * 2f });
}
