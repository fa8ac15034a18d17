/*
 * Answers which statuses a list of buffs stands for and how many stacks they add up to. Matches
 * holds the rule that Any and CountStacks share, while AnyOfType looks at the effect alone,
 * standard or not.
 */
using QV.Buffs;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Actors.Grants;

/// <summary>Which statuses buffs stand for: each for its key, and for its effect if that is a standard one.</summary>
internal static class StatusBuffs
{
    /// <summary>
    /// A buff without a row matches nothing, not even its own key.
    /// </summary>
    public static bool Matches(Buff buff, string key) =>
        buff.RootBuffData is { } row && (buff.BuffKey == key || (row.GetRuntimeEffectType() == key && GameActor.IsStandardStatusKey(key)));

    public static bool Any(IReadOnlyList<Buff> buffs, string key)
    {
        for (var i = 0; i < buffs.Count; i++)
        {
            if (Matches(buffs[i], key))
                return true;
        }

        return false;
    }

    public static bool AnyOfType(IReadOnlyList<Buff> buffs, string effectType)
    {
        for (var i = 0; i < buffs.Count; i++)
        {
            if (buffs[i].RootBuffData?.GetRuntimeEffectType() == effectType)
                return true;
        }

        return false;
    }

    /// <summary>
    /// A matching buff whose counter says 3 and one without a counter make 4.
    /// </summary>
    public static int CountStacks(IReadOnlyList<Buff> buffs, string key)
    {
        var stacks = 0;
        for (var i = 0; i < buffs.Count; i++)
        {
            if (Matches(buffs[i], key))
                stacks += StacksOf(buffs[i]);
        }

        return stacks;
    }

    public static IEnumerable<string> KeysOf(IEnumerable<Buff> buffs)
    {
        foreach (var buff in buffs)
        {
            // The key comes even without a row, and a key equal to its standard effect type comes
            // twice.
            yield return buff.BuffKey;
            if (buff.RootBuffData?.GetRuntimeEffectType() is var type && GameActor.IsStandardStatusKey(type))
                yield return type;
        }
    }

    public static int StacksOf(Buff buff) => (buff.RootBuffData as KivBuffData)?.StatusStackCount?.Invoke() ?? 1;
}
