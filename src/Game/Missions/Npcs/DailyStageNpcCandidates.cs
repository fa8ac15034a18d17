using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>A visitor at a place.</summary>
public sealed record DailyStageNpcCandidate(string AreaKey, string LocationKey, string PrefabKey);

/// <summary>The table of visitors, sorted into slots. Names are compared whatever their case.</summary>
public sealed class DailyStageNpcCandidates
{
    private readonly SortedDictionary<string, List<DailyStageNpcCandidate>> _candidatesBySlotId = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, string> _slotIdByLocationKey = new(StringComparer.OrdinalIgnoreCase);

    public DailyStageNpcCandidates(IEnumerable<DailyStageNpcData> rows)
    {
        foreach (var row in rows)
        {
            var (area, location, slot, template) = (row.AreaKey.Trim(), row.LocationKey.Trim(), row.SlotID.Trim(), row.PrefabKey.Trim());
            if (area.Length == 0 || location.Length == 0 || slot.Length == 0 || template.Length == 0)
                continue;

            _slotIdByLocationKey.TryAdd(BuildCacheKey(area, location), slot);
            if (GetSlotID(area, location) is { } first && !first.Equals(slot, StringComparison.OrdinalIgnoreCase))
            {
                Log.Warning($"[DailyStageNpcData] LocationKey '{location}' in area '{area}' maps to multiple SlotID values "
                    + $"('{first}' and '{slot}'). Using the first mapping.");
            }

            _candidatesBySlotId.TryAdd(slot, []);
            _candidatesBySlotId[slot].Add(new DailyStageNpcCandidate(area, location, template));
        }
    }

    public static string BuildCacheKey(string areaKey, string locationKey) => $"{areaKey.Trim()}::{locationKey.Trim()}";

    public IEnumerable<string> GetAllSlotIDs() => _candidatesBySlotId.Keys;

    public IReadOnlyList<DailyStageNpcCandidate> GetCandidates(string slotID) => _candidatesBySlotId.GetValueOrDefault(slotID.Trim()) ?? [];

    public string? GetSlotID(string areaKey, string locationKey) => _slotIdByLocationKey.GetValueOrDefault(BuildCacheKey(areaKey, locationKey));
}
