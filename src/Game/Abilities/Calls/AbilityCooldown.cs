using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>The rest that an ability takes after each execution. Its owner keeps the time, also while nothing grants the ability.</summary>
internal sealed class AbilityCooldown(GameActor owner, string key, float seconds)
{
    public bool IsCooling => owner.AbilityReadyTimes.GetValueOrDefault(key) > Time.Now;

    public void Start() => owner.AbilityReadyTimes[key] = Time.Now + seconds;
}
