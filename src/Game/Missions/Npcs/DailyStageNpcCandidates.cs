/*
 * Sorts the rows of visitors in two ways: by slot, to list who may be drawn for it, and by area
 * and location, to find the slot of a place. BuildCache fills both through Add, and nothing is
 * added afterwards.
 */
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>A visitor at a place.</summary>
public sealed record DailyStageNpcCandidate(string AreaKey, string LocationKey, string PrefabKey);

/// <summary>The table of visitors, sorted into slots. Names are compared whatever their case.</summary>
public sealed class DailyStageNpcCandidates
{
    /// <summary>
    /// Sorted, so that GetAllSlotIDs gives the same order however the rows are arranged.
    /// </summary>
    private readonly SortedDictionary<string, List<DailyStageNpcCandidate>> _candidatesBySlotId = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, string> _slotIdByLocationKey = new(StringComparer.OrdinalIgnoreCase);

    public static DailyStageNpcCandidates BuildCache(IEnumerable<DailyStageNpcData> rows)
    {
        var cache = new DailyStageNpcCandidates();
        foreach (var row in rows)
            cache.Add(row.SlotID.Trim(), new DailyStageNpcCandidate(row.AreaKey.Trim(), row.LocationKey.Trim(), row.PrefabKey.Trim()));
        return cache;
    }

    /// <summary>
    /// " Area1 " and "Well" give "Area1::Well". DailyStageNpcSlot claims its place under the same
    /// key.
    /// </summary>
    public static string BuildCacheKey(string areaKey, string locationKey) => $"{areaKey.Trim()}::{locationKey.Trim()}";

    public IEnumerable<string> GetAllSlotIDs() => _candidatesBySlotId.Keys;

    public IReadOnlyList<DailyStageNpcCandidate> GetCandidates(string slotID) => _candidatesBySlotId.GetValueOrDefault(slotID.Trim()) ?? [];

    public string? GetSlotID(string areaKey, string locationKey) => _slotIdByLocationKey.GetValueOrDefault(BuildCacheKey(areaKey, locationKey));

    private void Add(string slot, DailyStageNpcCandidate candidate)
    {
        var (area, location, template) = candidate;
        // A row with any of the four blank is left out without a warning.
        if (area.Length == 0 || location.Length == 0 || slot.Length == 0 || template.Length == 0)
            return;

        // TryAdd keeps the first slot of a place. If a later row puts it in another, the warning
        // is logged, but its candidate still joins that other slot.
        _slotIdByLocationKey.TryAdd(BuildCacheKey(area, location), slot);
        if (GetSlotID(area, location) is { } first && !first.Equals(slot, StringComparison.OrdinalIgnoreCase))
        {
            Log.Warning($"[DailyStageNpcData] LocationKey '{location}' in area '{area}' "
                + $"maps to multiple SlotID values ('{first}' and '{slot}'). Using the first mapping.");
        }

        _candidatesBySlotId.TryAdd(slot, []);
        _candidatesBySlotId[slot].Add(candidate);
    }
}
