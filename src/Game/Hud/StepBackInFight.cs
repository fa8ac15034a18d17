using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Hud;

/// <summary>Makes buttons pale while the hero fights in an upright window, where the foes stand below them.</summary>
internal sealed class StepBackInFight : Component
{
    private const float Paleness = 0.35f;
    private const float Seconds = 0.4f;

    public required CanvasGroup Group { get; init; }

    protected override void OnFrameUpdate()
    {
        if (!Group.Interactable) // a boss hides them altogether
            return;
        var isFighting = !Canvas.IsWindowWide && PartyManager.Instance?.LeaderHeroPlayer is { } hero && hero.Target.Exists();
        Group.Alpha = Math.Clamp(Group.Alpha + (isFighting ? -Time.Delta : Time.Delta) / Seconds, Paleness, 1f);
    }

    public static void AddTo(SceneObject buttons) => buttons.Add(new StepBackInFight { Group = buttons.Add(new CanvasGroup()) });
}
