using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>Holds the current run. At its end it writes the record for the board once, and keeps it until the board has it.</summary>
public sealed class EndlessDungeonRunTracker : ILeaderboardScoreSource
{
    private RunPrice? _price; // null once it is taken
    private OpenRunSaveData? _cutOff; // what the next run goes on with
    private LeaderboardSubmission? _pending;
    private LeaderboardSubmission _counted = new(); // what the run is worth so far

    public EndlessDungeonRunState CurrentRunState { get; private set; } = new();
    public bool HasActiveRun => CurrentRunState.IsRunActive;

    /// <summary>The run goes on, and what the hero clears still counts.</summary>
    public bool IsFighting => HasActiveRun && _pending is null;

    /// <summary>Comes before the run itself, which starts in its first room.</summary>
    internal void Charge(RunPrice price) => _price = price;

    /// <inheritdoc cref="Charge"/>
    internal void GoOnWith(OpenRunSaveData cutOff) => _cutOff = cutOff;

    public void StartRun(AreaData area, string enemySourceAreaKey, int startRunLevel)
    {
        if (_cutOff is null)
            OpenRunSaveData.Close();
        else
            _cutOff.TakeUp();

        _pending = null;
        CurrentRunState = new EndlessDungeonRunState
        {
            AreaKey = area.Key,
            EnemySourceAreaKey = enemySourceAreaKey,
            StartedAtUnix = _cutOff?.StartedAtUnix ?? LeaderboardConstants.GetCurrentUnixTimeSeconds(),
            SeasonId = LeaderboardConstants.GetCurrentSeasonId(),
            CurrentRunLevel = _cutOff?.RunLevel ?? Math.Max(1, startRunLevel),
            HasClearedFloor = _cutOff is not null,
            IsRunActive = true,
        };
        _cutOff = null;
        _counted = Describe();
    }

    /// <summary>From here on the cleared levels are safe, however the game ends.</summary>
    public void AdvanceToRunLevel(int runLevel)
    {
        if (!IsFighting)
            return;

        _price?.Take();
        _price = null;
        CurrentRunState.CurrentRunLevel = Math.Max(CurrentRunState.CurrentRunLevel, runLevel);
        CurrentRunState.HasClearedFloor = true;
        OpenRunSaveData.Keep(CurrentRunState.CurrentRunLevel, CurrentRunState.StartedAtUnix);
        Count();
    }

    public bool TryBuildSubmission([NotNullWhen(true)] out LeaderboardSubmission? submission)
    {
        if (IsFighting)
        {
            CurrentRunState.EndedAtUnix = LeaderboardConstants.GetCurrentUnixTimeSeconds();
            Count();
            _pending = _counted;
            OpenRunSaveData.Close();
        }

        submission = _pending;
        return submission is not null;
    }

    /// <summary>The answer may come late, when another run has begun. That one goes on.</summary>
    public void CompleteSubmission(LeaderboardSubmission submission)
    {
        UnsentRuns.Confirm(submission);
        if (submission == _pending)
            (_pending, CurrentRunState.IsRunActive) = (null, false);
    }

    /// <summary>Forgets the run. One that the board lacks is put aside, and goes with a later submission.</summary>
    public void Reset()
    {
        if (TryBuildSubmission(out var unsent))
            UnsentRuns.Keep(unsent); // again, for it may have its loadout by now
        (_price, _cutOff, _pending, CurrentRunState) = (null, null, null, new());
    }

    private void Count()
    {
        if (!CurrentRunState.HasOutlastedSeason)
            _counted = Describe();
        UnsentRuns.Keep(_counted);
    }

    private LeaderboardSubmission Describe()
    {
        var (run, now) = (CurrentRunState, LeaderboardConstants.GetCurrentUnixTimeSeconds());
        return new LeaderboardSubmission
        {
            Score = run.HighestDefeatedEnemyLevel,
            HighestDefeatedEnemyLevel = run.HighestDefeatedEnemyLevel,
            CompletedAtUnix = now,
            RunDurationSeconds = run.GetRunDurationSeconds(now),
            SeasonId = run.SeasonId,
            EndlessRunLevel = run.CurrentRunLevel,
        };
    }
}
