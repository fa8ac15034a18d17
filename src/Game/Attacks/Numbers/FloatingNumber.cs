using System.Runtime.InteropServices;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>A number over the fight. It pops up, and fades in the last part of its time. It goes by game time.</summary>
/// <remarks>Of numbers that would lie across each other only one shows: the largest, and of equals the oldest.</remarks>
public abstract class FloatingNumber : ScreenSpaceUIElement
{
    private const float PopSeconds = 0.16f;
    private const float PopOvershoot = 0.55f;
    private const float FadeShare = 0.3f;
    private const float GiveWaySeconds = 0.07f;

    [ThreadStatic] private static List<FloatingNumber>? _shown; // oldest first

    private float _startedAt;
    private float _visibility;
    private float _letterSize;
    private Vector2 _halfSize;
    private Vector2 _center;

    public required Label Text { get; init; }
    public float FadeAwayTime { get; set => field = MathF.Max(0f, value); } = 1f;

    protected Color TextColor { get; set; } = Color.White;
    protected float TextScale { get; set; } = 1f;

    /// <summary>It gives way to the hero, whom those of a large pack would hide.</summary>
    protected bool IsOfFoe { get; set; }

    protected float Age => Time.Now - _startedAt;

    /// <summary>Where it has flown to, from its place in the world, in canvas units.</summary>
    protected abstract Vector2 Flight { get; }

    private float Fade => Math.Clamp((FadeAwayTime - Age) / (FadeAwayTime * FadeShare + float.Epsilon), 0f, 1f);

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        _shown?.Remove(this);
    }

    /// <summary>Takes a number from the pool; <see cref="Show"/> sends it back.</summary>
    public static T Rent<T>(Template template) where T : FloatingNumber =>
        PoolingSystem.Instance.GetObjectFromPool(template, childOfPoolingSystem: false).Get<T>();

    /// <summary>Places it, lets it pop up anew, and gives it back to the pool when its time is over.</summary>
    public void Show()
    {
        _startedAt = Time.Now;
        _letterSize = Text.Style.Size * TextScale;
        _halfSize = new Vector2(TextLayout.Measure(Text.Text, Text.Style).X * TextScale + _letterSize * 0.25f, _letterSize * 0.9f) / 2f;
        if (!(_shown ??= []).Remove(this)) // a total that goes on counting does not blink
            _visibility = 0f;
        _shown.Add(this);
        SetPosition();
        PoolingSystem.Instance.ReturnObjectToPool(Object, FadeAwayTime, childOfPoolingSystem: false);
    }

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        Text.Transform.LocalPosition = new Vector3(Flight, 0f);
        _center = Transform.LocalPosition.AsVector2() + Flight;
        var givesWay = IsCovered() || (IsOfFoe && LiesOnHero(references));
        _visibility = Math.Clamp(_visibility + (givesWay ? -Time.Delta : Time.Delta) / GiveWaySeconds, 0f, 1f);

        var pop = MathF.Max(0f, 1f - Age / PopSeconds);
        var alpha = _visibility * Fade;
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

    private bool IsCovered()
    {
        var isOlder = true;
        foreach (var other in CollectionsMarshal.AsSpan(_shown))
        {
            if (other == this)
                isOlder = false;
            else if ((isOlder ? other._letterSize >= _letterSize : other._letterSize > _letterSize) && other.LiesAcross(this))
                return true;
        }

        return false;
    }

    private bool LiesOnHero(ScreenSpaceUIReferences references) =>
        PartyManager.Instance?.LeaderHeroPlayer?.ClonedStatsBar?.Follower?.WordsIn(references.MainCanvas) is { } hero
        && !hero.Overlap(Rect.Around(_center, _halfSize * 2f)).IsEmpty;

    private bool LiesAcross(FloatingNumber other)
    {
        var gap = Vector2.Abs(_center - other._center) - _halfSize - other._halfSize;
        return gap is { X: < 0f, Y: < 0f } && _visibility > 0f && Fade > 0.5f;
    }
}
