using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>
/// Pays the last season, and those before it that the player took part in. No server does that: the first game that starts or
/// uses a board afterwards writes everybody's mail, and then the record that it is done. A game that is cut off in between
/// leaves the rest to the next.
/// </summary>
/// <param name="sendLateRuns">Comes first: a run that was cut off counts for its season's prizes.</param>
internal sealed class SeasonSettler(ILeaderboardRepository repository, ILeaderboardSeasonRepository seasonRepository, Func<Task> sendLateRuns)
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

    /// <summary>Whether a run's season has ended, by the clocks of both. One that ran by a wrong clock counts for the running season.</summary>
    public bool IsOver(LeaderboardSubmission run) =>
        run.SeasonId.Length > 0 && string.CompareOrdinal(run.SeasonId, RunningSeasonId) < 0
        && string.CompareOrdinal(run.SeasonId, LeaderboardConstants.GetCurrentSeasonId()) < 0;

    public static MailSaveData BuildRewardMail(
        string boardId, string seasonId, LeaderboardEntry entry, LeaderboardRewardTierData rewardTier, long settledAtUnix) =>
        rewardTier.CreateMail(BuildMailKey(boardId, seasonId, entry.PlayerGuid), entry.Rank, settledAtUnix);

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
            await sendLateRuns();
            var played = EndlessDungeonProgressSaveData.GetUnpaidSeasons();
            foreach (var season in played.Append(seasonId).Distinct())
            {
                foreach (var boardId in LeaderboardConstants.GetAllEndlessDungeonSettlementBoardIds())
                    await SettleBoardAsync(boardId, season);
            }

            played.ForEach(EndlessDungeonProgressSaveData.SetToPaid);
            _lastSettledSeasonId = seasonId;
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning("Leaderboard season settlement failed: " + failure.Message);
        }
    }

    private async Task SettleBoardAsync(string boardId, string seasonId)
    {
        if (LeaderboardRewardTierData.GetRewardTiers(boardId) is not { Count: > 0 } tiers)
            return;

        var query = new LeaderboardQuery(boardId, seasonId, tiers.Max(tier => tier.LastRank));
        if (await seasonRepository.SettlementExistsAsync(boardId, seasonId))
        {
            await EnsureOwnPrizeAsync(query, tiers);
            return;
        }

        var ranking = await repository.GetTopAsync(query);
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

    /// <summary>Anybody can write that a season is settled, and pay nobody. So each game looks after its own player.</summary>
    private async Task EnsureOwnPrizeAsync(LeaderboardQuery query, List<LeaderboardRewardTierData> tiers)
    {
        var player = SaveHandler.UserGuid;
        if (!await seasonRepository.EntryExistsAsync(query.BoardId, query.SeasonId, player)
            || await seasonRepository.MailExistsAsync(player, BuildMailKey(query.BoardId, query.SeasonId, player))
            || await repository.GetPlayerEntryAsync(query, player) is not { } own // which reads the whole board
            || tiers.Find(tier => tier.MatchesRank(own.Rank)) is not { } tier || string.IsNullOrWhiteSpace(tier.RewardItems))
            return;

        var mail = BuildRewardMail(query.BoardId, query.SeasonId, own, tier, LeaderboardConstants.GetCurrentUnixTimeSeconds());
        await seasonRepository.SendMailAsync(player, mail);
    }

    private static string BuildMailKey(string boardId, string seasonId, string player) =>
        $"leaderboard_{boardId.Replace(':', '_')}_{seasonId.Replace(':', '_')}_{player}";
}
