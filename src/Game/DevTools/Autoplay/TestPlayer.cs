using System.Globalization;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>
/// Plays main missions as a person would, by the stick and real buttons, without gifts or warps: <c>./play --autoplay 15</c>.
/// Where it gets stuck, the game most likely needs mending.
/// </summary>
public sealed class TestPlayer : Component
{
    private const float SecondsWithoutProgress = 15f * 60f;
    private const float SecondsForOneMission = 4f * 3600f;

    private readonly Hands _hands = new();
    private readonly Errands _errands;
    private readonly Adventurer _adventurer = new();
    private (int Mission, int Value, int Level) _progress = (-1, 0, 0);
    private int? _lastMission;
    private float _progressAt;
    private float _missionBeganAt;
    private int _deaths;
    private bool _isDead;

    private TestPlayer() => _errands = new Errands(_hands);

    /// <summary>It has played its missions, or has failed.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Where and why it stopped short; null while all is well.</summary>
    public string? Failure { get; private set; }

    private int MissionCount { get; init; }
    private Action<string> Report { get; init; } = _ => { };

    /// <param name="report">Hears one line for each mission that is done.</param>
    public static TestPlayer Begin(int missionCount, Action<string> report) =>
        new SceneObject("TestPlayer") { SurvivesSceneLoads = true }.Add(new TestPlayer { MissionCount = missionCount, Report = report });

    protected override void OnStarted()
    {
        Log.Listen(FailOnError);
        PlayAsync().Forget();
    }

    protected override void OnFrameUpdate()
    {
        if (IsDone)
            return;

        if (Time.UnscaledNow > _progressAt + SecondsWithoutProgress || Time.UnscaledNow > _missionBeganAt + SecondsForOneMission)
            Stop($"stuck {this}");
        else if (MainMissionSaveData.GetSave() is { } mission && PartySaveData.GetExistingPartySaveData() is { } party)
            Watch(mission, party);
    }

    private async Task PlayAsync()
    {
        while (!IsDone && this.Exists())
        {
            CountDeath();
            if (await _hands.AnswerInterruptionAsync() || !MissionScene.IsPlaying || await LeaveScreenAsync())
                _adventurer.Rest();
            else if (_adventurer.IsCalm && _errands.FindDue() is { } errand)
                await RunAsync(errand);
            else
                _adventurer.Act();
            await Hands.Pause(0.1f);
        }
    }

    private async Task<bool> LeaveScreenAsync()
    {
        await _errands.UseOpenScreenAsync();
        return await _hands.CloseScreenAsync();
    }

    private Task RunAsync(Func<Task> errand)
    {
        _adventurer.Rest();
        return errand();
    }

    private void Watch(MainMissionSaveData mission, PartySaveData party)
    {
        var progress = (mission.ID, mission.CurrentValue, party.currentLevel);
        if (progress != _progress)
            _progressAt = Time.UnscaledNow;
        if (_lastMission is not null && (mission.ID != _progress.Mission || mission.Completed))
        {
            var gold = CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount;
            Report(string.Create(CultureInfo.InvariantCulture,
                $"mission {_progress.Mission} done at {TimeSpan.FromSeconds(Time.UnscaledNow):d\\.hh\\:mm\\:ss}, {_deaths} deaths, level {party.currentLevel}, {gold} gold"));
            _missionBeganAt = Time.UnscaledNow;
        }

        _progress = progress;
        _lastMission ??= mission.ID + MissionCount - 1;
        if (mission.ID > _lastMission || mission.Completed)
            Stop(failure: null);
    }

    private void CountDeath()
    {
        var isDead = Scene.Find<GameOverView>() is not null;
        if (isDead && !_isDead)
        {
            _deaths++;
            _adventurer.NoteDefeat();
        }

        _isDead = isDead;
    }

    private void FailOnError(LogLine line)
    {
        if (line.Level >= LogLevel.Error && !IsDone)
            Stop($"an error {this}: {line.Text}");
    }

    private void Stop(string? failure)
    {
        (IsDone, Failure) = (true, failure);
        _adventurer.Rest();
    }

    public override string ToString() =>
        $"in mission {_progress.Mission} (at {_progress.Value}), in {LevelManager.Instance?.CurrentAreaData?.Key ?? "no area"}, {_deaths} deaths; {_adventurer}; {_hands}";
}
