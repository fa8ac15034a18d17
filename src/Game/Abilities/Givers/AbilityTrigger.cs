/*
 * Adds an ability to actors that enter a volume and remembers them, so that it can be taken away
 * when they leave or when this component is deactivated.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Givers;

/// <summary>Grants an ability to everybody but its owner who stands in its trigger volume. Leaving removes the key, whoever else granted it.</summary>
public sealed class AbilityTrigger : Component, IOwnerSettable
{
    private readonly HashSet<GameActor> _affectedActors = [];
    private GameActor? _owner;

    public string abilityKey { get; set; } = "";

    protected override void OnOverlapBegin(Collider other)
    {
        if (other.FindInParents<GameActor>() is not { } actor || actor == _owner)
            return;

        _affectedActors.Add(actor);
        actor.AddAbility(abilityKey, _owner, actor);
    }

    protected override void OnOverlapEnd(Collider other)
    {
        // Inactive parents are searched too, so an actor that was switched off inside the volume
        // is still found. Only actors remembered here lose the key.
        if (other.FindInParents<GameActor>(includeInactive: true) is { } actor && _affectedActors.Remove(actor))
            actor.RemoveAbility(abilityKey);
    }

    protected override void OnDeactivated()
    {
        // Copied and cleared first, because removing an ability could end an overlap and change
        // the set during the loop.
        var actors = _affectedActors.ToArray();
        _affectedActors.Clear();
        foreach (var actor in actors)
            actor.OrNull()?.RemoveAbility(abilityKey);
    }

    /// <summary>
    /// Until this is called nobody is exempt, and abilities are granted without a giver.
    /// </summary>
    public void SetOwner(GameActor? actor) => _owner = actor;
}
