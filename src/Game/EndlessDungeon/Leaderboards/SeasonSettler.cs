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
        var runningSince = LeaderboardConstants.GetSeasonStartDateUtc(await seasonRepository.ReadServerTimeAsync());
        _wrongSeason = runningSince == endedAt ? null // else this device's clock is in another season, and must not close one
            : (LeaderboardConstants.BuildSeasonId(endedAt), LeaderboardConstants.BuildSeasonId(runningSince));
        if (_wrongSeason is null)
            await sendLateRuns();
    }

    private async Task SettleSeasonAsync(string seasonId)
    {
        foreach (var boardId in LeaderboardConstants.GetAllEndlessDungeonSettlementBoardIds())
            await SettleBoardAsync(boardId, seasonId);
        EndlessDungeonProgressSaveData.SetPaid(seasonId, true);
    }

    /// <summary>
    /// Anybody can write that a season is settled, and pay nobody. So each game looks after its own player, and who gets no letter
    /// from here has deleted the account, or will see to it.
    /// </summary>
    private async Task SettleBoardAsync(string boardId, string seasonId)
    {
        if (LeaderboardRewardTierData.GetRewardTiers(boardId) is not { Count: > 0 } tiers)
            return;

        var (player, query) = (SaveHandler.UserGuid, new LeaderboardQuery(boardId, seasonId, tiers.Max(tier => tier.LastRank)));
        var isSettled = await seasonRepository.SettlementExistsAsync(boardId, seasonId);
        var isPaid = EndlessDungeonProgressSaveData.IsPaidSeason(seasonId) || await repository.FindEntryAsync(query, player) is null;
        if (isSettled && isPaid)
            return;

        var settledAt = LeaderboardConstants.GetCurrentUnixTimeSeconds();
        var ranking = isSettled && await repository.GetPlayerEntryAsync(query, player) is { } alone ? [alone] : await repository.GetTopAsync(query);
        var letters = (
            from entry in ranking
            let tier = tiers.Find(tier => tier.MatchesRank(entry.Rank))
            where !string.IsNullOrWhiteSpace(tier?.RewardItems)
            select (entry.PlayerGuid, Mail: BuildRewardMail(boardId, seasonId, entry, tier, settledAt))).ToList();

        var awarded = 0;
        if (!isPaid && letters.Find(letter => letter.PlayerGuid == player).Mail is { } own && await TrySendOwnAsync(own, tiers))
            awarded++;
        if (isSettled)
            return;

        foreach (var some in letters.Where(letter => letter.PlayerGuid != player).Chunk(LettersAtOnce))
            awarded += await SendAsync(some);
        await seasonRepository.UpsertSettlementAsync(new(seasonId, boardId, settledAt, awarded, tiers.Count, player));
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

    /// <summary>Takes the place of a letter that promises less: one for an earlier run, or a stranger's.</summary>
    private async Task<bool> TrySendOwnAsync(MailSaveData mail, List<LeaderboardRewardTierData> tiers)
    {
        await SaveHandler.ReloadDataAsync<MailSaveData>();
        MailSaveData.NotifyMailboxChanged(); // another player's game may have been first
        var sameSeason = mail.KEY[..^SaveHandler.UserGuid.Length]; // the letter may be from before the save moved to another login
        var stored = SaveHandler.GetAll<MailSaveData>().Find(letter => letter.KEY.StartsWith(sameSeason, StringComparison.Ordinal));
        if (stored is not null && (stored.IsEffectivelyClaimed() || IsAsGood(stored)))
            return false;

        mail.KEY = stored?.KEY ?? mail.KEY;
        return await seasonRepository.SendMailAsync(SaveHandler.UserGuid, mail);

        bool IsAsGood(MailSaveData letter) =>
            letter.IsActive(mail.CreatedAtUnix) && letter.RewardRank <= mail.RewardRank
            && tiers.Find(tier => tier.MatchesRank(letter.RewardRank))?.RewardItems == letter.RewardItems;
    }

    private static string BuildMailKey(string boardId, string seasonId, string player) =>
        $"leaderboard_{boardId.Replace(':', '_')}_{seasonId.Replace(':', '_')}_{player}";
}
