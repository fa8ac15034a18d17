using Velmoor.Engine.Collisions;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Clock;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Save.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Restless;

/// <summary>
/// Does whatever a player can do, at random and without waiting for anything to end. The same seed does the same again.
/// </summary>
internal sealed class RestlessPlayer
{
    private const int DeedsRemembered = 25;

    private static readonly IReadOnlyList<string> Texts = ["Pim", "", "<b>{0}</b>", "a/b.c#$[]", "遺失的東西", "pim@example.com", new('W', 80)];
    private static readonly IReadOnlyList<(int Width, int Height)> WindowSizes = [(540, 960), (1152, 720), (1920, 1080)];

    private readonly GameHost _game;
    private readonly Random _chance; // not the game's dice, which would change what drops
    private readonly (int Weight, Action Do)[] _whims;
    private readonly Dictionary<string, int> _timesTouched = [];
    private readonly Queue<string> _deeds = [];
    private readonly Legs _legs = new();

    /// <summary>The last things it did, for whoever has to find the fault.</summary>
    public string LastDeeds => string.Join('\n', _deeds);

    /// <summary>The hero, while a blow could land: also under a view that doesn't stop the time.</summary>
    private static HeroPlayer? FightingHero =>
        MissionScene.IsPlaying && TimeScale.Current > 0f && PartyManager.Instance!.LeaderHeroPlayer is { IsDead: false } hero ? hero : null;

    /// <summary>The hero, while the player could steer him.</summary>
    private static HeroPlayer? Hero => UIController.HasOpenUI() ? null : FightingHero;

    /// <param name="others">What this player may do besides, and how often compared with 500 taps.</param>
    public RestlessPlayer(GameHost game, int seed, params IEnumerable<(int Weight, Action Do)> others)
    {
        (_game, _chance) = (game, new Random(seed));
        (int Weight, Action Do)[] whims =
        [
            (500, Tap), (30, TapTwice), (30, TapTwoThings), (40, TapAnywhere), (20, Hold), (40, Drag), (30, TurnWheel),
            (70, () => Press(Key.Escape)), (20, () => Press(Key.Enter)), (30, Steer), (60, WalkSomewhere), (20, Idle),
            (25, CloseEverything), (20, WinFight), (8, FinishMission), (6, Die),
            (8, MeddleWithLine), (3, SleepPastMidnight), (2, TurnClock), (4, LookAway), (3, ResizeWindow), .. others,
        ];

        // Each seed has its own temper: an even mix would seldom do one rare thing twice in a row.
        _whims = Array.ConvertAll(whims, whim => whim with { Weight = whim.Weight * Any([1, 4, 4, 16]) });
    }

    public void Play(int frames)
    {
        var allWeights = _whims.Sum(whim => whim.Weight);
        for (var end = Time.Frame + frames; Time.Frame < end && !_game.WantsToQuit;)
        {
            var roll = _chance.Next(allWeights);
            _whims.First(whim => (roll -= whim.Weight) < 0).Do();
            Step(_chance.Next(3) == 0 ? _chance.Next(4) : _chance.Next(30));
            CheckAmounts();
        }
    }

    private static void CheckAmounts()
    {
        IEnumerable<GameItem> owned =
            [.. SaveHandler.GetAll<CurrencySaveData>(), .. SaveHandler.GetAll<RawItemSaveData>(), .. SaveHandler.GetAll<SkillSaveData>()];
        if (owned.FirstOrDefault(item => item.amount < 0) is { } debt)
            Assert.Fail($"The player has {debt.amount} of {debt.GetType().Name} {((ISaveDataInstance)debt).KEY}");
    }

    private void Tap() => Touch("taps", frames: 1);

    private void TapTwice()
    {
        if (Touch("taps twice", frames: 1) is { } place)
            TouchAt(place, frames: 1);
    }

    /// <summary>Both fingers lift in the same frame.</summary>
    private void TapTwoThings()
    {
        if (Choose("puts a second finger on") is { } other)
            Controls.Touch(Taps.MiddleOf(other), finger: 1);
        if (Choose("taps") is { } thing)
            Controls.Touch(Taps.MiddleOf(thing));
        Step();
        Controls.Lift(finger: 1);
        Controls.Lift();
        Step();
    }

    private void TapAnywhere()
    {
        var place = AnyPixel();
        Note($"taps {Hits.TopAt(place)?.Object}");
        TouchAt(place, frames: 1);
    }

    /// <summary>Not for as long as it takes to delete the account.</summary>
    private void Hold() => Touch("holds", frames: _chance.Next(20, 80));

    private void Drag()
    {
        var (from, to) = (AnyPixel(), AnyPixel());
        Note($"drags {Hits.TopAt(from)?.Object}");
        Controls.Touch(from);
        for (var i = 0; i <= 10; i++)
        {
            Controls.Move(Vector2.Lerp(from, to, i / 10f));
            Step();
        }

        Controls.Lift();
    }

    private void TurnWheel()
    {
        Note("turns the wheel");
        Controls.Move(new Vector2(Screen.Width, Screen.Height) / 2f);
        Controls.TurnWheel(new Vector2(0f, _chance.Next(-12, 6)));
    }

    private void Press(Key key)
    {
        Note($"presses {key}");
        Controls.Press(key);
        Step();
        Controls.Release(key);
    }

    private void CloseEverything()
    {
        for (var i = 0; i < 4 && UIController.HasOpenUI(); i++)
        {
            Press(Key.Escape);
            Step(12);
        }

        WalkSomewhere();
    }

    /// <summary>The stick stays where it is through all that follows.</summary>
    private void Steer()
    {
        Note("moves the stick");
        Legs.Steer(new Vector3(_chance.Next(-1, 2), 0f, _chance.Next(-1, 2)));
    }

