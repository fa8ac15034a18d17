using QV.GameActors;

namespace QV.ActorEvents;

/// <param name="Payload">Whatever the one who raises it wants to say besides.</param>
public readonly record struct ActorEventContext(GameActorBase? Actor, object? Payload, int Damage, bool IsDodge);

/// <summary>What happens in an actor's life, for components that don't know its class.</summary>
public sealed class ActorEventHub
{
    /// <summary>A life begins.</summary>
    public event Action? Initialized;

    public event Action<ActorEventContext>? Hit;
    public event Action<ActorEventContext>? Death;

    public void RaiseInitialized() => Initialized?.Invoke();
    public void RaiseHit(ActorEventContext context) => Hit?.Invoke(context);
    public void RaiseDeath(ActorEventContext context) => Death?.Invoke(context);
}
