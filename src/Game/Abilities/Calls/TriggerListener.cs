/*
 * Connects the handlers given to the constructor to the events of an actor, and collects in one
 * delegate the steps that undo this. Listen may be called for several triggers; a single
 * StopListening then removes all that was added since the last one.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Listens to the events of actors that triggers stand for, with one handler for each kind of event.</summary>
internal sealed class TriggerListener(Action<AttackMessage?> onHit, Action<GameActor, GameActor> onBeforeHit, Action onMoment, Action<int> onHeal)
{
    private Action? _stop;

    /// <summary>Does nothing for a trigger that is no event.</summary>
    public void Listen(GameActor actor, Trigger trigger)
    {
        switch (trigger)
        {
            // This event brings two actors and no attack message, so it needs a handler of its
            // own.
            case Trigger.OnBeforeAttackMessageCreated:
                Add(actor.OnBeforeAttackMessageCreated, onBeforeHit);
                break;
            case Trigger.OnHealExcludeLifeLeech:
                Add(actor.OnHealExcludeLifeLeech, onHeal);
                break;
            case Trigger.OnGoldPickUp:
                Add(actor.OnGoldPickUp, onMoment);
                break;
            case Trigger.OnStartMoving:
                Add(actor.OnStartMoving, onMoment);
                break;
            case Trigger.OnStartStanding:
                Add(actor.OnStartStanding, onMoment);
                break;
            // Stands last as the fallback: the actor is asked for a hit event, and if it has none
            // for this trigger, nothing is added.
            case var _ when actor.GetAttackMessageEvent(trigger) is { } hitEvent:
                Add<Action<AttackMessage>>(hitEvent, onHit);
                break;
        }
    }

    public void StopListening()
    {
        _stop?.Invoke();
        // Forgetting the steps makes a second call do nothing.
        _stop = null;
    }

    private void Add<T>(ListenerList<T> actorEvent, T handler) where T : Delegate
    {
        actorEvent.Add(handler);
        // The closure keeps the same event and handler that were added, so exactly these are
        // removed.
        _stop += () => actorEvent.Remove(handler);
    }
}
