using QV.GameActors;

namespace QV.ActorEvents;

/// <summary>Brings components and their actor together.</summary>
public static class ActorOwnerBinding
{
    /// <param name="inParents">Looks further up, too, nearest first.</param>
    public static IActorEventSource? Find(SceneObject root, bool inParents) =>
        inParents ? root.FindInParents<IActorEventSource>(includeInactive: true) : root.Find<IActorEventSource>();

    /// <summary>Tells everything on the object and below it whose it is.</summary>
    public static void Bind(SceneObject root, GameActorBase? actor)
    {
        foreach (var settable in root.FindAllInChildren<IActorOwnerSettable>(includeInactive: true))
            settable.SetOwner(actor);
    }
}
