using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Buttons;

namespace Velmoor.Game.Abilities.Givers;

/// <summary>For trying an ability out: wire its two methods to any event of a test scene.</summary>
public sealed class AbilityDebugHandler : Component
{
    public string abilityToAdd { get; set; } = "";
    public string abilityToRemove { get; set; } = "";
    public GameActor? ownerGameActor { get; set; }
    public GameActor? targetGameActor { get; set; }

    [Button]
    public void AddAbility() => targetGameActor.OrNull()?.AddAbility(abilityToAdd, ownerGameActor, targetGameActor);

    [Button]
    public void RemoveAbility() => targetGameActor.OrNull()?.RemoveAbility(abilityToRemove);
}
