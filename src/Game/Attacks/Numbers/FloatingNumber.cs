using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>A number over the fight. It pops up, and fades in the last part of its time. It goes by game time.</summary>
public abstract class FloatingNumber : ScreenSpaceUIElement
{
    private const float PopSeconds = 0.16f;
    private const float PopOvershoot = 0.55f;
    private const float FadeShare = 0.3f;

    private float _startedAt;

    public required Label Text { get; init; }
    public float FadeAwayTime { get; set => field = MathF.Max(0f, value); } = 1f;

    protected Color TextColor { get; set; } = Color.White;
    protected float TextScale { get; set; } = 1f;
    protected float Age => Time.Now - _startedAt;

    /// <summary>Takes a number from the pool; <see cref="Show"/> sends it back.</summary>
    public static T Rent<T>(Template template) where T : FloatingNumber =>
        PoolingSystem.Instance.GetObjectFromPool(template, childOfPoolingSystem: false).Get<T>();

    /// <summary>Places it, lets it pop up anew, and gives it back to the pool when its time is over.</summary>
    public void Show()
    {
        _startedAt = Time.Now;
        SetPosition();
        PoolingSystem.Instance.ReturnObjectToPool(Object, FadeAwayTime, childOfPoolingSystem: false);
    }

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        var pop = MathF.Max(0f, 1f - Age / PopSeconds);
        var alpha = Math.Clamp((FadeAwayTime - Age) / (FadeAwayTime * FadeShare + float.Epsilon), 0f, 1f);
        Text.Transform.LocalScale = new Vector3(TextScale * (1f + PopOvershoot * pop * pop));
        Text.Color = TextColor.WithAlpha(alpha);
        Text.OutlineColor = Text.OutlineColor.WithAlpha(alpha);
    }

    protected static Label AddText(SceneObject root, float size)
    {
        Box.Of(root);
        var style = new TextStyle { Weight = 900, Size = size, Align = TextAlign.Center, VerticalAlign = TextAlign.Center, Wrap = false };
        return root.AddChild("Text", new Label { Style = style, Outline = size * 0.11f });
    }
}
