/*
 * Drives the test player by two loops that share the fields of one component. PlayAsync acts: each
 * round it answers an interruption, leaves an open screen, runs an errand or lets the Adventurer
 * act. OnFrameUpdate watches: it compares the save with the last known progress, reports finished
 * missions, and stops the run at its goal or when too much time has passed. A logged error stops
 * it too. Stop sets IsDone, on which both loops end, and Failure tells a caller how it went.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.DevTools.Autoplay.World;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>
/// Plays main missions as a person would, by the stick and real buttons, without gifts or warps: <c>./play --autoplay 15</c>.
/// Where it gets stuck, the game most likely needs mending.
/// </summary>
public sealed class TestPlayer : Component
{
    private const float SecondsWithoutProgress = 45f * 60f;
    /// <summary>
    /// Needed beside the limit above because a defeat counts as progress there: one who keeps
    /// losing would reset that timer again and again.
    /// </summary>
    private const float SecondsForOneMission = 4f * 3600f;

    private readonly Hands _hands = new();
    private readonly Errands _errands;
    private readonly Adventurer _adventurer;
    private (int Mission, int Value, int Level, int Deaths) _progress = (-1, 0, 0, 0);
    /// <summary>
    /// Stays null until the first look at the save, when the mission count is turned into the ID of
    /// the last mission to play.
    /// </summary>
    private int? _lastMission;
    private float _progressAt;
    private float _missionBeganAt;
    private int _missionRead = -1;
    private int _deaths;
    private bool _isDead;

    private TestPlayer()
    {
        var budget = new Budget();
        _adventurer = new Adventurer(budget);
        _errands = new Errands(_hands, budget, () => _adventurer.HasLost);
    }

    /// <summary>It has played its missions, or has failed.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Where and why it stopped short; null while all is well.</summary>
    public string? Failure { get; private set; }

    /// <summary>How long it plays before it sleeps to a new day.</summary>
    public float SecondsADay
    {
        get => _adventurer.Days.SecondsOfPlay;
        set => _adventurer.Days.SecondsOfPlay = value;
    }

    /// <summary>It takes every open door first, whatever the mission says.</summary>
    public bool IsCurious
    {
        get => _adventurer.Doors.IsCurious;
        set => _adventurer.Doors.IsCurious = value;
    }

    /// <summary>It changes the difficulty now and then, in the middle of anything.</summary>
    public bool IsFickle
    {
        get => _adventurer.Whims.IsFickle;
        set => _adventurer.Whims.IsFickle = value;
    }

    private int MissionCount { get; init; }
    private Action<string> Report { get; init; } = _ => { };

    /// <param name="report">Hears one line for each mission that is done.</param>
    public static TestPlayer Begin(int missionCount, Action<string> report) =>
        new SceneObject("TestPlayer") { SurvivesSceneLoads = true }.Add(new TestPlayer { MissionCount = missionCount, Report = report });

    /// <summary>For one who goes on in a new game, where another was closed: what that one has seen needs no second look.</summary>
    public void Remember(TestPlayer before) => _adventurer.Remember(before._adventurer);

    protected override void OnStarted()
    {
        // Listening begins before the play, so that an error in its very first round is caught as
        // well.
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
        // Stop does not break off a running errand; IsDone is looked at again once the errand has
        // ended.
        while (!IsDone && this.Exists())
        {
            // Counted before interruptions are answered, since the answer may close the game-over
            // view.
            CountDeath();
            // The order matters: a notice or dialogue has to be answered before a screen can be
            // dealt with, and screens are left alone while no mission scene is playing.
            if (await _hands.AnswerInterruptionAsync() || !MissionScene.IsPlaying || await LeaveScreenAsync())
            {
                Legs.Steer(Vector3.Zero);
            }
            else if (FindErrand() is { } errand)
            {
                Legs.Steer(Vector3.Zero);
                await errand();
            }
            else
            {
                _adventurer.Act();
            }

            await Hands.Pause(0.1f);
        }
    }

    /// <summary>
    /// What cannot wait is tested first: a touchable chest button and the way out of the dungeon
    /// come before the check for calm, the rest after it. FindDue starts an errand's rest period as
    /// it picks it, so what this returns has to be run, not merely looked at.
    /// </summary>
    private Func<Task>? FindErrand()
    {
        if (Errands.FindChestButton() is { } chest && Taps.IsTouchable(chest.Button.Object))
            return () => _hands.TapAsync(() => chest.Button.Object);
        if (_adventurer.Days.IsDoneWithDungeon)
            return async () => _ = await _hands.TapAsync("Exit") && await _hands.TapAsync("Confirm");
        if (!_adventurer.IsCalm || TutorialManager.HasActiveOrQueuedDialogue) // a beaten boss has last words
            return null;
        // The mark is set as the errand is handed out, so a mission's text is read once and not in
        // each round.
        if (_missionRead != MissionID && Mission is { } mission)
        {
            _missionRead = mission.ID;
            return () => Hands.ReadAsync(mission.GetMissionObjectiveText());
        }

        if (_adventurer.Days.IsBedtime)
            return _adventurer.Days.SleepAsync;
        return _errands.FindDue() ?? (_adventurer.TakeJourney() is { } journey ? () => journey.MakeAsync(_hands) : null);
    }

    /// <summary>
    /// Business in an open screen comes first, because the screen is closed right after. True tells
    /// the loop that this round went to a screen.
    /// </summary>
    private async Task<bool> LeaveScreenAsync()
    {
        await _errands.UseOpenScreenAsync(wantsRun: _adventurer.Days.WantsRun);
        return await _hands.CloseScreenAsync();
    }

    private void Watch(MainMissionSaveData mission, PartySaveData party)
    {
        var progress = (mission.ID, mission.CurrentValue, party.currentLevel, _deaths);
        if (progress != _progress)
            _progressAt = Time.UnscaledNow;
        // On a change of mission _progress still holds the old one, so the report names the
        // mission that was finished. The first look reports nothing, as _lastMission is still
        // null.
        if (_lastMission is not null && (mission.ID != _progress.Mission || mission.Completed))
        {
            var time = TimeSpan.FromSeconds(Time.UnscaledNow).ToString(@"d\.hh\:mm\:ss");
            Report($"mission {_progress.Mission} done at {time}, {_deaths} deaths, level {party.currentLevel}, {Gold} gold");
            Log.Info($"[TestPlayer] {DescribeHero()}");
            _missionBeganAt = Time.UnscaledNow;
        }

        _progress = progress;
        // Starting at mission 5 with a count of 15 gives 5 + 15 - 1 = 19, so the run ends when the
        // save shows 20, or when the current mission is marked as completed.
        _lastMission ??= mission.ID + MissionCount - 1;
        if (mission.ID > _lastMission || mission.Completed)
            Stop(failure: null);
    }

    private static string DescribeHero()
    {
        var pieces = HeroRecord.GetEquippedUniques().Select(piece => $"{piece.Row!.Key} {piece.Tier}/{piece.Level}");
        var skills = HeroRecord.GetEquippedSkills().Select(skill => $"{skill.Row!.Key} {skill.Level}");
        var upgrades = SaveHandler.GetAll<UpgradeSaveData>().OrderBy(upgrade => upgrade.ID).Select(upgrade => upgrade.Level);
        return $"hero {HeroRecord.ID} wears {string.Join(", ", pieces)}; "
            + $"casts {string.Join(", ", skills)}; upgrades {string.Join(' ', upgrades)}";
    }

    private void CountDeath()
    {
        var isDead = See<GameOverView>() is not null;
        // The view can stay for several rounds, so only the change from unseen to seen counts as a
        // death.
        if (isDead && !_isDead)
        {
            _deaths++;
            var boss = See<Boss>() is { } winner ? $"; the boss has {winner.GetHealthRemainRatio():P0} left" : "";
            Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} has lost {this}{boss}");
            _adventurer.NoteDefeat();
        }

        _isDead = isDead;
    }

    private void FailOnError(LogLine line)
    {
        // Errors that come after the end are ignored, so they cannot turn a finished run into a
        // failed one.
        if (line.Level >= LogLevel.Error && !IsDone)
            Stop($"an error {this}: {line.Text}");
    }

    private void Stop(string? failure)
    {
        (IsDone, Failure) = (true, failure);
        Legs.Steer(Vector3.Zero);
    }

    public override string ToString() =>
        $"in mission {_progress.Mission} (at {_progress.Value}), in {LevelManager.Instance?.CurrentAreaData?.Key ?? "no area"}, "
        + $"{_deaths} deaths; {_adventurer}; {_hands}";
}
