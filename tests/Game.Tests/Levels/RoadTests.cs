using Velmoor.Engine.Input;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

/// <summary>The hero walks the whole world by the stick and pays every gate on the way. Foes are taken away: fights have their own tests.</summary>
public sealed class RoadTests : IDisposable
{
    private const float FrameSeconds = 1f / 60f;
    private const string Portal = "the portal after a fight";

    private readonly GameHost _game = MissionScene.Play(190);
    private readonly NavPath _path = new();
    private readonly Legs _legs = new();
    private readonly Dictionary<string, List<string>> _waysOut = []; // of each area that the hero has seen
    private readonly HashSet<(string Area, string Way)> _taken = [];

    public void Dispose() => _game.Dispose();

    [Fact(Explicit = true)] // half an hour of walking
    public void A_hero_walks_through_every_passage_and_portal_of_the_world()
    {
        foreach (var area in LevelSaveData.OfTier(0)!.ActSaveDatas.SelectMany(act => act.AreaSaveDatas))
            area.gateSaves.Clear();
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(1_000_000);
        _game.Get<EnemySpawnDirector>().Enabled = false;
        MainMissionSaveData.GetSave()!.Edit(static story => story.ID = 332); // it is told, so no mission bars the way
        _game.GoTo("Area0");

        NoteWaysOut();
        while (FindWayOn() is { } way)
            Take(way);

        var areas = GameDataManager.Instance.GetAllGameData<AreaData>()!.Select(area => area.Key);
        Assert.Equal(["TutorialMap", "CampSelection", "EndlessDungeon"], areas.Except(_waysOut.Keys));
    }

    private void NoteWaysOut()
    {
        var ways = Level.ClonedArea!.GetAreaSwitchTriggers().ConvertAll(passage => passage.AreaKey);
        if (Level.CurrentGameMode != GameMode.None)
            ways.Add(Portal);
        _waysOut[AreaKey!] = ways;
    }

    /// <summary>A way out that the hero has never taken, or that leads to the nearest of these.</summary>
    private string? FindWayOn()
    {
        var reached = new HashSet<string> { AreaKey! };
        var stops = new Queue<(string Area, string? FirstWay)>([(AreaKey!, null)]);
        while (stops.TryDequeue(out var stop))
        {
            foreach (var way in _waysOut[stop.Area])
            {
                if (!_taken.Contains((stop.Area, way)))
                    return stop.FirstWay ?? way;
                if (way != Portal && reached.Add(way))
                    stops.Enqueue((way, stop.FirstWay ?? way));
            }
        }

        return null;
    }

    private void Take(string way)
    {
        var from = Level.CurrentAreaData!;
        Hero.SetDamageImmunity(1000f);
        if (way == Portal)
            TakePortal();
        else
            WalkInto(Level.ClonedArea!.GetAreaSwitchTriggers().Single(passage => passage.AreaKey == way));

        Controls.MovePadStick(Vector2.Zero);
        StepUntil(() => MissionScene.IsPlaying, $"the arrival from {from.Key} by {way}");
        _game.Run(seconds: 0.5f); // who arrives inside a passage would be sent on
        var goal = way != Portal ? way : from.NextAreaKey.Length > 0 ? from.NextAreaKey : "Area0";
        Assert.Equal(goal, AreaKey);
        _taken.Add((from.Key, way));
        NoteWaysOut();
    }

    private void WalkInto(AreaSwitchTrigger passage)
    {
        var goal = passage.Transform.Position;
        while (GapTo(goal) > 1.5f)
        {
            var gate = Scene.FindAll<MapProp_Gate>().Where(gate => GapTo(gate.Transform.Position) < 1.2f)
                .MinBy(gate => Vector3.Distance(gate.Transform.Position, goal));
            Assert.True(gate is not null, $"Nothing opens the way to \"{passage.Object.Name}\" in {AreaKey}");
            WalkUntil(gate.Transform.Position, () => !gate.Exists());
        }

        WalkUntil(goal, () => Level.IsAreaTransitionPending);
    }

    private void TakePortal()
    {
        StepUntil(() => Scene.Find<MapProp_AreaSwitchPortal>() is not null, "the portal");
        var ring = _game.Get<MapProp_AreaSwitchPortal>().Get<MouseUpRingTrigger>();
        WalkUntil(ring.Transform.Position, () => ring.IsPlayerInTrigger);
        for (var tries = 0; !Level.IsAreaTransitionPending && ring.Exists(); tries++) // a poster may take the first letting go
        {
            Assert.True(tries < 20, $"The portal of {AreaKey} does not answer");
            var way = ring.Transform.Position - Hero.Transform.Position + Vector3.UnitX * 0.01f;
            Controls.MovePadStick(new Vector2(way.X, way.Z).Normalized());
            _game.Run(seconds: 0.1f);
            Controls.MovePadStick(Vector2.Zero);
            var giveUpAt = Time.UnscaledNow + 1f;
            StepUntil(() => Level.IsAreaTransitionPending || Time.UnscaledNow > giveUpAt, "the portal's answer");
        }
    }

    private void WalkUntil(Vector3 goal, Func<bool> isThere) => StepUntil(() =>
    {
        if (isThere())
            return true;

        var way = Vector3.Transform(_legs.DirectionTo(Hero, goal).Normalized(), Angle.AroundUp(Dice.Range(-20f, 20f))); // a thumb is never exact
        Legs.Steer(way);
        return false;
    }, $"the walk to {goal}");

    private float GapTo(Vector3 goal) =>
        Hero.Agent.CalculatePath(goal, _path) ? (_path.Corners[^1] - goal).Flat().Length() : float.PositiveInfinity;

    /// <summary>Closes what opens meanwhile, and fells who comes.</summary>
    private void StepUntil(Func<bool> condition, string what)
    {
        for (var frame = 0; !condition(); frame++)
        {
            if (frame * FrameSeconds > 120f)
                Assert.Fail($"Stuck in {AreaKey} at {Hero.Transform.Position}, waiting for {what}; time scale {TimeScale.Current}");
            if (frame % 30 == 0 && Level.IsReady)
            {
                Scene.FindAll<Enemy>().FindAll(enemy => enemy is { IsDead: false } and not Dummy).ForEach(enemy => enemy.KillGameActor(null));
                Scene.Find<TutorialPanel>()?.Close();
                Scene.Find<GetItemView>()?.NextButton.OnClick.Invoke();
                if (UIController.HasOpenUI())
                    UIController.PressBack();
            }

            _game.Step(FrameSeconds);
        }
    }
}
