using Velmoor.Game.EndlessDungeon.Loadouts;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Game.Startup.Records;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>
/// The game's one way to the boards. Whatever it does, it first lets a running submission end and the last season be
/// settled. A failure of the database is logged, and never reaches the caller as an exception.
/// </summary>
public sealed class LeaderboardService
{
    internal const string LogPrefix = "[LeaderboardService]";

    private readonly ILeaderboardRepository _repository;
    private readonly LeaderboardServiceTelemetry _telemetry = new();
    private readonly ILeaderboardScoreSource _scoreSource;
    private readonly LeaderboardCache _cache;
    private readonly SeasonSettler _settler;
    private readonly OwnPlaces _places;
    private Task _activeSubmissionTask = Task.CompletedTask;
    private LeaderboardSubmission? _activeSubmission;

    /// <inheritdoc cref="SeasonSettler.RunningSeasonId"/>
    public string RunningSeasonId => _settler.RunningSeasonId;

    private static string PlayerGuid => SaveHandler.UserGuid;
    private static string PlayerName =>
        PlayerSaveData.GetPlayerSaveData()?.playerName is { } name && !string.IsNullOrWhiteSpace(name) ? name : PlayerGuid;

    public LeaderboardService(ILeaderboardRepository repository, ILeaderboardSeasonRepository seasonRepository, ILeaderboardScoreSource scoreSource)
    {
        _repository = repository;
        _scoreSource = scoreSource;
        _cache = new LeaderboardCache(repository, _telemetry);
        _settler = new SeasonSettler(repository, seasonRepository, SendLateRunsAsync);
        _places = new OwnPlaces(repository, _settler);
    }

    /// <summary>Ends the run and sends it. After a failure the run stays pending, and the next call sends the same record.</summary>
    public Task SubmitCurrentRunAsync() => _scoreSource.TryBuildSubmission(out var submission) ? Enqueue(submission) : Task.CompletedTask;

    /// <summary>Sends the runs that could not be sent when they ended, if there are any.</summary>
    public Task SubmitUnsentRunAsync() =>
        _activeSubmissionTask.IsCompleted && UnsentRuns.Load() is [var unsent, ..] ? Enqueue(unsent) : Task.CompletedTask;

    /// <summary>What the last game, or a broken line, has left undone, and the prizes of the player's seasons that are over.</summary>
    public async Task CatchUpAsync()
    {
        await _places.ReturnAsync(GetCurrentBoard(), PlayerName);
        await SubmitUnsentRunAsync();
        if (EndlessDungeonLeaderboardBracketSaveData.GetStoredBestLevel() > 0 || EndlessDungeonProgressSaveData.GetUnpaidSeasons().Count > 0)
            await EnsurePreviousSeasonSettledAsync();
    }

    /// <summary>Entries of earlier seasons keep the old name.</summary>
    public Task SyncCurrentPlayerNameAsync() => AskAsync("Leaderboard player name sync failed", async () =>
    {
        var board = GetCurrentBoard();
        await _repository.UpdatePlayerNameAsync(board, PlayerGuid, PlayerName);
        _cache.InvalidateCachedQueries(board, PlayerGuid);
        return true;
    });

    /// <inheritdoc cref="OwnPlaces.LeaveAsync"/>
    public async Task LeaveAsync(string? newGuid)
    {
        await Task.WhenAny(_activeSubmissionTask); // or it would bring an entry back
        await _places.LeaveAsync(newGuid);
    }

    /// <returns>Null when the board could not be read.</returns>
    public Task<IReadOnlyList<LeaderboardEntry>?> GetTopEntriesAsync(int limit) =>
        AskAsync("Leaderboard top fetch failed", () => _cache.GetTopAsync(GetCurrentBoard(limit)));

    /// <summary>Removes the places of players who have gone, for the next look at the board.</summary>
    public async Task ClearAsync(IReadOnlyList<LeaderboardEntry> top)
    {
        if (PublicPlaces.TakeTurnToClear("board") && await _repository.ClearAsync(GetCurrentBoard(), top) is { Count: > 0 })
            _cache.DropAll();
    }

    /// <returns>Null for a player who is not ranked, and when the board could not be read.</returns>
    public Task<LeaderboardEntry?> GetCurrentPlayerEntryAsync() =>
        AskAsync("Leaderboard player fetch failed", () => _cache.GetPlayerEntryAsync(GetCurrentBoard(), PlayerGuid));

    /// <returns>Null when the board could not be read.</returns>
    public Task<IReadOnlyList<LeaderboardEntry>?> GetEntriesAroundCurrentPlayerAsync(int radius) =>
        AskAsync("Leaderboard nearby fetch failed", () => _repository.GetEntriesAroundPlayerAsync(GetCurrentBoard(), PlayerGuid, radius));

