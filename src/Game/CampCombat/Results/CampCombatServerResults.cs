/*
 * Gets a finished season's totals through two delegates, one that reads and one that finalizes.
 * GetAsync turns unfinished seasons away and lets the cache share a running or finalized read.
 * LoadAsync reads, finalizes where needed and reads again, so the totals it returns come from a
 * read and not from its own reckoning.
 */
using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Results;

/// <summary>Reads the result of a finished season, and finalizes it when nobody has yet.</summary>
public sealed class CampCombatServerResults(Func<long, Task<CampCombatTotals?>> readServer, Func<long, Task> finalize)
{
    private readonly CampCombatResultCache _cache = new();

    /// <returns>Null for a season without gold, which is never finalized.</returns>
    public async Task<CampCombatTotals?> GetAsync(long season, long serverNow) =>
        CampCombatSeason.IsFinished(season, serverNow)
            ? await _cache.GetAsync(season, LoadAsync)
            : throw new InvalidOperationException("Cannot finalize an active or future camp season.");

    public void Invalidate(long season) => _cache.Invalidate(season);

    /// <summary>
    /// Null passes through, since neither pattern matches it.
    /// </summary>
    private static CampCombatTotals? RequireValidScores(CampCombatTotals? totals) =>
        totals is { Red: < 0 } or { Blue: < 0 } ? throw new InvalidOperationException("Camp server result contains a negative score.") : totals;

    private async Task<CampCombatTotals?> LoadAsync(long season)
    {
        var began = Time.RealNow;
        var totals = RequireValidScores(await readServer(season));
        // Stops before finalizing. The cache keeps no null, so a later call reads again.
        if (totals is null or { Red: 0, Blue: 0 })
            return null;

        if (!totals.Finalized)
        {
            await finalize(season);
            totals = RequireValidScores(await readServer(season));
            if (totals is null)
                return null;
            // The failed task isn't kept either: the next call to GetAsync starts a new read.
            if (!totals.Finalized)
                throw new InvalidOperationException("Camp result is not confirmed by the server yet. Please retry.");
        }

        Log.Info($"[CampCombat] Settlement confirmed: season={season}, source=server, red={totals.Red}, blue={totals.Blue}, "
            + $"ms={(int)((Time.RealNow - began) * 1000f)}.");
        return totals;
    }
}
