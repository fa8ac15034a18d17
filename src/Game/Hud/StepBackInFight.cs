using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Hud;

/// <summary>
/// Makes a piece of the HUD pale while it hides a fight: buttons in an upright window, where the foes stand below them, and what
/// a boss fight leaves on the screen while the boss stands below it.
/// </summary>
internal sealed class StepBackInFight : Component
{
    private const float Paleness = 0.35f;
    private const float Seconds = 0.4f;
    private static readonly Vector3 BossHeight = new(0f, 3f, 0f);

    public required CanvasGroup Group { get; init; }
    public required bool OnlyForBoss { get; init; }

    protected override void OnFrameUpdate()
    {
        if (!Group.Interactable) // a boss hides them altogether
            return;
        var isInTheWay = OnlyForBoss ? IsOverBoss() : !Canvas.IsWindowWide && PartyManager.Instance?.LeaderHeroPlayer is { } hero && hero.Target.Exists();
        Group.Alpha = Math.Clamp(Group.Alpha + (isInTheWay ? -Time.Delta : Time.Delta) / Seconds, Paleness, 1f);
    }

    public static void AddTo(SceneObject piece, bool onlyForBoss = false) =>
        piece.Add(new StepBackInFight { Group = piece.GetOrAdd<CanvasGroup>(), OnlyForBoss = onlyForBoss });

    private bool IsOverBoss()
    {
        var bosses = Scene.InPlay<Boss>();
        for (var i = 0; i < bosses.Count; i++)
        {
            if (ScreenSpaceUIReferences.Instance is { } references
                && references.Locate(bosses[i].Transform.Position) is { } feet && references.Locate(bosses[i].Transform.Position + BossHeight) is { } head)
            {
                var aside = (head.Y - feet.Y) / 2f;
                var boss = Rect.Between(feet.X - aside, feet.Y, feet.X + aside, head.Y);
                if (!Box.Of(Object).RectIn(references.MainCanvas).Overlap(boss).IsEmpty)
                    return true;
            }
        }

        return false;
    }
}
