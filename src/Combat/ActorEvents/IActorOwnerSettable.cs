using QV.GameActors;

namespace QV.ActorEvents;

/// <summary>A component that can be told whom it belongs to.</summary>
public interface IActorOwnerSettable
{
    void SetOwner(GameActorBase? actor);
}
