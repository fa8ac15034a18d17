using System.Diagnostics;
using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>The entries of the boards, in the database.</summary>
public sealed class FirebaseRealtimeLeaderboardRepository : ILeaderboardRepository
{
    /// <summary>A write that is given up may still arrive. All writes of the boards can come twice without harm.</summary>
    internal const float TimeoutSeconds = 6f;

    private const float FullScanTimeoutSeconds = 20f;
    private const int EntriesAtOnce = 1000; // a database may refuse more
    private const string TelemetryPrefix = "[LeaderboardRepositoryTelemetry]";

    private int _readOperationCount;
    private int _readEntryCount;
    private long _readTotalLatencyMs;
    private int _indexedTopReadCount;
    private int _fallbackTopReadCount;

    public Task SubmitAsync(LeaderboardSubmission submission)
    {
        var entry = JsonFormat.Records.Read<LeaderboardEntry>(JsonFormat.Records.ToNode(submission))!; // a copy, for another thread
        var board = new LeaderboardQuery(entry.BoardId, entry.SeasonId);
        return GetEntriesReference(board).Child(entry.PlayerGuid).TransactAsync(KeepBetter).Within(TimeoutSeconds, "submit the run");

        Transaction KeepBetter(DatabaseSnapshot node) =>
            ParseEntry(node) is { } stored && LeaderboardRankingUtility.CompareSubmissionAgainstEntry(entry, stored) < 1
                ? Transaction.Abort
                : Commit(entry);
    }

    public Task UpdatePlayerNameAsync(LeaderboardQuery board, string playerGuid, string playerName)
    {
        return GetEntriesReference(board).Child(playerGuid).TransactAsync(Rename).Within(TimeoutSeconds, "rename the entry");

        Transaction Rename(DatabaseSnapshot node)
        {
            if (ParseEntry(node) is not { } entry || entry.PlayerName == playerName)
                return Transaction.Abort;

            entry.PlayerName = playerName;
            return Commit(entry);
        }
    }

    public async Task<LeaderboardEntry?> FindEntryAsync(LeaderboardQuery board, string playerGuid) =>
        ParseEntry(await GetEntriesReference(board).Child(playerGuid).ReadAsync().Within(TimeoutSeconds, "look for an entry"));

    public Task LeaveAsync(IEnumerable<(LeaderboardQuery Board, bool KeepsPlace)> boards, string playerGuid) => PublicPlaces.ChangeAsync(
        from left in boards
        let place = $"{PathOf(left.Board)}/entries/{playerGuid}"
        select left.KeepsPlace ? KeyValuePair.Create<string, object?>(place + "/PlayerName", "") : new(place, null));

    /// <summary>Reads only the best where the database says that every entry has a rank key, and the whole board otherwise.</summary>
    public async Task<IReadOnlyList<LeaderboardEntry>> GetTopAsync(LeaderboardQuery query)
    {
        if (query.Limit < int.MaxValue && await IsRankKeyBackfillCompleteAsync(query) && await GetTopEntriesByRankKeyAsync(query) is { } top)
            return top;

        _fallbackTopReadCount++;
        return [.. (await GetRankedEntriesAsync(query, "top_full_scan")).Take(query.Limit)];
    }

    public Task<IReadOnlyList<string>> ClearAsync(LeaderboardQuery board, IReadOnlyList<LeaderboardEntry> top) =>
        PublicPlaces.ClearAsync(GetEntriesReference(board), top.Where(entry => entry.PlayerName.Length > 0).Select(entry => entry.PlayerGuid));

    public async Task<LeaderboardEntry?> GetPlayerEntryAsync(LeaderboardQuery query, string playerGuid) =>
        (await GetRankedEntriesAsync(query, "full_scan")).Find(entry => entry.PlayerGuid == playerGuid);

    public async Task<IReadOnlyList<LeaderboardEntry>> GetEntriesAroundPlayerAsync(LeaderboardQuery query, string playerGuid, int radius)
    {
        var ranking = await GetRankedEntriesAsync(query, "full_scan");
        var (place, reach) = (ranking.FindIndex(entry => entry.PlayerGuid == playerGuid), Math.Clamp(radius, 0, ranking.Count));
        return place < 0 ? [] : [.. ranking.Skip(place - reach).Take(2 * reach + 1)];
    }

    private static string PathOf(LeaderboardQuery query) => $"leaderboards/{query.BoardId}/{query.SeasonId}";

    private static DatabaseReference GetSeasonReference(LeaderboardQuery query) => HostedServices.Database.Root().Child(PathOf(query));

    private static DatabaseReference GetEntriesReference(LeaderboardQuery query) => GetSeasonReference(query).Child("entries");

    private static Transaction Commit(LeaderboardEntry entry)
    {
        LeaderboardRankingUtility.BackfillEntry(entry);
        return Transaction.Commit(JsonFormat.Records.ToNode(entry));
    }

