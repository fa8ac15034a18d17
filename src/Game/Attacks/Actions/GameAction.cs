using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Buttons;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>Something to be done that reports its end through a stored callback. As it stands, it is over at once.</summary>
public class GameAction : Component
{
    private Action? _cachedAction;

    public void SetCachedAction(Action? callback) => _cachedAction = callback;
    public void ClearCachedAction() => _cachedAction = null;

    [Button]
    public virtual void DoAction() => _cachedAction?.Invoke();
}

/// <summary>An action of an actor, which a foe's script can play by its name.</summary>
public class GameActorAction : GameAction, IOwnerSettable, IEnemyAIActionSource
{
    public string AiActionId { get; set; } = "";
    public string? ActionId => EnemyAIActionSources.GetActionId(this, AiActionId);
    public GameActor? Owner { get; private set; }

    public virtual void SetOwner(GameActor? actor) => Owner = actor;
}

/// <summary>An action of a character. It stays with the first one that it is given.</summary>
public class CharacterAction : GameActorAction
{
    public CharacterActor? CharacterActor { get; set; }

    public override void SetOwner(GameActor? actor)
    {
        base.SetOwner(actor);
        CharacterActor = CharacterActor.OrNull() ?? actor as CharacterActor;
    }
}

/// <summary>An action of a piece of gear.</summary>
public class EquipmentAction : GameActorAction;
