using QV.GameActors;

namespace QV.ActorEvents;

/// <summary>Lets designers wire something to the death of an actor: its owner, else the nearest one above it.</summary>
public sealed class OnDeathListener : Component, IActorOwnerSettable
{
    private Component? _owner;
    private IActorEventSource? _subscribedOwner;

    public EventList OnDeath { get; } = new();

    /// <summary>The actor, or a component on the same object.</summary>
    public Component? Owner
    {
        get => _owner;
        set
        {
            Unsubscribe();
            _owner = value;
            if (ActiveAndEnabled)
                Subscribe();
        }
    }

    protected override void OnActivated() => Subscribe();

    protected override void OnDeactivated() => Unsubscribe();

    public void SetOwner(GameActorBase? actor) => Owner = actor;

    private void Subscribe()
    {
        Unsubscribe(); // its owner may be told just before it wakes
        _subscribedOwner = _owner.OrNull() switch
        {
            IActorEventSource source => source,
            { } owner => ActorOwnerBinding.Find(owner.Object, inParents: false),
            null => ActorOwnerBinding.Find(Object, inParents: true),
        };
        if (_subscribedOwner is not null)
            _subscribedOwner.ActorEvents.Death += HandleDeath;
    }

    private void Unsubscribe()
    {
        if (_subscribedOwner is not null)
            _subscribedOwner.ActorEvents.Death -= HandleDeath;
        _subscribedOwner = null;
    }

    private void HandleDeath(ActorEventContext context) => OnDeath.Invoke();
}
