/*
 * Keeps groups of row-based abilities alive as long as a handle or an innate grant holds their
 * key. Grant and AddInnate check the rows' conditions, record the holder and, for a new key, let
 * Bind make one ability per row. Disposing a handle goes to Release, which removes the key with
 * its last holder or binds the rows to the next one. _ownedAbilities says who holds a key and
 * _abilityGroups what runs for it; the first is filled before the second, so code that runs during
 * Bind may find a holder without a group.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Actors.Grants;

/// <summary>
/// The abilities of the older form that an actor has: for each key one <see cref="Ability"/> a row, and who holds them. Only a
/// published table can bring them.
/// </summary>
internal sealed class LegacyGrants(GameActor host)
{
    private readonly Dictionary<string, List<Ability>> _abilityGroups = [];
    private readonly Dictionary<string, OwnedAbility> _ownedAbilities = [];

    public IReadOnlyDictionary<string, List<Ability>> Groups => _abilityGroups;

    public IDisposable? Grant(string key, AbilityOrigin origin)
    {
        if (FindRows(key, origin) is not { } rows)
            return null;

        var isNew = !_ownedAbilities.TryGetValue(key, out var owned);
        var source = new AbilitySource(this, key, origin);
        (owned ??= _ownedAbilities[key] = new OwnedAbility()).Sources.Add(source);
        if (isNew)
        {
            // Later handles only queue in Sources; the rows stay bound to this one until it is
            // released.
            owned.Current = source;
            Bind(key, rows, origin);
        }

        return source;
    }

    public void AddInnate(string key, AbilityOrigin origin)
    {
        if (FindRows(key, origin) is not { } rows)
            return;

        var isNew = !_ownedAbilities.TryGetValue(key, out var owned);
        (owned ??= _ownedAbilities[key] = new OwnedAbility()).Innate = origin;
        if (isNew)
        {
            Bind(key, rows, origin);
            return;
        }

        // A repeated innate grant builds no new rows. It refreshes timers and runs again those
        // that stack and start on init, over a copy since DoAbility may change the group. The
        // empty default covers a key whose rows are still being made.
        foreach (var ability in _abilityGroups.GetValueOrDefault(key, []).ToArray())
        {
            if (ability.abilityData.RefreshTimerOnStack)
                ability.RefreshTimer();
            if (ability.abilityData.MaxStack >= 1 && ability.abilityData.GetStartTrigger() == Trigger.OnAbilityInit)
                ability.DoAbility();
        }
    }

    public void Remove(string key)
    {
        // Ownership goes first: a handle disposed later then finds nothing in Release, and a Bind
        // still under way sees that its key is gone.
        _ownedAbilities.Remove(key);
        if (!_abilityGroups.Remove(key, out var group))
            return;

        // group[0] exists, because InitConditionPass has read rows[0] before anything was bound.
        host.OnAbilityRemoved.Invoke(group[0]);
        End(group);
    }

    private static void End(List<Ability> group)
    {
        foreach (var ability in group)
        {
            ability.EndAbility();
            ability.DestroyAbility();
        }
    }

    /// <summary>Null when there are none, or when their condition for being granted fails.</summary>
    private static IReadOnlyList<AbilityData>? FindRows(string key, AbilityOrigin origin) =>
        AbilityManager.Instance?.GetGroupAbilityList(key) is { } rows && InitConditionPass(rows, origin) ? rows : null;

    private static bool InitConditionPass(IReadOnlyList<AbilityData> rows, AbilityOrigin origin)
    {
        var target = AbilityData.GetGameActorType(rows[0].InitConditionTarget) switch // the first row names it for all
        {
            GameActorTarget.AbilityGiver => origin.Giver,
            GameActorTarget.AbilityReceiver => origin.Receiver,
            _ => null,
        };
        // Each row brings its own condition and value but shares the target, and one failure
        // refuses the whole group. All stops at the first failure, so later rows are not rolled
        // for.
        return rows.All(row => AbilityData.GetCondition(row.InitCondition) switch
        {
            Condition.GameActorHasAbility => DynamicFunctions.Condition_GameActorHasAbility(row.InitConditionValue, target),
            Condition.GameActorHasAnyAbility => DynamicFunctions.Condition_GameActorHasAnyAbility(row.InitConditionValue, target),
            Condition.RollAgainstStats => DynamicFunctions.DoRollAgainstStats(row.InitConditionValue, target),
            _ => true,
        });
    }

    private void Bind(string key, IReadOnlyList<AbilityData> rows, AbilityOrigin origin)
    {
        // Kept for the check at the end: Init may remove the key, or even remove it and grant it
        // anew, which makes another entry.
        var owned = _ownedAbilities[key];
        var group = new List<Ability>();
        try
        {
            foreach (var row in rows)
            {
                if (row.IsDebug)
                    Log.Info($"{row.ID} Inited");
                group.Add(new Ability(row));
                group[^1].Init(origin.Giver, origin.Receiver, origin.Save);
            }
        }
        catch
        {
            // Without this the key would count as owned with no rows behind it, and the next grant
            // would not bind any.
            _ownedAbilities.Remove(key);
            End(group);
            throw;
        }

        // Compares the entry itself and not just the key, so a group made by a grant from within
        // Init is not overwritten by this one.
        if (_ownedAbilities.GetValueOrDefault(key) == owned)
            _abilityGroups[key] = group;
        else
            End(group); // it removed itself while it was being made
    }

    private void Release(string key, AbilitySource source)
    {
        // A second Dispose, or one after the key was removed and granted again, finds its handle
        // missing from Sources and changes nothing.
        if (!_ownedAbilities.TryGetValue(key, out var owned) || !owned.Sources.Remove(source))
            return;

        if (owned.Sources.Count == 0 && owned.Innate is null)
        {
            host.RemoveAbility(key);
        }
        else if (source == owned.Current)
        {
            // With handles A and B and no innate grant, disposing A binds the rows to B. With an
            // innate grant Current becomes null and Innate gives the origin, so Innate!.Value has
            // a value whenever it is reached.
            owned.Current = owned.Innate is null ? owned.Sources[0] : null;
            var origin = owned.Current?.Origin ?? owned.Innate!.Value;
            foreach (var ability in _abilityGroups.GetValueOrDefault(key, []).ToArray())
                ability.RebindGrantedSource(origin.Giver, origin.Receiver, origin.Save);
        }
    }

    private sealed class OwnedAbility
    {
        /// <summary>Live handles, oldest first.</summary>
        public List<AbilitySource> Sources { get; } = [];

        /// <summary>The handle that the rows are bound to; null when they are bound to the innate grant.</summary>
        public AbilitySource? Current { get; set; }

        public AbilityOrigin? Innate { get; set; }
    }

    private sealed class AbilitySource(LegacyGrants grants, string key, AbilityOrigin origin) : IDisposable
    {
        public AbilityOrigin Origin => origin;

        public void Dispose() => grants.Release(key, this);
    }
}
