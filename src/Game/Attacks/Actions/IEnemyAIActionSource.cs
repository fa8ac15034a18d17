using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>A component that a foe's script can play by a name.</summary>
public interface IEnemyAIActionSource
{
    string? ActionId { get; }
}

/// <summary>A name in a script, the component that offers it, and the one that is played.</summary>
public sealed record EnemyAIActionBinding(Component Source, string ActionId, Component? Action)
{
    public string TxtCall => $"PlayAction(\"{ActionId}\", \"CharacterData\")";
}

/// <summary>Gives a name to an action that has none, or a second one.</summary>
public sealed class EnemyAIAction : Component
{
    public string ActionId { get; set; } = "";
    public Component? Action { get; set; }

    public string TxtCall => $"PlayAction(\"{ActionId}\")";

    public void Configure(string id, Component? action) => (ActionId, Action) = (id, action);
}

/// <summary>Finds the actions that a script may name.</summary>
public static class EnemyAIActionSources
{
    /// <summary>Null for a component below an animation state: scripts only know the outermost action.</summary>
    public static string? GetActionId(Component source, string? id) => IsBelowState(source) ? null : id;

    public static bool IsAnimationOwnedAction(Component? component) => component is not (null or StylizedAnimationState) && IsBelowState(component);

    public static bool IsSupported(Component? action) => action.OrNull() is GameActorAction or IAnimationCombatAction or INormalizedTimeAction;

    /// <summary>Those on inactive objects too.</summary>
    public static List<EnemyAIActionBinding> Collect(SceneObject root) =>
        [.. root.FindAllInChildren<Component>(includeInactive: true).Select(TryResolve).OfType<EnemyAIActionBinding>()];

    public static EnemyAIActionBinding? TryResolve(Component component) => component switch
    {
        EnemyAIAction named when !IsAnimationOwnedAction(named) => new(named, named.ActionId, named.Action),
        IEnemyAIActionSource { ActionId: { Length: > 0 } id } when !IsAnimationOwnedAction(component) => new(component, id, component),
        _ => null,
    };

    private static bool IsBelowState(Component component) =>
        component.Object.Parent?.FindInParents<StylizedAnimationState>(includeInactive: true) is not null;
}
