/*
 * Listens to the event hub of an actor on the same object while the component is active, and
 * passes its death to OnDeath. Activation and the hub's Initialized event both begin a new life by
 * clearing the flag that Handle sets.
 */
namespace QV.ActorEvents;

/// <summary>Does something when the actor on its object dies, once in each life.</summary>
public abstract class ActorDeathEventHandler : Component
{
    private IActorEventSource? _source;
    private bool _hasHandledDeath;

    protected override void OnActivated()
    {
        ResetForLife();
        _source = ActorOwnerBinding.Find(Object, inParents: false);
        if (_source is null)
            return;
        _source.ActorEvents.Death += Handle;
        _source.ActorEvents.Initialized += ResetForLife;
    }

    protected override void OnDeactivated()
    {
        if (_source is null)
            return;
        // Unsubscribes from the remembered source, so each activation's subscriptions end with it.
        _source.ActorEvents.Death -= Handle;
        _source.ActorEvents.Initialized -= ResetForLife;
        _source = null;
    }

    protected abstract void OnDeath(ActorEventContext context);

    private void ResetForLife() => _hasHandledDeath = false;

    private void Handle(ActorEventContext context)
    {
        if (_hasHandledDeath || !ActiveAndEnabled || _source is null)
            return;
        // Set before the call, so a death raised again from within OnDeath is ignored.
        _hasHandledDeath = true;
        OnDeath(context);
    }
}
