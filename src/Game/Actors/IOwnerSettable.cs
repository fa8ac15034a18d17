namespace Velmoor.Game.Actors;

/// <summary>Something that acts for an actor, and can be told for which.</summary>
public interface IOwnerSettable
{
    void SetOwner(GameActor? actor);
}

/// <summary>Something that hands itself on to its child objects as their owner.</summary>
public interface IChildrenSettable
{
    void SetChildrenActors();
}
