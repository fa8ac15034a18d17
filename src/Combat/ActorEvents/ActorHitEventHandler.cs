/*
 * Listens to the hit event of the actor on its own object while the component is active, and hands
 * subclasses just the hits that did damage.
 */
namespace QV.ActorEvents;

/// <summary>Does something whenever the actor on its object is hurt.</summary>
public abstract class ActorHitEventHandler : Component
{
    private IActorEventSource? _source;

    protected override void OnActivated()
    {
        _source = ActorOwnerBinding.Find(Object, inParents: false);
        if (_source is not null)
            _source.ActorEvents.Hit += Handle;
    }

    protected override void OnDeactivated()
    {
        if (_source is not null)
            _source.ActorEvents.Hit -= Handle;
        _source = null;
    }

    protected abstract void OnHit(ActorEventContext context);

    private void Handle(ActorEventContext context)
    {
        // A call that arrives after deactivation finds no source and is dropped.
        if (ActiveAndEnabled && _source is { IsDead: false } && context is { Damage: > 0, IsDodge: false })
            OnHit(context);
    }
}