    public void InvalidateCurrentPlayerEntryCache() => _cache.DropPlayer();

    public void InvalidateCurrentBoardCache() => _cache.DropAll();

    public Task EnsurePreviousSeasonSettledAsync() => _settler.EnsurePreviousSeasonSettledAsync();

    private LeaderboardQuery GetCurrentBoard(int limit = LeaderboardConstants.DefaultTopLimit) =>
        new(LeaderboardConstants.GetCurrentEndlessDungeonBoardId(), _settler.RunningSeasonId, Math.Max(1, limit));

    private async Task<T?> AskAsync<T>(string warning, Func<Task<T>> ask)
    {
        await Task.WhenAny(_activeSubmissionTask); // its failure is its caller's
        await EnsurePreviousSeasonSettledAsync();
        try
        {
            return await ask();
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning($"{warning}: {failure.Message}");
            return default;
        }
    }

    /// <summary>Callers with the same run share one submission. Another run waits its turn.</summary>
    private Task Enqueue(LeaderboardSubmission submission)
    {
        if (_activeSubmissionTask.IsCompleted || _activeSubmission != submission)
            (_activeSubmission, _activeSubmissionTask) = (submission, SubmitAfterAsync(_activeSubmissionTask, submission));
        return _activeSubmissionTask;
    }

    private async Task SubmitAfterAsync(Task earlier, LeaderboardSubmission submission)
    {
        await Task.WhenAny(earlier);
        await TrySubmitAsync(submission);
        foreach (var other in UnsentRuns.Load().Where(run => run.StartedAtUnix != submission.StartedAtUnix)) // one that is refused holds up no other
            await TrySubmitAsync(other);
    }

    private async Task SendLateRunsAsync()
    {
        foreach (var run in UnsentRuns.Load().Where(_settler.IsOver))
        {
            try
            {
                await SendAsync(run, GetBoardOf(run));
                UnsentRuns.Confirm(run);
            }
            catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
            {
                Log.Warning($"{LogPrefix} The run of {run.SeasonId} was refused, and is kept."); // the prizes don't wait for it
            }
        }
    }

    /// <summary>A run counts for its own season, also when that is over.</summary>
    private LeaderboardQuery GetBoardOf(LeaderboardSubmission run) =>
        _settler.IsOver(run) ? GetCurrentBoard() with { SeasonId = run.SeasonId } : GetCurrentBoard();

    private async Task SendAsync(LeaderboardSubmission run, LeaderboardQuery board)
    {
        (run.BoardId, run.SeasonId) = (board.BoardId, board.SeasonId);
        (run.PlayerGuid, run.PlayerName) = (PlayerGuid, PlayerName);
        run.LoadoutSnapshot ??= LeaderboardLoadoutSnapshot.CaptureCurrent();
        EndlessDungeonLeaderboardBracketSaveData.GetCurrentSeasonSave().RegisterHistoricalBest(run.ClearedRunLevel);
        EndlessDungeonProgressSaveData.GetSeasonSave(run.SeasonId).SetHighestClearedRunLevel(run.ClearedRunLevel); // the game may have ended before that was stored
        await _repository.SubmitAsync(run);
        if (_settler.IsOver(run))
            _settler.Reopen(run.SeasonId);
    }

    private async Task TrySubmitAsync(LeaderboardSubmission submission)
    {
        var isEligible = LeaderboardRankingUtility.IsEligibleForLeaderboard(submission);
        if (isEligible)
            await EnsurePreviousSeasonSettledAsync(); // first: it finds out which season is running

        var board = GetBoardOf(submission);
        var summary = $"{board}, endlessRun={submission.EndlessRunLevel}, cleared={submission.ClearedRunLevel}";
        if (!isEligible)
        {
            _scoreSource.CompleteSubmission(submission);
            Log.Info($"{LogPrefix} Skipped ineligible submission. {summary}");
            return;
        }

        if (!UnsentRuns.Contains(submission)) // it belongs to a season that has just been settled, and counted there
        {
            _scoreSource.CompleteSubmission(submission);
            return;
        }

        try
        {
            await SendAsync(submission, board);
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            _telemetry.LogSubmission(isSuccess: false, $"player={PlayerGuid}, error={failure.Message}");
            Log.Warning($"Leaderboard submit failed. player={PlayerGuid}, {summary}, error={failure.Message}");
            return;
        }

        _telemetry.LogSubmission(isSuccess: true, $"player={PlayerGuid}, cleared={submission.ClearedRunLevel}");
        Log.Info($"{LogPrefix} Submitted run. player={PlayerGuid}, {summary}");
        _cache.InvalidateCachedQueries(board, PlayerGuid);
        _scoreSource.CompleteSubmission(submission);
        await EnsurePreviousSeasonSettledAsync(); // again, for a late run may have earned a better prize
    }
}
