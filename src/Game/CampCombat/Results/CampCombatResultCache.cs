using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Results;

/// <summary>Lets all who ask for a season's result share one read. Only a final result is kept beyond its read.</summary>
public sealed class CampCombatResultCache
{
    private readonly Dictionary<long, Task<CampCombatTotals?>> _reads = [];

    public Task<CampCombatTotals?> GetAsync(long season, Func<long, Task<CampCombatTotals?>> load) =>
        _reads.GetValueOrDefault(season) is { } read and ({ IsCompleted: false } or { IsCompletedSuccessfully: true, Result.Finalized: true })
            ? read
            : _reads[season] = load(season);

    public void Invalidate(long season) => _reads.Remove(season);
}
