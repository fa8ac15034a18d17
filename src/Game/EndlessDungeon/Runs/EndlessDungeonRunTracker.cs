using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>Holds the current run. At its end it writes the record for the board once, and keeps it until the board has it.</summary>
public sealed class EndlessDungeonRunTracker : ILeaderboardScoreSource
{
    private LeaderboardSubmission? _pending;

    public EndlessDungeonRunState CurrentRunState { get; private set; } = new();
    public bool HasActiveRun => CurrentRunState.IsRunActive;

    /// <summary>The run goes on, and what the hero clears still counts.</summary>
    public bool IsFighting => HasActiveRun && _pending is null;

    public void StartRun(AreaData area, string enemySourceAreaKey, int startRunLevel)
    {
        _pending = null;
        CurrentRunState = new EndlessDungeonRunState
        {
            AreaKey = area.Key,
            EnemySourceAreaKey = enemySourceAreaKey,
            StartedAtUnix = LeaderboardConstants.GetCurrentUnixTimeSeconds(),
            CurrentRunLevel = Math.Max(1, startRunLevel),
            IsRunActive = true,
        };
    }

    public void AdvanceToRunLevel(int runLevel)
    {
        if (IsFighting)
            CurrentRunState.CurrentRunLevel = Math.Max(CurrentRunState.CurrentRunLevel, runLevel);
    }

    public bool TryBuildSubmission([NotNullWhen(true)] out LeaderboardSubmission? submission)
    {
        if (IsFighting)
        {
            var run = CurrentRunState;
            run.EndedAtUnix = LeaderboardConstants.GetCurrentUnixTimeSeconds();
            _pending = new LeaderboardSubmission
            {
                Score = run.HighestDefeatedEnemyLevel,
                HighestDefeatedEnemyLevel = run.HighestDefeatedEnemyLevel,
                CompletedAtUnix = run.EndedAtUnix,
                RunDurationSeconds = run.GetRunDurationSeconds(run.EndedAtUnix),
                EndlessRunLevel = run.CurrentRunLevel,
            };
            UnsentRun.Keep(_pending);
        }

        submission = _pending;
        return submission is not null;
    }

    /// <summary>The answer may come late, when another run has begun. That one goes on.</summary>
    public void CompleteSubmission(LeaderboardSubmission submission)
    {
        UnsentRun.Confirm(submission);
        if (submission == _pending)
            (_pending, CurrentRunState.IsRunActive) = (null, false);
    }

    /// <summary>Forgets the run. One that the board lacks is put aside, and goes with a later submission.</summary>
    public void Reset()
    {
        if (TryBuildSubmission(out var unsent))
            UnsentRun.Keep(unsent); // again, for it may have its loadout by now
        (_pending, CurrentRunState) = (null, new());
    }
}
