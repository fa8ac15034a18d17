namespace QV.ActorEvents;

/// <summary>An actor that tells what happens to it.</summary>
public interface IActorEventSource
{
    ActorEventHub ActorEvents { get; }
    bool IsDead { get; }
}
