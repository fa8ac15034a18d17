using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Givers;

/// <summary>For trying an ability out: wire its two methods to any event of a test scene.</summary>
public sealed class AbilityDebugHandler : Component
{
    public string abilityToAdd { get; set; } = "";
    public string abilityToRemove { get; set; } = "";
    public GameActor? ownerGameActor { get; set; }
    public GameActor? targetGameActor { get; set; }

    public void AddAbility() => targetGameActor.OrNull()?.AddAbility(abilityToAdd, ownerGameActor, targetGameActor);
    public void RemoveAbility() => targetGameActor.OrNull()?.RemoveAbility(abilityToRemove);
}
