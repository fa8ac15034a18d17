namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>The last answers of the database. To read a board is to read all of it, so each is good for a quarter of an hour.</summary>
internal sealed class LeaderboardCache(ILeaderboardRepository repository, LeaderboardServiceTelemetry telemetry)
{
    private const string LogPrefix = LeaderboardService.LogPrefix;

    private TopEntriesCache? _top;
    private PlayerEntryCache? _player;

    private static long Now => LeaderboardConstants.GetCurrentUnixTimeSeconds();

    public async Task<IReadOnlyList<LeaderboardEntry>> GetTopAsync(LeaderboardQuery query)
    {
        if (_top is { } cached && cached.Query == query && IsCacheFresh(cached.CachedAtUnix))
        {
            telemetry.Top.CacheHits++;
            telemetry.LogTelemetry("top_cache_hit", $"limit={query.Limit}, count={cached.Entries.Count}");
            Log.Info($"{LogPrefix} Top entries cache hit. {query}, limit={query.Limit}, count={cached.Entries.Count}");
            return cached.Entries;
        }

        telemetry.Top.CacheMisses++;
        telemetry.LogTelemetry("top_cache_miss", $"limit={query.Limit}");
        Log.Info($"{LogPrefix} Top entries cache miss. Fetching from repository. {query}, limit={query.Limit}");
        var (entries, durationMs) = await telemetry.Top.MeasureAsync(() => repository.GetTopAsync(query));
        telemetry.LogTelemetry("top_fetch", $"durationMs={durationMs}, count={entries.Count}");
        _top = new TopEntriesCache(query, Now, entries);
        return entries;
    }

    public async Task<LeaderboardEntry?> GetPlayerEntryAsync(LeaderboardQuery query, string playerGuid)
    {
        if (_player is { } cached && (cached.Query, cached.PlayerGuid) == (query, playerGuid) && IsCacheFresh(cached.CachedAtUnix))
        {
            var rank = cached.Entry is null ? "unranked" : $"{cached.Entry.Rank}";
            telemetry.Player.CacheHits++;
            telemetry.LogTelemetry("player_cache_hit", "rank=" + rank);
            Log.Info($"{LogPrefix} Player rank cache hit. player={playerGuid}, {query}, rank={rank}");
            return cached.Entry;
        }

        telemetry.Player.CacheMisses++;
        telemetry.LogTelemetry("player_cache_miss", "player=" + playerGuid);
        Log.Info($"{LogPrefix} Player rank cache miss. Fetching from repository. player={playerGuid}, {query}");
        var (entry, durationMs) = await telemetry.Player.MeasureAsync(() => repository.GetPlayerEntryAsync(query, playerGuid));
        telemetry.LogTelemetry("player_fetch", $"durationMs={durationMs}, found={entry is not null}");
        _player = new PlayerEntryCache(query, playerGuid, Now, entry);
        return entry;
    }

    /// <summary>Drops the answers that a write of this player has made stale.</summary>
    public void InvalidateCachedQueries(LeaderboardQuery board, string playerGuid)
    {
        var dropsTop = _top is not null && _top.Query.IsSameBoard(board);
        var dropsPlayer = _player is not null && _player.Query.IsSameBoard(board) && _player.PlayerGuid == playerGuid;
        if (dropsTop)
            _top = null;
        if (dropsPlayer)
            _player = null;
        if (dropsTop || dropsPlayer)
            Log.Info($"{LogPrefix} Invalidated cache. {board}, player={playerGuid}, top={dropsTop}, playerRank={dropsPlayer}");
    }

    public void DropPlayer()
    {
        _player = null;
        Log.Info($"{LogPrefix} Invalidated player rank cache only.");
    }

    public void DropAll()
    {
        (_top, _player) = (null, null);
        Log.Info($"{LogPrefix} Invalidated full board cache.");
    }

    private static bool IsCacheFresh(long cachedAtUnix) => Now - cachedAtUnix is >= 0 and < LeaderboardConstants.FetchCooldownSeconds;

    private sealed record TopEntriesCache(LeaderboardQuery Query, long CachedAtUnix, IReadOnlyList<LeaderboardEntry> Entries);

    /// <param name="Entry">Null for a player who is not ranked, which is worth keeping too.</param>
    private sealed record PlayerEntryCache(LeaderboardQuery Query, string PlayerGuid, long CachedAtUnix, LeaderboardEntry? Entry);
}
