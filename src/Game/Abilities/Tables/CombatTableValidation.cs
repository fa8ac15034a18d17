using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>Checks that abilities, buffs and attacks only name each other where there is something to name.</summary>
public static class CombatTableValidation
{
    /// <summary>The first broken reference throws.</summary>
    public static void Validate(
        IReadOnlyCollection<AbilityData> legacy, IReadOnlyCollection<KivAbilityData> abilities, IReadOnlyCollection<KivBuffData> buffs, IReadOnlyCollection<AttackData>? attacks)
    {
        var legacyKeys = legacy.Select(row => row.Key).ToHashSet();
        var buffsByKey = new Dictionary<string, KivBuffData>();
        foreach (var buff in buffs)
        {
            if (string.IsNullOrWhiteSpace(buff.Key))
                throw new ArgumentException("BuffData requires nonempty keys.");
            buffsByKey.TryAdd(buff.Key, buff);
        }

        var attackKeys = (attacks ?? []).Select(row => row.Key).ToHashSet();
        foreach (var ability in abilities)
        {
            CheckLifetime(ability, abilities, buffsByKey);
            foreach (var call in ability.GetEffectCalls())
            {
                var key = call.Parameters.FirstOrDefault() ?? "";
                switch (QvAbilityData.NormalizeEffectName(call.Name))
                {
                    case "GrantBuff" or "GrantBuffOnEnter" or "GrantBuffForAttack" or "ApplyBuffWhile" or "RemoveBuff":
                        Require(buffsByKey.ContainsKey(key), ability.Key, "BuffData", key);
                        break;
                    case "ApplyStatus" or "SpreadStatus":
                        Require(buffsByKey.ContainsKey(key) || legacyKeys.Contains(key), ability.Key, "status definition", key);
                        break;
                }
            }
        }

        foreach (var buff in buffs)
        {
            if (buff.StackBuffKey.Length > 0)
            {
                Require(buffsByKey.ContainsKey(buff.StackBuffKey), buff.Key, "stack BuffData", buff.StackBuffKey);
                Require(KivAbilityData.FindForBuff(buff.Key, abilities) is not null, buff.Key, "AbilityData lifetime rule for stack BuffData", buff.StackBuffKey);
            }

            Require(buff.ReapplyStackKey.Length == 0 || buffsByKey.ContainsKey(buff.ReapplyStackKey), buff.Key, "reapplication BuffData", buff.ReapplyStackKey);
            Require(buff.TickAttackKey.Length == 0 || attackKeys.Contains(buff.TickAttackKey), buff.Key, "tick AttackData", buff.TickAttackKey);
        }

        foreach (var key in buffsByKey.Keys)
            CheckStackLinks(key, buffsByKey, []);
    }

    /// <summary>An ability that belongs to a buff needs one that carries no status, and is the only one to claim it.</summary>
    private static void CheckLifetime(KivAbilityData ability, IReadOnlyCollection<KivAbilityData> abilities, Dictionary<string, KivBuffData> buffs)
    {
        if (KivAbilityData.BuffScopeKey(ability) is not { } scope)
            return;
        Require(buffs.TryGetValue(scope, out var buff), ability.Key, "lifetime BuffData", scope);
        Require(buff!.GetRuntimeEffectType() == BuffCells.PlainEffect, ability.Key, "stat/marker lifetime payload", scope);
        KivAbility.ValidateBuffAbilityDefinition(ability);
        KivAbilityData.FindForBuff(scope, abilities);
    }

    private static void CheckStackLinks(string key, Dictionary<string, KivBuffData> buffs, HashSet<string> path)
    {
        if (!path.Add(key))
            throw new InvalidOperationException($"Cyclic private Buff stack reference: {key}");
        var buff = buffs[key];
        if (buff.StackBuffKey.Length > 0)
            CheckStackLinks(buff.StackBuffKey, buffs, path);
        if (buff.ReapplyStackKey.Length > 0)
            CheckStackLinks(buff.ReapplyStackKey, buffs, path);
        path.Remove(key);
    }

    private static void Require(bool condition, string owner, string what, string key)
    {
        if (!condition)
            throw new InvalidOperationException($"{owner} references missing {what}: {key}");
    }
}
