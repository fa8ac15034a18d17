namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>One season of one board, and how many of its best are wanted.</summary>
public sealed record LeaderboardQuery(string BoardId, string SeasonId, int Limit = 20)
{
    public bool IsSameBoard(LeaderboardQuery other) => BoardId == other.BoardId && SeasonId == other.SeasonId;

    /// <summary>As log lines name it.</summary>
    public override string ToString() => $"board={BoardId}, season={SeasonId}";
}
