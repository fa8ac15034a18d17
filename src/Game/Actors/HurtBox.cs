namespace Velmoor.Game.Actors;

/// <summary>Leads from the collider that an attack finds to whom it hurts.</summary>
public sealed class HurtBox : Component
{
    public GameActor? GameActor { get; set; }

    public GameActor? GetGameActor() => GameActor.OrNull();
}
