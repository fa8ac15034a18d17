using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>The player's places on the boards of all seasons, which bear the account's id and so have to follow it.</summary>
internal sealed class OwnPlaces(ILeaderboardRepository repository, SeasonSettler settler)
{
    private bool _hasLooked;

    private static string PlayerGuid => SaveHandler.UserGuid;

    /// <summary>
    /// The id goes. In seasons that are over it keeps a place without a name, for others are paid by it. The runs of a save that
    /// moves wait on this device, from where the new id sends them, also for a prize that is still due.
    /// </summary>
    /// <param name="newGuid">Null for a save that is deleted.</param>
    public async Task LeaveAsync(string? newGuid)
    {
        _hasLooked = false; // who stays after all takes the place again
        var left = (
            from seasonId in EndlessDungeonProgressSaveData.GetPlayedSeasons().Order(StringComparer.Ordinal)
            let keepsPlace = settler.IsOver(seasonId) && (newGuid is null || EndlessDungeonProgressSaveData.IsPaidSeason(seasonId))
            from boardId in LeaderboardConstants.GetAllEndlessDungeonSettlementBoardIds()
            select (Board: new LeaderboardQuery(boardId, seasonId), KeepsPlace: keepsPlace)).ToList();
        if (newGuid is not null)
        {
            var entries = await Task.WhenAll(left.Where(place => !place.KeepsPlace).Select(place => repository.FindEntryAsync(place.Board, PlayerGuid)));
            UnsentRuns.Bequeath(entries.OfType<LeaderboardEntry>(), newGuid);
        }

        await repository.LeaveAsync(left, PlayerGuid);
    }

    /// <summary>
    /// Brings the places up to what the account knows. A run may wait on another device, where it was cut off, and older versions left the
    /// place behind when a save moved to a login, and with it the prize. One look is enough, until the places are left.
    /// </summary>
    public async Task ReturnAsync(LeaderboardQuery board, string playerName)
    {
        if (_hasLooked)
            return;

        foreach (var seasonId in EndlessDungeonProgressSaveData.GetUnpaidSeasons())
            UnsentRuns.Keep(Rebuild(seasonId)); // without a look, which may fail: it has to be there before the season is paid

        try
        {
            if (EndlessDungeonProgressSaveData.GetPlayedSeasons().Contains(board.SeasonId))
            {
                var run = Rebuild(board.SeasonId);
                var place = await repository.FindEntryAsync(board, PlayerGuid);
                if (place is null || place.ClearedRunLevel < run.ClearedRunLevel)
                    UnsentRuns.Keep(run);
                else if (place.PlayerName != playerName) // it was changed without a line
                    await repository.UpdatePlayerNameAsync(board, PlayerGuid, playerName);
            }

            _hasLooked = true;
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning("The player's place can't be looked for: " + failure.Message);
        }
    }

    private static LeaderboardSubmission Rebuild(string seasonId) => new()
    {
        SeasonId = seasonId,
        EndlessRunLevel = EndlessDungeonProgressSaveData.GetSeasonSave(seasonId).HighestClearedRunLevel + 1,
        CompletedAtUnix = Math.Min( // within its season, for two runs of the same second count as one
            LeaderboardConstants.GetCurrentUnixTimeSeconds(),
            GameTimeUtlity.ToUnixSeconds(LeaderboardConstants.FindSeasonEndDateUtc(seasonId) ?? DateTime.MaxValue) - 1),
    };
}
