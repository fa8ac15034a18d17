namespace Velmoor.Game.Actors;

/// <summary>Gives actors that were placed by hand their level.</summary>
public sealed class GameActorInitiator : Component
{
    public List<GameActor> GameActors { get; set; } = [];
    public int Level { get; set; }

    public void InitAll()
    {
        foreach (var actor in GameActors)
            actor.OrNull()?.Initialize(Level);
    }
}
