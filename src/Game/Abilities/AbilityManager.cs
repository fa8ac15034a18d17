using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

/// <summary>Knows which abilities there are, and gives those of the older form their frames. Abilities of calls run without it.</summary>
public sealed class AbilityManager : Component
{
    [ThreadStatic] private static AbilityManager? _instance;

    private readonly Dictionary<string, List<AbilityData>> _groups = [];
    private readonly List<Ability> _processed = [];

    /// <summary>Null until <see cref="Init"/>.</summary>
    public static AbilityManager? Instance => _instance.OrNull();

    public bool Paused { get; private set; }

    protected override void OnFrameUpdate()
    {
        if (TimeScale.Current <= 0f)
        {
            Paused = true;
            return;
        }

        if (Paused)
            Resume();
        for (var i = 0; i < _processed.Count; i++) // the live list: who joins is processed too, who leaves delays the next by a frame
            _processed[i].Process(Time.Delta);
    }

    public static KivAbilityData? GetCanonicalAbilityData(string? key) => CombatRows.Find<KivAbilityData>(key);
    public static bool HasAbilityKey(string key) => GetCanonicalAbilityData(key) is not null || Instance?._groups.ContainsKey(key) == true;

    public static int GetAbilityValue(AbilityData row, GameActor? actor, AffixSave? affixSave) =>
        AbilityValueResolver.ResolveInt(row.Value, actor, affixSave, row.Key);

    /// <summary>After the tables are loaded.</summary>
    public void Init()
    {
        _instance = this;
        SetUpGroupedAbilities();
    }

    /// <summary>The rows of a key of the older form. A key without any is an error in the log.</summary>
    public IReadOnlyList<AbilityData>? GetGroupAbilityList(string? key)
    {
        if (string.IsNullOrWhiteSpace(key))
            return null;
        if (!_groups.ContainsKey(key))
            SetUpGroupedAbilities(); // the table may have been replaced
        if (_groups.TryGetValue(key, out var rows))
            return rows;

        Log.Error($"No such key in the groupedAbilityDictionary, key: {key}, please check is data sheet synced");
        return null;
    }

    public AbilityData? GetAbilityDataWithKey(string? key) => string.IsNullOrWhiteSpace(key) ? null : _groups[key][0];

    /// <summary>Lasts until a frame in which time runs.</summary>
    public void Pause() => Paused = true;

    /// <summary>The way that somebody was carried meanwhile does not count as walked.</summary>
    public void Resume()
    {
        foreach (var ability in _processed)
            ability.Resume();
        Paused = false;
    }

    internal void AddAbilityToProcess(Ability ability)
    {
        if (!_processed.Contains(ability))
            _processed.Add(ability);
    }

    internal void RemoveAbilityToProcess(Ability ability) => _processed.Remove(ability);

    private void SetUpGroupedAbilities()
    {
        _groups.Clear();
        foreach (var (index, row) in CombatRows.All<AbilityData>().Index())
        {
            if (string.IsNullOrWhiteSpace(row.Key))
            {
                Log.Warning($"[AbilityManager] Skipped AbilityData entry {index + 1} (ID: {row.ID}): missing Key. "
                    + "Check the AbilityData Sheet for blank checkbox rows or incomplete data.");
            }
            else if (!_groups.TryAdd(row.Key, [row]))
            {
                _groups[row.Key].Add(row);
            }
        }
    }
}
