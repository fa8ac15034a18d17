using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors.Views;

/// <summary>
/// From half of the hero's health down, the edges of the window breathe red: the less he has left, the deeper. Each wound shows; between two,
/// they leave the warnings on the ground, which are red as well, to be seen.
/// </summary>
public sealed class HeroHurtView : Component
{
    private const float HealthToShow = 0.5f;
    private const float LeastDepth = 0.12f;
    private const float DepthBetweenWounds = 0.4f;
    private const float SecondsUnseen = 0.4f; // at a breath's end

    private static readonly Color Red = Color.Hex(0xE0201A, 200);

    private Tween? _breath;
    private float _depth;
    private float _lastWound;

    public required CanvasGroup CanvasGroup { get; init; }

    protected override void OnActivated() => HeroPlayer.OnHeroTakeDamage += ShowWound;

    protected override void OnDeactivated() => HeroPlayer.OnHeroTakeDamage -= ShowWound;

    /// <summary>The middle stays clear, for he goes on fighting there.</summary>
    internal static SceneObject Add(SceneObject ui)
    {
        var cover = ui.AddChild("Hurt", new Box { CoversWindow = true }).Object;
        var clear = Red with { A = 0 };
        Edge(Shade.Down(Red, clear)).Between(0f, 0.82f, 1f, 1f);
        Edge(Shade.Down(clear, Red)).Between(0f, 0f, 1f, 0.18f);
        Edge(Shade.Across(Red, clear)).Between(0f, 0f, 0.14f, 1f);
        Edge(Shade.Across(clear, Red)).Between(0.86f, 0f, 1f, 1f);
        cover.Add(new HeroHurtView { CanvasGroup = cover.Add(new CanvasGroup { Alpha = 0f, BlocksPointer = false }) });
        return cover;

        Image Edge(Shade shade) => cover.AddChild("Edge", new Image { Shade = shade, CatchesPointer = false });
    }

    private void ShowWound()
    {
        _lastWound = Time.UnscaledNow;
        Breathe(1f);
    }

    private void BreatheOn() => Breathe(Time.UnscaledNow - _lastWound < SecondsUnseen ? 1f : DepthBetweenWounds);

    private void Breathe(float share)
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { IsDead: false } hero
            || hero.GetHealthRatio() > HealthToShow)
        {
            return;
        }

        _depth = share * float.Lerp(1f, LeastDepth, hero.GetHealthRatio() / HealthToShow);
        if (_breath is { IsActive: true })
            return;

        _breath ??= new Sequence().Append(Fade(0f, 1f, 0.5f)).Append(Fade(1f, 0f, 0.9f)).Unscaled().On(this).OnEnd(BreatheOn);
        _breath.Restart();
    }

    private Tween Fade(float from, float to, float seconds) =>
        Tween.Value(from, to, seconds, part => CanvasGroup.Alpha = part * _depth).With(Ease.InOutSine);
}
