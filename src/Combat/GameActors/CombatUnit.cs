namespace QV.GameActors;

/// <summary>All stats of one fighter, by tag. The data chooses the tags.</summary>
public sealed class CombatUnit
{
    private readonly Dictionary<string, Stat> _stats = new(StringComparer.Ordinal);

    /// <summary>Also when the stat was there already.</summary>
    public event Action<Stat>? OnStatsFieldAdded;

    public event Action<Stat>? OnStatsFieldRemoved;

    public Stat AddStat(string tag, float value)
    {
        if (_stats.TryGetValue(tag, out var stat))
            Log.Warning($"Stat with tag {tag} already exists, please consider using GetStatByTag(tag).AddModifier instead.");
        else
            _stats[tag] = stat = new Stat(tag, value);

        OnStatsFieldAdded?.Invoke(stat);
        return stat;
    }

    public void RemoveStat(string tag)
    {
        if (!_stats.TryGetValue(tag, out var stat))
            return;
        OnStatsFieldRemoved?.Invoke(stat);
        _stats.Remove(tag);
    }

    public void RemoveAllStatsModifiers()
    {
        foreach (var stat in GetAllStatsFields()) // a copy: a listener may ask for a new stat
            stat.RemoveAllModifiers();
    }

    /// <summary>A tag that was never set gives a new stat of 0.</summary>
    public Stat GetStatByTag(string tag) => _stats.TryGetValue(tag, out var stat) ? stat : AddStat(tag, 0f);

    /// <summary>The base value, without modifiers. The stat must be there.</summary>
    public float GetValue(string tag) => _stats[tag].GetBaseValue();

    /// <summary>The base value, raised by another stat's base value in percent.</summary>
    public float GetValueByTag(string tag, string boostTag) => GetValue(tag) * (GetValue(boostTag) / 100f + 1f);

    public Stat[] GetAllStatsFields() => [.. _stats.Values];
}
