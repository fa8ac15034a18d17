using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>
/// Pays the last season. No server does that: the first game that uses a board afterwards writes everybody's mail, and then
/// the record that it is done. A game that is cut off in between leaves the rest to the next.
/// </summary>
internal sealed class SeasonSettler(ILeaderboardRepository repository, ILeaderboardSeasonRepository seasonRepository)
{
    private Task _settlementTask = Task.CompletedTask;
    private string? _lastSettledSeasonId;
    private (string OnDevice, string InDatabase)? _wrongSeason;

    /// <summary>The season of the game's clock, unless the last attempt has found that the database is in another.</summary>
    public string RunningSeasonId
    {
        get
        {
            var season = LeaderboardConstants.GetCurrentSeasonId();
            return _wrongSeason is { } wrong && wrong.OnDevice == season ? wrong.InDatabase : season;
        }
    }

    public static MailSaveData BuildRewardMail(
        string boardId, string seasonId, LeaderboardEntry entry, LeaderboardRewardTierData rewardTier, long settledAtUnix) =>
        rewardTier.CreateMail($"leaderboard_{boardId.Replace(':', '_')}_{seasonId.Replace(':', '_')}_{entry.PlayerGuid}", entry.Rank, settledAtUnix);

    /// <summary>Ends well whatever the database does. Callers share one attempt, and the next call after a failure makes another.</summary>
    public Task EnsurePreviousSeasonSettledAsync()
    {
        var previous = LeaderboardConstants.GetPreviousSeasonId();
        if (previous != _lastSettledSeasonId && _settlementTask.IsCompleted)
            _settlementTask = EnsurePreviousSeasonSettledCoreAsync(previous, endedAt: LeaderboardConstants.GetCurrentSeasonStartDateUtc());
        return _settlementTask;
    }

    private async Task EnsurePreviousSeasonSettledCoreAsync(string seasonId, DateTime endedAt)
    {
        try
        {
            var runningSince = LeaderboardConstants.GetSeasonStartDateUtc(await seasonRepository.ReadServerTimeAsync());
            if (runningSince != endedAt) // this device's clock is in another season, and must not close one
            {
                _wrongSeason = (LeaderboardConstants.BuildSeasonId(endedAt), LeaderboardConstants.BuildSeasonId(runningSince));
                return;
            }

            _wrongSeason = null;
            foreach (var boardId in LeaderboardConstants.GetAllEndlessDungeonSettlementBoardIds())
                await SettleBoardAsync(boardId, seasonId);
            _lastSettledSeasonId = seasonId;
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning("Leaderboard season settlement failed: " + failure.Message);
        }
    }

    private async Task SettleBoardAsync(string boardId, string seasonId)
    {
        if (await seasonRepository.SettlementExistsAsync(boardId, seasonId)
            || LeaderboardRewardTierData.GetRewardTiers(boardId) is not { Count: > 0 } tiers)
            return;

        var limit = tiers.Max(tier => tier.LastRank);
        var ranking = await repository.GetTopAsync(new LeaderboardQuery(boardId, seasonId, limit));
        var (settledAt, awarded) = (LeaderboardConstants.GetCurrentUnixTimeSeconds(), 0);
        var (hasReachedOthers, wasRefused) = (false, false);
        foreach (var entry in ranking)
        {
            if (tiers.Find(tier => tier.MatchesRank(entry.Rank)) is not { } tier || string.IsNullOrWhiteSpace(tier.RewardItems))
                continue;

            var mail = BuildRewardMail(boardId, seasonId, entry, tier, settledAt);
            var isNew = await seasonRepository.SendMailAsync(entry.PlayerGuid, mail);
            if (isNew)
                awarded++;
            if (entry.PlayerGuid == SaveHandler.UserGuid)
                continue; // no measure: the own mailbox takes anything

            if (isNew || await seasonRepository.MailExistsAsync(entry.PlayerGuid, mail.KEY))
                hasReachedOthers = true;
            else
                wasRefused = true;
        }

        // One who was not reached has deleted the account. Where nobody was, the database takes no mail from this game.
        if (wasRefused && !hasReachedOthers)
            throw new DatabaseException(DatabaseError.PermissionDenied, "No other player's mail was accepted.");
        await seasonRepository.UpsertSettlementAsync(new(seasonId, boardId, settledAt, awarded, tiers.Count, SaveHandler.UserGuid));
    }
}
