/*
 * Sorts each granted key into one of three places: the canonical store, the buffs of the
 * recipient, or the legacy store. Canonical data is looked up first, then a key with a buff row
 * but no ability row, and what remains goes to the legacy store. A key must not sit in both
 * stores, so each path checks the opposite one before it adds. Grant returns a handle to dispose,
 * while Add returns nothing.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Grants;

/// <summary>Who grants an ability, to whom, and with which rolled affix.</summary>
internal readonly record struct AbilityOrigin(GameActor? Giver, GameActor? Receiver, AffixSave? Save);

/// <summary>
/// Finds out what a granted key names: an ability of calls ("canonical"), a buff, or an ability of the older form ("legacy").
/// </summary>
internal sealed class AbilityGrants(GameActor host)
{
    public CanonicalGrants Canonical { get; } = new(host);
    public LegacyGrants Legacy { get; } = new(host);
    public IEnumerable<string> Keys => Legacy.Groups.Keys.Concat(Canonical.Keys);

    public bool Has(string key) => Canonical.Has(key) || Legacy.Groups.ContainsKey(key);

    public IDisposable? Grant(string key, AbilityOrigin origin)
    {
        if (AbilityManager.GetCanonicalAbilityData(key) is { } definition)
            return Grant(definition, origin.Giver, origin.Save);

        // No canonical definition was found by key, but the store may still hold one, since the
        // overload below takes a definition without looking it up.
        RefuseMix(Canonical.Has(key), key);
        return TryResolveBuffAlias(key, origin, out var recipient)
            ? recipient.AcquireBuff(key, origin.Giver.OrNull() ?? host, key, origin.Save)
            : Legacy.Grant(key, origin);
    }

    public IDisposable Grant(KivAbilityData definition, GameActor? source, AffixSave? save)
    {
        if (string.IsNullOrWhiteSpace(definition?.Key))
            throw new ArgumentException("Canonical ability requires a definition and key.", nameof(definition));

        RefuseMix(Legacy.Groups.ContainsKey(definition.Key), definition.Key);
        return Canonical.Grant(definition, source, save);
    }

    public void Add(string key, AbilityOrigin origin)
    {
        if (AbilityManager.GetCanonicalAbilityData(key) is { } definition)
        {
            RefuseMix(Legacy.Groups.ContainsKey(key), key);
            Canonical.AddInnate(definition, origin.Giver, origin.Save);
            return;
        }

        RefuseMix(Canonical.Has(key), key);
        if (TryResolveBuffAlias(key, origin, out var recipient))
            recipient.GrantBuff(key, origin.Giver.OrNull() ?? host, key, origin.Save);
        else
            Legacy.AddInnate(key, origin);
    }

    public void Remove(string key)
    {
        Canonical.Remove(key);
        Legacy.Remove(key);
    }

    /// <summary>
    /// Both loops copy the keys first, so that a removal may change Groups while they run. The
    /// first goes through the host, the second straight to the store.
    /// </summary>
    public void RemoveAll()
    {
        Canonical.ClearCanonicalAbilities();
        foreach (var key in Legacy.Groups.Keys.ToArray())
            host.RemoveAbility(key);
        foreach (var key in Legacy.Groups.Keys.ToArray())
            Legacy.Remove(key); // what the end of one has granted
    }

    private static void RefuseMix(bool isHeldInOtherForm, string key)
    {
        if (isHeldInOtherForm)
            throw new InvalidOperationException("Cannot mix canonical and legacy ability definitions: " + key);
    }

    /// <summary>
    /// A key with both an ability row and a buff row counts as an ability and gives false. The
    /// recipient is set either way, and falls back to the host when the receiver is missing.
    /// </summary>
    private bool TryResolveBuffAlias(string key, AbilityOrigin origin, out GameActor recipient)
    {
        recipient = origin.Receiver.OrNull() ?? host;
        if (CombatRows.Find<AbilityData>(key) is not null || CombatRows.Find<KivBuffData>(key) is null)
            return false;
        if (Legacy.Groups.ContainsKey(key) || recipient.GetNestedAbility(key) is not null)
            throw new InvalidOperationException("Remove the active legacy ability before granting its Buff-only key: " + key);
        return true;
    }
}
