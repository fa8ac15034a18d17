/*
 * Maps each ability key to one CanonicalGrant and passes the actor's ticks and resets on to the
 * running abilities. Grant joins an existing entry or makes, stores and begins a new one, and
 * hands back a lease that the caller must dispose. An entry leaves the map through the callback it
 * was made with, whichever way it ends.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Grants;

/// <summary>The abilities of calls that an actor has, which are all that the game ships. Each key runs once, however many grant it.</summary>
internal sealed class CanonicalGrants(GameActor host)
{
    private readonly OrderedDictionary<string, CanonicalGrant> _grants = [];
    private readonly List<CanonicalGrant> _ticking = [];

    public IEnumerable<string> Keys => _grants.Keys;

    public bool Has(string key) => _grants.ContainsKey(key);
    public int CountSources(string key) => _grants.TryGetValue(key, out var grant) ? grant.CountSources() : 0;

    public CanonicalGrant.Lease Grant(KivAbilityData definition, GameActor? source, AffixSave? save)
    {
        source = source.OrNull() ?? host;
        if (_grants.TryGetValue(definition.Key, out var grant))
            return grant.Acquire(source, save);

        // Stored before Begin, so that an ability that ends itself while it is being made finds
        // its entry to remove.
        _grants[definition.Key] = grant = new CanonicalGrant(() => _grants.Remove(definition.Key));
        var lease = grant.Acquire(source, save);
        grant.Begin(definition, host);
        return lease;
    }

    public void AddInnate(KivAbilityData definition, GameActor? source, AffixSave? save)
    {
        // Read before Grant, which would add the entry: null here means that the ability is new
        // and has just had its first initialization.
        _grants.TryGetValue(definition.Key, out var existing);
        using (var lease = Grant(definition, source, save))
            lease.RetainInnate();
        existing?.Runtime?.RepeatInitialization(); // so that a second grant of a stacking ability counts
    }

    public void Remove(string key)
    {
        if (_grants.TryGetValue(key, out var grant))
            grant.End();
    }

    public void ClearCanonicalAbilities()
    {
        // Works on a copy, because each End removes its key from _grants.
        foreach (var grant in _grants.Values.ToArray())
            grant.End();
    }

    public void TickCanonicalAbilities()
    {
        _ticking.Clear();
        foreach (var (_, grant) in _grants)
            _ticking.Add(grant); // an ability may end others, or itself
        foreach (var grant in _ticking)
            grant.Runtime?.Tick();
    }

    public void ResetCanonicalMovementProgress()
    {
        foreach (var (_, grant) in _grants)
            grant.Runtime?.ResetMovementProgress();
    }
}
