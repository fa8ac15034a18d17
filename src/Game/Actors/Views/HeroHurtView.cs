using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Actors.Views;

/// <summary>Lets the window flash red from its edges when the hero is hurt.</summary>
public sealed class HeroHurtView : Component
{
    private static readonly Color Red = Color.Hex(0xE0201A, 110);

    private Tween? _flash;

    public required CanvasGroup CanvasGroup { get; init; }

    protected override void OnActivated() => HeroPlayer.OnHeroTakeDamage += FlashRed;

    protected override void OnDeactivated() => HeroPlayer.OnHeroTakeDamage -= FlashRed;

    /// <summary>The middle stays clear: a pack hits several times a second.</summary>
    internal static void Add(SceneObject ui)
    {
        var cover = ui.AddChild("Hurt", new Box { CoversWindow = true }).Object;
        var clear = Red with { A = 0 };
        Edge(Shade.Down(Red, clear)).Between(0f, 0.82f, 1f, 1f);
        Edge(Shade.Down(clear, Red)).Between(0f, 0f, 1f, 0.18f);
        Edge(Shade.Across(Red, clear)).Between(0f, 0f, 0.14f, 1f);
        Edge(Shade.Across(clear, Red)).Between(0.86f, 0f, 1f, 1f);
        cover.Add(new HeroHurtView { CanvasGroup = cover.Add(new CanvasGroup { Alpha = 0f, BlocksPointer = false }) });

        Image Edge(Shade shade) => cover.AddChild("Edge", new Image { Shade = shade, CatchesPointer = false });
    }

    private void FlashRed()
    {
        CanvasGroup.Alpha = 0f;
        _flash ??= new Sequence().Append(Fade(0f, 1f, 0.2f)).Append(Fade(1f, 0f, 0.3f)).Unscaled().On(this);
        _flash.Restart();
    }

    private Tween Fade(float from, float to, float seconds) => Tween.Value(from, to, seconds, alpha => CanvasGroup.Alpha = alpha);
}
