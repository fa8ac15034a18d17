namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>Where the boards' entries are kept. It caches nothing and tries nothing again: failures are the caller's.</summary>
public interface ILeaderboardRepository
{
    /// <summary>Stores a run, unless the player's stored one is as good. That is a success too.</summary>
    Task SubmitAsync(LeaderboardSubmission submission);

    /// <summary>A player without an entry gets none.</summary>
    Task UpdatePlayerNameAsync(LeaderboardQuery board, string playerGuid, string playerName);

    /// <summary>Without its rank, which takes the whole board.</summary>
    Task<LeaderboardEntry?> FindEntryAsync(LeaderboardQuery board, string playerGuid);

    /// <summary>Takes a player's name out of some boards, and the whole place out of others.</summary>
    Task LeaveAsync(IEnumerable<(LeaderboardQuery Board, bool KeepsPlace)> boards, string playerGuid);

    Task<IReadOnlyList<LeaderboardEntry>> GetTopAsync(LeaderboardQuery query);

    /// <summary>Removes the first places whose players have gone, which takes a request for each place.</summary>
    /// <returns>Whose places they were.</returns>
    Task<IReadOnlyList<string>> ClearAsync(LeaderboardQuery board, IReadOnlyList<LeaderboardEntry> top);

    /// <returns>Null for a player who is not ranked.</returns>
    Task<LeaderboardEntry?> GetPlayerEntryAsync(LeaderboardQuery query, string playerGuid);

    /// <summary>Twice the radius and one. Near the top they begin with the first, and near the bottom they are fewer.</summary>
    Task<IReadOnlyList<LeaderboardEntry>> GetEntriesAroundPlayerAsync(LeaderboardQuery query, string playerGuid, int radius);
}
