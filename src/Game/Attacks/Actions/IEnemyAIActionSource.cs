using QV.StylizedAnimation;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>A component that a foe's script can play by a name.</summary>
public interface IEnemyAIActionSource
{
    string? ActionId { get; }
}

public static class EnemyAIActionSources
{
    /// <summary>Null for a component below an animation state: scripts only know the outermost action.</summary>
    public static string? GetActionId(Component source, string? id) =>
        source.Object.Parent?.FindInParents<StylizedAnimationState>(includeInactive: true) is null ? id : null;
}
