using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.CampCombat.Results;

/// <summary>The results of past seasons as this player may be shown them, and which of them the player has seen.</summary>
internal sealed class SeasonResults(CampCombatFeature camp)
{
    private const float WarningRepeatSeconds = 30f;
    private const int ClockSlackSeconds = 3;

    private readonly CampCombatResultCache _cache = new();
    private (long Season, string Message) _lastWarning;
    private float _nextWarningAt;

    /// <summary>The player's last finished season, unless its result was seen.</summary>
    public CampSeasonSelection? Unseen =>
        CampCombatFeature.SelectionHistory.Where(past => CampCombatSeason.IsFinished(past.SeasonKey, camp.Now)).MaxBy(past => past.SeasonKey)
            is { } previous && !HasViewedSeasonResult(previous.SeasonKey) ? previous : null;

    /// <returns>Null for a season without gold.</returns>
    public Task<CampCombatTotals?> GetSeasonResultAsync(long season) => _cache.GetAsync(season, LoadConsistentSeasonResultAsync);

    public async Task PreloadAsync()
    {
        if (Unseen is not { SeasonKey: var season })
            return;

        try
        {
            await GetSeasonResultAsync(season);
        }
        catch (Exception failure)
        {
            LogResultWarning(season, failure.Message);
        }
    }

    /// <summary>Notes it on the device first: the account may not hear of it before the next start.</summary>
    public void MarkSeasonResultViewed(long season)
    {
        if (!CampCombatSeason.IsFinished(season, camp.ServerNow) || camp.Journal.ViewedResultSeasons.Contains(season))
            return;

        camp.Journal.ViewedResultSeasons.Add(season);
        camp.Journal.Persist();
        if (MergeViewedResults())
            FlushViewedResultsAsync().Forget();
    }

    /// <returns>Whether the player's record lacked any.</returns>
    public bool MergeViewedResults()
    {
        var profile = CampCombatFeature.Profile;
        var news = camp.Journal.ViewedResultSeasons.Except(profile.ViewedCampCombatResultSeasons).ToList();
        if (news.Count == 0)
            return false;

        profile.ViewedCampCombatResultSeasons.AddRange(news);
        SaveHandler.Set(profile);
        return true;
    }

    public void LogResultWarning(long season, string message)
    {
        if (_lastWarning == (season, message) && Time.RealNow < _nextWarningAt)
            return;

        (_lastWarning, _nextWarningAt) = ((season, message), Time.RealNow + WarningRepeatSeconds);
        Log.Warning($"[CampCombat] Settlement pending: season={season}, reason={message}");
    }

    private static async Task FlushViewedResultsAsync()
    {
        const string retained = "[CampCombat] Result acknowledgement retained locally for the next login: ";
        try
        {
            if (!(await SaveHandler.FlushPendingWritesAsync().WithTimeout()).CompletedSuccessfully)
                Log.Warning(retained + "Account save flush is incomplete.");
        }
        catch (TimeoutException failure)
        {
            Log.Warning(retained + failure.Message);
        }
    }

    private bool HasViewedSeasonResult(long season) =>
        CampCombatSeason.IsFinished(season, camp.ServerNow)
        && (camp.Journal.ViewedResultSeasons.Contains(season) || CampCombatFeature.Profile.ViewedCampCombatResultSeasons.Contains(season));

    /// <summary>A result that lacks the player's own gold is stale or broken, and is neither shown nor rewarded.</summary>
    private async Task<CampCombatTotals?> LoadConsistentSeasonResultAsync(long season)
    {
        for (var attempt = 0; attempt < 2; attempt++)
        {
            if (attempt > 0)
                LogResultWarning(season, "Totals are below the recorded personal contribution; refreshing the result.");
            var result = await LoadSeasonResultAsync(season);
            if ((result ?? new()).IsConsistentWith(camp.Memberships.GetValueOrDefault(season)))
                return result;

            camp.Repository.InvalidateSeasonResult(season);
        }

        throw new InvalidOperationException("Camp result is inconsistent with the recorded contribution. Please retry.");
    }

    private async Task<CampCombatTotals?> LoadSeasonResultAsync(long season)
    {
        // At the stroke of midnight the clocks may disagree by a second, and the database would refuse.
        if (Math.Abs(camp.ServerNow - season - CampCombatSeason.WeekSeconds) < ClockSlackSeconds)
            await Time.RealDelay(ClockSlackSeconds);

        camp.Upload.ArchiveExpiredScores();
        await camp.Upload.Flush.WithTimeout();
        return await CampCombatSeason.GetResultAsync(camp.Repository, season, camp.ServerNow).WithTimeout();
    }
}
