using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Drops;

/// <summary>The icon and the name that float over a drop.</summary>
public sealed class DropItemLabel : ScreenSpaceUIElement
{
    private const float DropScaleStart = 0.15f;
    private const float DropScaleOvershoot = 1.75f;
    private const float DropScalePeakProgress = 0.45f;
    private const float NameHeight = 36f;
    private const float NameDepth = 27f; // below the middle of the icon
    private const float IconAndNameHeight = 105f;

    private float _nameWidth;

    public required Label AmountText { get; set; }
    public required Image Icon { get; set; }

    internal override int Turn => ScreenSpaceTurns.Drops;

    public void SetView(Transform target, string prefix, int amount)
    {
        AmountText.Text = amount > 0 ? $"{prefix} {amount}".TrimStart() : prefix;
        _nameWidth = AmountText.Width.Preferred;
        SetTarget(target);
    }

    internal override void GiveWay(ScreenSpaceUIReferences references)
    {
        var name = Rect.Around(Transform.LocalPosition.AsVector2() - Vector2.UnitY * NameDepth, new Vector2(_nameWidth, NameHeight));
        var isCut = MathF.Abs(name.Center.X) + _nameWidth / 2f > references.MainCanvas.Width / 2f;
        AmountText.Enabled = !isCut && !IsNameCovered() && FreePlace.FindObstacle(name, FreePlace.ListTaken(this, references)) is null;
    }

    public void SetIcon(Sprite? sprite, float size, float yOffset)
    {
        Icon.Object.Active = sprite is not null;
        Icon.Sprite = sprite;
        (Icon.Box.SizeDelta, Icon.Box.AnchoredPosition) = (new Vector2(size), new Vector2(0f, yOffset));
    }

    public void SetTextColor(Color color) => AmountText.Color = color;

    public void SetLabelVisibility(bool visible) => AmountText.Object.Active = visible;

    /// <summary>The icon swells on its way up, and shrinks to its size on its way down.</summary>
    public void SetDropScaleBounceProgress(float progress) => Icon.Transform.LocalScale = new Vector3(progress < DropScalePeakProgress
        ? float.Lerp(DropScaleStart, DropScaleOvershoot, Ease.OutCubic.At(progress / DropScalePeakProgress))
        : float.Lerp(DropScaleOvershoot, 1f, Ease.OutQuad.At((progress - DropScalePeakProgress) / (1f - DropScalePeakProgress))));

    /// <summary>
    /// Of drops in a heap only the lowest in the picture tells its name, or of two as low the older: the others' would lie across it.
    /// </summary>
    private bool IsNameCovered()
    {
        var labels = Scene.InPlay<DropItemLabel>();
        for (var i = 0; i < labels.Count; i++)
        {
            var apart = Transform.LocalPosition - labels[i].Transform.LocalPosition;
            var otherWidth = apart.Y < NameHeight ? labels[i]._nameWidth : labels[i].Icon.Box.SizeDelta.X;
            var isOtherFirst = MathF.Abs(apart.Y) < 1f ? labels[i].Object.Id < Object.Id : apart.Y > 0f;
            if (isOtherFirst && apart.Y < IconAndNameHeight && MathF.Abs(apart.X) < (_nameWidth + otherWidth) / 2f)
                return true;
        }

        return false;
    }

    [Template("DropItemLabel")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).Sized(0f, 0f);
        var icon = Kit.Icon(root, "Icon", null, 96f);
        var style = Letters.Caption with { Size = 30f, Wrap = false };
        var text = Kit.Label(root, "Name", "", style, Palette.Cream, outline: 3.5f).Sized(480f, 42f).At(Spot.Center, 0f, -NameDepth);
        text.CatchesPointer = false;
        root.Add(new DropItemLabel { AmountText = text, Icon = icon, UiLayer = ScreenSpaceLayers.Labels });
    }
}
