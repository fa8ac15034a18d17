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
    private const float FarthestAside = 330f; // farther off it would name something else
    private static readonly Vector3 BounceScale = new(0.2f, 0.2f, 0f);

    public required Label LabelText { get; init; }

    /// <summary>It has found a free place in the window.</summary>
    internal bool IsSeen { get; private set; }

    internal override int Turn => ScreenSpaceTurns.Labels;

    /// <summary>It points at its place, and is not pushed to either side.</summary>
    protected virtual bool IsPointer => false;

    /// <summary>What must not be covered.</summary>
    protected virtual Box Words => Box.Of(Object);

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

    /// <summary>
    /// What would cover it pushes it aside. None is cut by the window's edge, or hangs between the rows at the foot of an upright
    /// one, where it would read as a part of them.
    /// </summary>
    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        var (window, place) = (references.MainCanvas, Transform.LocalPosition);
        var isAtFoot = place.Y < HudLayout.BottomRowsHeight - window.Height / 2f;
        var way = isAtFoot ? null : FreePlace.FindWay(this, WordsIn(window), references, staysInLine: IsPointer);
        IsSeen = way?.Length() <= FarthestAside && !(IsPointer && PointsElsewhere(WordsIn(window).Corner + way.Value, references));
        Transform.LocalPosition = IsSeen
            ? place + new Vector3(way!.Value, 0f)
            : place with { Y = -2f * window.Height }; // out of sight
    }

    internal override Rect WordsIn(Box window) => Words.RectIn(window);

    /// <summary>Below its place a pointer would point at another, and over a piece of the HUD at that.</summary>
    private bool PointsElsewhere(Vector2 corner, ScreenSpaceUIReferences references)
    {
        var ground = (TargetPosition() is { } place ? references.Locate(place)?.Y : null) - Words.Height / 4f ?? 0f;
        return corner.Y < ground
            || FreePlace.FindObstacle(new Rect(corner.X, ground, Words.Width, corner.Y - ground), FreePlace.ListHud(references)) is not null;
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
