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
    private const int LettersAtOnce = 100; // a database may refuse more
    private const int ClockSlackSeconds = 3;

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
    public bool IsOver(LeaderboardSubmission run) => IsOver(run.SeasonId);

    public bool IsOver(string seasonId) =>
        seasonId.Length > 0 && string.CompareOrdinal(seasonId, RunningSeasonId) < 0
        && string.CompareOrdinal(seasonId, LeaderboardConstants.GetCurrentSeasonId()) < 0;

    public static MailSaveData BuildRewardMail(
        string boardId, string seasonId, LeaderboardEntry entry, LeaderboardRewardTierData rewardTier, long settledAtUnix) =>
        rewardTier.CreateMail(PrizeLetters.BuildKey(boardId, seasonId, entry.PlayerGuid), entry.Rank, settledAtUnix);

    /// <summary>Ends well whatever the database does. Callers share one attempt, and the next call after a failure makes another.</summary>
    public Task EnsurePreviousSeasonSettledAsync()
    {
        var previous = LeaderboardConstants.GetPreviousSeasonId();
        if (previous != _lastSettledSeasonId && _settlementTask.IsCompleted)
            _settlementTask = EnsurePreviousSeasonSettledCoreAsync(previous, endedAt: LeaderboardConstants.GetCurrentSeasonStartDateUtc());
        return _settlementTask;
    }

    /// <summary>A run of a season that is over has arrived, and may have earned a better prize.</summary>
    public void Reopen(string seasonId)
    {
        EndlessDungeonProgressSaveData.SetPaid(seasonId, false);
        _lastSettledSeasonId = null;
    }

    private async Task EnsurePreviousSeasonSettledCoreAsync(string previous, DateTime endedAt)
    {
        if (!await TryAsync(() => PrepareAsync(endedAt)) || _wrongSeason is not null)
            return;

        var isComplete = true;
        foreach (var season in EndlessDungeonProgressSaveData.GetUnpaidSeasons().Append(previous).Distinct())
            isComplete &= await TryAsync(() => SettleSeasonAsync(season)); // one that fails holds up no other
        if (isComplete)
            _lastSettledSeasonId = previous;
    }

    private static async Task<bool> TryAsync(Func<Task> step)
    {
        try
        {
            await step();
            return true;
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning("Leaderboard season settlement failed: " + failure.Message);
            return false;
        }
    }

    private async Task PrepareAsync(DateTime endedAt)
    {
        var serverTime = await seasonRepository.ReadServerTimeAsync();
        var runningSince = LeaderboardConstants.GetSeasonStartDateUtc(serverTime);
        _wrongSeason = runningSince == endedAt ? null // else this device's clock is in another season, and must not close one
            : (LeaderboardConstants.BuildSeasonId(endedAt), LeaderboardConstants.BuildSeasonId(runningSince));
        if (_wrongSeason is not null)
            return;

        if (serverTime - runningSince < TimeSpan.FromSeconds(ClockSlackSeconds)) // at the stroke of midnight the database may still refuse prizes
            await Time.RealDelay(ClockSlackSeconds);
        await sendLateRuns();
    }

    private async Task SettleSeasonAsync(string seasonId)
    {
        foreach (var boardId in LeaderboardConstants.GetAllEndlessDungeonSettlementBoardIds())
            await SettleBoardAsync(boardId, seasonId);
        if (EndlessDungeonProgressSaveData.SetPaid(seasonId, true))
            MailSaveData.NotifyMailboxChanged(); // which lists no prize before
    }

    /// <summary>
    /// Anybody can write that a season is settled, and pay nobody. So each game looks after its own player: for the letter first, then for the
    /// place, and at the whole board only when one of them is missing. Who gets no letter from here has deleted the account, or will see to it.
    /// </summary>
    private async Task SettleBoardAsync(string boardId, string seasonId)
    {
        if (LeaderboardRewardTierData.GetRewardTiers(boardId) is not { Count: > 0 } tiers)
            return;

        var (player, board) = (SaveHandler.UserGuid, new LeaderboardQuery(boardId, seasonId, tiers.Max(tier => tier.LastRank)));
        var prize = new OwnPrize(repository, seasonRepository, board, tiers);
        var isSettled = await seasonRepository.SettlementExistsAsync(boardId, seasonId);
        var unpaidPlace = prize.IsPaid || await prize.CheckLetterAsync() ? null : await repository.FindEntryAsync(board, player);
        if (isSettled && unpaidPlace is null)
            return;

        var settledAt = LeaderboardConstants.GetCurrentUnixTimeSeconds();
        var letters = (
            from entry in await ReadRankingAsync(board, unpaidPlace, clearsFirst: !isSettled)
            let tier = tiers.Find(tier => tier.MatchesRank(entry.Rank))
            where tier is { HasReward: true }
            select (entry.PlayerGuid, Mail: BuildRewardMail(boardId, seasonId, entry, tier, settledAt))).ToList();

        var own = unpaidPlace is null ? -1 : letters.FindIndex(letter => letter.PlayerGuid == player);
        if (own >= 0)
            await prize.SendAsync(letters[own].Mail.RewardRank);
        if (isSettled && await HasNextLetterAsync(letters, own))
            return;

        var awarded = own >= 0 ? 1 : 0;
        foreach (var some in letters.Where(letter => letter.PlayerGuid != player).Chunk(LettersAtOnce))
            awarded += await SendAsync(some);
        if (!isSettled)
            await seasonRepository.UpsertSettlementAsync(new(seasonId, boardId, settledAt, awarded, tiers.Count, player));
    }

    private async Task<IReadOnlyList<LeaderboardEntry>> ReadRankingAsync(LeaderboardQuery board, LeaderboardEntry? own, bool clearsFirst)
    {
        var ranking = await repository.GetTopAsync(board);
        if (clearsFirst && await repository.ClearAsync(board, ranking) is { Count: > 0 } gone)
            ranking = LeaderboardRankingUtility.RankEntries(ranking.Where(entry => !gone.Contains(entry.PlayerGuid)));
        return own is null || ranking.Any(entry => entry.PlayerGuid == own.PlayerGuid) ? ranking
            : LeaderboardRankingUtility.RankEntries([.. ranking, own]); // strangers hid it behind copies of its rank key, which older databases have taken
    }

    /// <summary>Where neither this player nor the next in the ranking had a letter, the season is settled only in name.</summary>
    private async Task<bool> HasNextLetterAsync(List<(string PlayerGuid, MailSaveData Mail)> letters, int own)
    {
        if (own < 0 || letters.Count < 2)
            return true;

        var (player, mail) = letters[own + 1 < letters.Count ? own + 1 : own - 1];
        return await seasonRepository.MailExistsAsync(player, mail.KEY);
    }

    /// <summary>One update for many, or a long board would take minutes. Where it is refused, its halves find out whose player has gone.</summary>
    /// <returns>How many have got theirs.</returns>
    private async Task<int> SendAsync((string PlayerGuid, MailSaveData Mail)[] letters)
    {
        if (await seasonRepository.SendMailsAsync(letters))
            return letters.Length;
        if (letters.Length == 1 || (await IsThereAsync(letters[0]) && await IsThereAsync(letters[^1]))) // another game has sent them, in the same order
            return 0;

        var half = letters.Length / 2;
        return await SendAsync(letters[..half]) + await SendAsync(letters[half..]);

        Task<bool> IsThereAsync((string PlayerGuid, MailSaveData Mail) letter) => seasonRepository.MailExistsAsync(letter.PlayerGuid, letter.Mail.KEY);
    }
}
