using System.Diagnostics.CodeAnalysis;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>Where the run comes from that is sent to a board.</summary>
public interface ILeaderboardScoreSource
{
    /// <summary>The first call ends the run. Later ones give the same record, until it is completed.</summary>
    bool TryBuildSubmission([NotNullWhen(true)] out LeaderboardSubmission? submission);

    /// <summary>The board holds this run or a better one, or has no use for it.</summary>
    void CompleteSubmission(LeaderboardSubmission submission);
}
