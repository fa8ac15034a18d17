using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Levels.Props;

/// <summary>Lets Enter, Space and the pad's A press a button that floats in the world, while the hero stands near it.</summary>
internal sealed class ConfirmKey : Component
{
    private const float Reach = 3.5f;

    public required Button Button { get; init; }
    public required ScreenSpaceUIElement Follower { get; init; }

    /// <summary>The key means this button now, and no other.</summary>
    public bool TakesKey
    {
        get
        {
            // It is paused still in the frame in which the same key closes a dialogue
            var isPaused = Time.Delta == 0f && CombatFeelDirector.Instance is not { StopsTime: true };
            return !isPaused && Button.Interactable && !UIController.HasOpenUI()
                && PartyManager.Instance?.LeaderHeroPlayer is { } hero
                && Vector3.Distance(hero.Transform.Position, Follower.Target!.Position) < Reach;
        }
    }

    /// <summary>Late, so that the hand's button still finds the key taken: what this one gives may cover nothing.</summary>
    protected override void OnLateFrameUpdate()
    {
        if (Controls.WasConfirmPressed && TakesKey)
            Button.OnClick.Invoke();
    }
}
