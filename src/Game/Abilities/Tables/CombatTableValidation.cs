/*
 * Checks references between the combat tables by key. The constructor indexes older abilities,
 * buffs and attacks; Validate then passes each ability and each buff to its Check, and the first
 * failure throws. Buff links are also followed through the index to find cycles. CheckTemplates
 * stands apart: it uses none of these indexes and looks up templates instead.
 */
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>Checks that abilities, buffs and attacks only name each other where there is something to name.</summary>
public sealed class CombatTableValidation
{
    private readonly IReadOnlyCollection<KivAbilityData> _abilities;
    /// <summary>
    /// The first row of each key. Further rows of a buff are passed over here, so links are
    /// followed, and the lifetime payload judged, from the first row alone.
    /// </summary>
    private readonly Dictionary<string, KivBuffData> _buffs = [];
    private readonly HashSet<string> _steps;
    private readonly HashSet<string> _attacks;

    /// <param name="legacy">Abilities in the older form.</param>
    public CombatTableValidation(
        IEnumerable<AbilityData> legacy, IReadOnlyCollection<KivAbilityData> abilities, IEnumerable<KivBuffData> buffs, IEnumerable<AttackData>? attacks)
    {
        _abilities = abilities;
        _steps = [.. legacy.Select(row => row.Key)];
        // Null counts as no attacks, so any buff with a TickAttackKey then fails.
        _attacks = [.. (attacks ?? []).Select(row => row.Key)];
        foreach (var buff in buffs)
        {
            if (string.IsNullOrWhiteSpace(buff.Key))
                throw new ArgumentException("BuffData requires nonempty keys.");
            _buffs.TryAdd(buff.Key, buff);
        }
    }

    /// <summary>The first broken reference throws.</summary>
    public static void Validate(
        IReadOnlyCollection<AbilityData> legacy,
        IReadOnlyCollection<KivAbilityData> abilities,
        IReadOnlyCollection<KivBuffData> buffs,
        IReadOnlyCollection<AttackData>? attacks)
    {
        var validation = new CombatTableValidation(legacy, abilities, buffs, attacks);
        foreach (var ability in abilities)
            validation.Check(ability);
        foreach (var buff in buffs)
            validation.Check(buff);
    }

    /// <summary>Projectiles and effects that calls name. A start of the game doesn't wait for this.</summary>
    public static void CheckTemplates(KivAbilityData ability)
    {
        foreach (var call in ability.GetEffectCalls())
        {
            // The patterns ask for a number of parameters too: AOEDamageByPercent names a template
            // only with exactly four, SpreadStatus only with exactly five. Other calls give an
            // empty name and pass.
            var name = call switch
            {
                { Name: "SpawnBullet", Parameters: [var path, ..] } => path,
                { Name: "AOEDamageByPercent", Parameters: [_, _, _, var path] } => path,
                { Name: "SpreadStatus", Parameters: [_, _, _, _, var path] } => path,
                _ => "",
            };
            Require(name.Length == 0 || Template.Find(name) is not null, ability.Key, "template", name);
        }
    }

    public void Check(KivAbilityData ability)
    {
        CheckLifetime(ability);
        foreach (var call in ability.GetEffectCalls())
        {
            // The key is the first parameter. A call without any gives an empty key, which no buff
            // can have, so a buff call then fails.
            var key = call.Parameters.FirstOrDefault() ?? "";
            switch (QvAbilityData.NormalizeEffectName(call.Name))
            {
                case "GrantBuff" or "GrantBuffOnEnter" or "GrantBuffForAttack" or "ApplyBuffWhile" or "RemoveBuff":
                    Require(_buffs.ContainsKey(key), ability.Key, "BuffData", key);
                    break;
                // A status may be defined by a buff or by an ability of the older form, so either
                // key will do.
                case "ApplyStatus" or "SpreadStatus":
                    Require(_buffs.ContainsKey(key) || _steps.Contains(key), ability.Key, "status definition", key);
                    break;
            }
        }
    }

    /// <summary>
    /// The key must be among the buffs given to the constructor, because CheckStackLinks indexes by
    /// it. Empty link keys mean no link and pass.
    /// </summary>
    public void Check(KivBuffData buff)
    {
        if (buff.StackBuffKey.Length > 0)
        {
            Require(_buffs.ContainsKey(buff.StackBuffKey), buff.Key, "stack BuffData", buff.StackBuffKey);
            // A buff that collects stacks in another also needs an ability that belongs to it; the
            // stack row alone isn't enough.
            Require(KivAbilityData.FindForBuff(buff.Key, _abilities) is not null, buff.Key, "AbilityData lifetime rule for stack BuffData", buff.StackBuffKey);
        }

        Require(buff.ReapplyStackKey.Length == 0 || _buffs.ContainsKey(buff.ReapplyStackKey), buff.Key, "reapplication BuffData", buff.ReapplyStackKey);
        Require(buff.TickAttackKey.Length == 0 || _attacks.Contains(buff.TickAttackKey), buff.Key, "tick AttackData", buff.TickAttackKey);
        CheckStackLinks(buff.Key, []);
    }

    /// <summary>An ability that belongs to a buff needs one that carries no status, and is the only one to claim it.</summary>
    private void CheckLifetime(KivAbilityData ability)
    {
        if (KivAbilityData.BuffScopeKey(ability) is not { } scope)
            return;
        Require(_buffs.TryGetValue(scope, out var buff), ability.Key, "lifetime BuffData", scope);
        Require(buff!.GetRuntimeEffectType() == BuffCells.PlainEffect, ability.Key, "stat/marker lifetime payload", scope);
        KivAbility.ValidateBuffAbilityDefinition(ability);
        // The result is dropped: the call matters only for what it may throw when it searches the
        // abilities for this scope.
        KivAbilityData.FindForBuff(scope, _abilities);
    }

    /// <summary>
    /// Walks both links depth first. The path holds only the keys from the start to here, so
    /// meeting one again is a cycle: A to B to A throws and names A.
    /// </summary>
    private void CheckStackLinks(string key, HashSet<string> path)
    {
        if (!path.Add(key))
            throw new InvalidOperationException($"Cyclic private Buff stack reference: {key}");
        foreach (var next in (string[])[_buffs[key].StackBuffKey, _buffs[key].ReapplyStackKey])
        {
            if (_buffs.ContainsKey(next)) // one that is missing is told at its own row
                CheckStackLinks(next, path);
        }

        // Taken off on the way back, so two branches may end at the same buff without passing for
        // a cycle.
        path.Remove(key);
    }

    private static void Require(bool condition, string owner, string what, string key)
    {
        if (!condition)
            throw new InvalidOperationException($"{owner} references missing {what}: {key}");
    }
}
