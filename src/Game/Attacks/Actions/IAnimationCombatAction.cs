namespace Velmoor.Game.Attacks.Actions;

/// <summary>An action that plays an animation and says when it is over.</summary>
public interface IAnimationCombatAction
{
    /// <param name="completed">Called at most once, when the action has ended or cannot start. It replaces one that is pending.</param>
    void RequestAnimation(Action? completed);

    /// <summary>Forgets the pending callback without calling it.</summary>
    void CancelCompletion();
}