    /// <returns>Null where there is none, or where it can't be read: one bad row must not fail the board.</returns>
    private static LeaderboardEntry? ParseEntry(DatabaseSnapshot node)
    {
        try
        {
            var entry = JsonFormat.Records.Read<LeaderboardEntry>(node.RawJson);
            entry?.PlayerGuid = node.Key;
            return entry;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static DatabaseQuery BestFrom(string rankKey, int limit) => new("RankKey") { StartAt = rankKey, LimitToFirst = limit };

    /// <returns>Also the rank key from which on the next part begins; null after the last.</returns>
    private static async Task<(List<LeaderboardEntry> Entries, string? Next)> ParseAsync(Task<DatabaseSnapshot> read, int? limit)
    {
        SameThread.FromHere(); // hundreds of heroes take longer than a frame
        var board = await read;
        var lastKey = board.Children.Select(static entry => entry.Child("RankKey").Value as string).Max(StringComparer.Ordinal);
        return ([.. board.Children.Select(ParseEntry).OfType<LeaderboardEntry>()], board.ChildCount == limit ? lastKey + ' ' : null);
    }

    private static async Task<bool> IsRankKeyBackfillCompleteAsync(LeaderboardQuery query)
    {
        try
        {
            var flag = await GetSeasonReference(query).Child("meta/rankKeyBackfillComplete").ReadAsync().Within(TimeoutSeconds, "read the flag");
            return flag.Value switch
            {
                true or (long and not 0L) or double => true,
                string text => bool.TryParse(text, out var isSet) ? isSet : long.TryParse(text, out var number) && number != 0,
                _ => false,
            };
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning($"{TelemetryPrefix} Failed to resolve rank-key metadata. {query}, error={failure.Message}");
            return false;
        }
    }

    /// <returns>Null when they may not be all: entries without a key are not in the index.</returns>
    private async Task<List<LeaderboardEntry>?> GetTopEntriesByRankKeyAsync(LeaderboardQuery query)
    {
        _indexedTopReadCount++;
        try
        {
            var top = LeaderboardRankingUtility.RankEntries((await ReadAsync(query, "top_rankkey", BestFrom("0", query.Limit))).Entries);
            if (top.Count >= query.Limit)
                return top;

            Log.Warning(top.Count == 0
                ? $"{TelemetryPrefix} Indexed top query returned 0 entries. Falling back to full scan. {query}, limit={query.Limit}"
                : $"{TelemetryPrefix} Indexed top query returned partial result. Falling back to full scan for safety. {query}, "
                    + $"expected={query.Limit}, actual={top.Count}");
        }
        catch (Exception failure) when (failure is DatabaseException or TimeoutException)
        {
            Log.Warning($"{TelemetryPrefix} Indexed top query failed. Falling back to full scan. {query}, "
                + $"limit={query.Limit}, error={failure.Message}");
        }

        return null;
    }

    /// <summary>All at once, or part by part where that is too much for one answer.</summary>
    private async Task<List<LeaderboardEntry>> GetRankedEntriesAsync(LeaderboardQuery query, string operationName)
    {
        var board = new List<LeaderboardEntry>();
        try
        {
            board = (await ReadAsync(query, operationName)).Entries;
        }
        catch (DatabaseException refusal) when (refusal.IsTooLarge)
        {
            for (var next = "0"; next is not null;)
            {
                (var part, next) = await ReadAsync(query, operationName, BestFrom(next, EntriesAtOnce));
                board.AddRange(part);
            }
        }

        return LeaderboardRankingUtility.RankEntries(board);
    }

    private async Task<(List<LeaderboardEntry> Entries, string? Next)> ReadAsync(LeaderboardQuery query, string operationName, DatabaseQuery? only = null)
    {
        var watch = Stopwatch.StartNew();
        var part = await ParseAsync(GetEntriesReference(query).ReadAsync(only), only?.LimitToFirst).Within(FullScanTimeoutSeconds, "read the board");
        TrackReadTelemetry(operationName, watch.ElapsedMilliseconds, part.Entries.Count);
        return part;
    }

    private void TrackReadTelemetry(string operationName, long durationMs, int entriesRead)
    {
        _readOperationCount++;
        _readEntryCount += entriesRead;
        _readTotalLatencyMs += durationMs;
        Log.Info($"{TelemetryPrefix} operation={operationName}, durationMs={durationMs}, entriesRead={entriesRead}, "
            + $"totalReadCount={_readOperationCount}, totalEntriesRead={_readEntryCount}, "
            + $"avgReadMs={(float)_readTotalLatencyMs / _readOperationCount:F1}, "
            + $"indexedTopReads={_indexedTopReadCount}, fallbackTopReads={_fallbackTopReadCount}");
    }
}