    /// <summary>After the arrow or to any trigger of the area. Half of the time it is put down nearby, so that it gets around.</summary>
    private void WalkSomewhere()
    {
        if (Hero is null)
            return;

        var triggers = LevelManager.Instance!.ClonedArea!.FindAllInChildren<Collider>().FindAll(collider => collider.IsTrigger);
        var goal = _chance.Next(2) == 0 || triggers.Count == 0 ? GpsManager.Instance!.GuidancePoint : Any(triggers).Transform;
        if (goal?.Position is not { } place)
            return;

        Note($"walks to {goal.Object}");
        if (_chance.Next(2) == 0 && float.IsFinite(_legs.DistanceTo(Hero, place)))
            PartyManager.Instance!.WarpPartyToPosition(place);
        for (var steps = _chance.Next(5, 50); steps > 0 && Hero is { } hero; steps--)
        {
            Legs.Steer(_legs.DirectionTo(hero, place));
            Step(5);
        }

        Legs.Steer(Vector3.Zero);
    }

    private void Idle()
    {
        Note("waits");
        Step(_chance.Next(300));
    }

    /// <summary>A lucky blow on all that are after the hero, which brings waves and bosses to their end.</summary>
    private void WinFight()
    {
        if (FightingHero is not { } hero)
            return;

        Note("wins the fight");
        foreach (var foe in Scene.InPlay<Enemy>().Where(foe => foe.isAlerted && foe is not Dummy).ToList())
            foe.ApplyEffectDamage(foe.GetMaxHealth() * 10, hero, effect: this);
    }

    /// <summary>Brings the story on, with its dialogues, rewards and unlocks. Lessons are only ever done by hand.</summary>
    private void FinishMission()
    {
        if (FightingHero is null || MainMissionSaveData.GetSave() is not { ID: > AccountAtMission.EquipmentLesson, ObjectiveReached: false } mission)
            return;

        Note($"finishes mission {mission.ID}");
        mission.SetToObjectiveReached();
    }

    private void Die()
    {
        if (FightingHero is not { } hero)
            return;

        Note("dies");
        hero.ApplyEffectDamage(hero.GetMaxHealth() * 10, Scene.InPlay<Enemy>().FirstOrDefault(), effect: this);
    }

    private void MeddleWithLine()
    {
        var (faults, roll) = (HostedServices.Host.Faults, _chance.Next(6));
        (faults.IsOffline, faults.LosesAnswers, faults.Delay) = (roll == 0, roll == 1, TimeSpan.FromSeconds(roll == 2 ? 1.5 : 0));
        if (roll <= 1)
            _game.Expect("action='blocked_no_write'"); // a start that fails is logged as an error on purpose, for support

        Note(roll switch { 0 => "loses the line", 1 => "gets no answers", 2 => "has a slow line", _ => "has a good line" });
    }

    private void SleepPastMidnight()
    {
        if (!GameManager.HasGameStarted)
            return;

        var seconds = GameTimerManager.SecondsToNextDay() + _chance.Next(-3, 3) + TimeSpan.SecondsPerDay * Any([0, 0, 0, 1, 6, 30]);
        Note($"sleeps for {seconds} s");
        _game.Step(Math.Max(1, seconds));
    }

    /// <summary>The date of the device, while the game runs.</summary>
    private void TurnClock()
    {
        var days = Any([0.4f, 1f, 31f, 365f]) * Any([-1f, 1f]);
        Note($"turns the clock by {days} days");
        _game.Clock.Sleep(TimeSpan.FromDays(days));
    }

    private void LookAway()
    {
        Note("looks away");
        _game.Focus(false);
        _game.Pause(true);
        _game.Step(Any([0.1f, 10f, 600f]));
        _game.Pause(false);
        _game.Focus(true);
    }

    private void ResizeWindow()
    {
        var (width, height) = Any(WindowSizes);
        Note($"makes the window {width}x{height}");
        Screen.Resize(width, height);
    }

    private Vector2? Touch(string how, int frames)
    {
        if (Choose(how) is not { } thing)
            return null;

        var place = Taps.MiddleOf(thing);
        TouchAt(place, frames);
        if (Controls.IsTyping && Scene.Find<LoginView>() is null) // a failed login is logged as an error on purpose, for support
            Controls.Type(Any(Texts));
        return place;
    }

    /// <summary>Likes best what it has touched least, which leads it deep into the screens.</summary>
    private SceneObject? Choose(string how)
    {
        var thing = Scene.InPlay<Graphic>().Where(graphic => graphic.CatchesPointer).Select(graphic => graphic.Object)
            .OrderBy(candidate => (1 + _timesTouched.GetValueOrDefault(candidate.Name)) * -Math.Log(_chance.NextDouble()))
            .FirstOrDefault(Taps.IsTouchable);
        if (thing is null)
            return null;

        _timesTouched[thing.Name] = _timesTouched.GetValueOrDefault(thing.Name) + 1;
        Note($"{how} {thing}");
        return thing;
    }

    private void TouchAt(Vector2 place, int frames)
    {
        Controls.Touch(place);
        Step(frames);
        Controls.Lift();
        Step();
    }

    private void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            _game.Step();
    }

    private Vector2 AnyPixel() => new(_chance.Next(Screen.Width), _chance.Next(Screen.Height));

    private T Any<T>(IReadOnlyList<T> choices) => choices[_chance.Next(choices.Count)];

    private void Note(string deed)
    {
        _deeds.Enqueue($"  frame {Time.Frame}: {deed}");
        if (_deeds.Count > DeedsRemembered)
            _deeds.Dequeue();
    }
}
