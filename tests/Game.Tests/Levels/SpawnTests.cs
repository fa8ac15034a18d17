using Velmoor.Engine.Drawing;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Shop;
using Velmoor.Game.Ui;
using Velmoor.Services.Ads;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class SpawnTests
{
    [Fact]
    public void A_camp_parks_its_unseen_pack_wakes_as_one_and_is_back_after_its_rest()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var camp = Place("wolves east").Get<EnemySpawnPoint_ProjectBase>();
        camp.BeginnersCooldown = 15f;
        var near = camp.Transform.Position - Vector3.UnitZ * 4f;
        game.StandAt(Place("waystone").Transform.Position, seconds: 4f);
        var pack = camp.AliveCount;
        Assert.True(pack > 1);
        Assert.Empty(camp.Enemies);

        game.StandAt(near);
        game.RunUntil(() => camp.Enemies.Count == pack, withinSeconds: 3f);
        camp.Enemies[0].OnTakeDamage.Invoke();
        Assert.All(camp.Enemies, enemy => Assert.True(enemy.isAlerted));

        camp.Enemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
        game.Run(seconds: 14.5f);
        Assert.Equal(0, camp.AliveCount);
        Assert.False(camp.AlertIndicator!.Enabled || camp.Label!.EyeBase.Object.Active, "An empty camp looks at the hero");
        game.Run(seconds: 1f);
        Assert.Equal(pack, camp.AliveCount);
    }

    [Fact]
    public void Gatecrash_leaves_a_camp_asleep()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var casts = 0;
        SkillBook.Teach(Hero, SkillBook.RowOf("Gatecrash")).OnSkillStarted += _ => casts++;
        var camp = Place("wolves east").Get<EnemySpawnPoint_ProjectBase>();
        game.StandAt(Place("waystone").Transform.Position);
        game.RunUntil(() => camp.Enemies.Count > 0);
        var wolf = camp.Enemies[0];
        wolf.WarpTo(Hero.Transform.Position + Vector3.UnitZ * 7f);
        game.Run(1f);
        Assert.Equal((false, 0), (wolf.isAlerted, casts));

        wolf.SetToAlert(invokeOthers: false);
        game.RunUntil(() => casts > 0, withinSeconds: 1f);
    }

    [Fact]
    public void Nobody_comes_back_or_begins_an_attack_while_a_window_pauses_the_game()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var camp = Place("wolves east").Get<EnemySpawnPoint_ProjectBase>();
        var elite = game.Get<EnemySpawnPoint_Elite>();
        (camp.BeginnersCooldown, elite.RespawnCoolTime) = (15f, 5f);
        Hero.SetDamageImmunity(1000f);
        foreach (var (home, countAlive) in new (Vector3, Func<int>)[]
        {
            (camp.Transform.Position, () => camp.AliveCount),
            (elite.Transform.Position, () => elite.SpawnedEnemy is null ? 0 : 1),
        })
        {
            game.StandAt(home);
            game.RunUntil(() => countAlive() > 0);
            Scene.FindAll<Enemy>().ForEach(foe => foe.KillGameActor(null));
            game.Run(2f);
            UIController.PopupUI(Template.Named(nameof(UpgradeView)), UILayers.Screens);
            game.Run(30f);
            Assert.Equal(0, countAlive());

            game.Tap("Window/Close");
            game.RunUntil(() => countAlive() > 0, withinSeconds: 20f);
        }

        UIController.PopupUI(Template.Named(nameof(UpgradeView)), UILayers.Screens);
        game.Run(1f);
        Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitX).SetToAlert(invokeOthers: false);
        game.Run(10f);
        Assert.DoesNotContain(Scene.InPlay<GroundMark>(), mark => mark.Color == GroundMark.Danger);
    }

    [Fact]
    public void An_elite_stays_away_for_its_time_also_when_its_area_is_built_anew()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.StandAt(Place("goose pond").Transform.Position, seconds: 1f);
        var elite = game.Get<EnemySpawnPoint_Elite>().SpawnedEnemy!;
        Assert.True(elite is { IsElite: true, MustDropItems: true, isAlerted: true });
        Assert.DoesNotContain(Scene.FindAll<MapPropLabel>(), label => label.GetLabelText() == Translate.T("EliteSpawnPoint_Spawned")); // over his name

        elite.KillGameActor(null);
        game.GoTo("Area0");
        var point = game.Get<EnemySpawnPoint_Elite>();
        point.RespawnCoolTime = 5f;
        game.StandAt(point.Transform.Position, seconds: 3f);
        Assert.Null(point.SpawnedEnemy);
        game.RunUntil(() => point.SpawnedEnemy is not null, withinSeconds: 4f);
    }

    [Theory]
    [InlineData(false, 1f)]
    [InlineData(true, 0.7f)]
    public void Camps_and_elites_rest_after_every_defeat_and_less_with_the_shows_buff(bool hasBuff, float share)
    {
        using var game = MissionScene.Play(20);
        if (hasBuff)
        {
            HostedServices.Host.Ads.Faults.Ending = ClipEnding.Rewarded;
            game.Tap("RespawnBuff");
            game.Run(0.4f);
            game.Tap("EnemyRespawnTimeReduction/Watch");
            game.SitThroughShow();
            game.Tap("Window/Close");
        }

        game.GoTo("Area0");
        var camp = Place("wolves east").Get<EnemySpawnPoint_ProjectBase>();
        var elite = game.Get<EnemySpawnPoint_Elite>();
        (camp.BeginnersCooldown, elite.RespawnCoolTime) = (15f, 20f);
        AssertRests(camp.Transform.Position, 15f, () => camp.Enemies, () => camp.AliveCount);
        AssertRests(elite.Transform.Position, elite.RespawnCoolTime, () => elite.SpawnedEnemy is { } foe ? [foe] : [], () => elite.SpawnedEnemy is null ? 0 : 1);

        void AssertRests(Vector3 home, float usualRest, Func<IReadOnlyList<Enemy>> foes, Func<int> countAlive)
        {
            game.StandAt(home);
            Hero.SetDamageImmunity(1000f);
            for (var defeat = 0; defeat < 2; defeat++)
            {
                game.RunUntil(() => countAlive() > 0, what: "The foes");
                game.Run(1f); // a pack comes one by one
                game.RunUntil(() =>
                {
                    foes().ToList().ForEach(foe => foe.KillGameActor(null));
                    return countAlive() == 0; // those out of sight come back first
                });
                var fallen = Time.RealNow;
                game.RunUntil(() => countAlive() > 0, what: "Their return");
                Assert.InRange(Time.RealNow - fallen, usualRest * share - 1.5f, usualRest * share + 2.5f); // slow motion counts for camps
            }
        }
    }

    [Fact]
    public void An_elite_that_was_led_away_and_left_is_found_at_home_again()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var point = game.Get<EnemySpawnPoint_Elite>();
        game.StandAt(point.Transform.Position, seconds: 1f);
        point.SpawnedEnemy!.Agent.Warp(Place("wolves east").Transform.Position);

        game.StandAt(Place("jetty").Transform.Position, seconds: 20f);
        game.StandAt(point.Transform.Position, seconds: 0.5f); // in two he may have beaten it

        Assert.NotNull(point.SpawnedEnemy);
    }

    [Fact]
    public void Every_camp_and_elite_of_the_world_spawns_in_its_tiers()
    {
        using var game = MissionScene.Play(190);
        game.Get<EnemySpawnDirector>().EnableDistantEnemyPooling = false;
        for (var tier = 0; tier <= DifficultySystem.LastTier; tier++)
        {
            Level.SetTier(tier);
            DifficultySystem.RecordWaystone(tier, 3, "Velmoor_Inside");
            Assert.Equal(tier, Level.CurrentTier);
            foreach (var area in Game.Data.GameDataManager.Instance.GetAllGameData<AreaData>()!.Where(area => area.HaveWaystone))
            {
                game.GoTo(area.Key);
                var camps = Scene.FindAll<EnemySpawnPoint_ProjectBase>();
                camps.ForEach(camp => camp.ActivationDistance = 1000f);
                game.RunUntil(() => camps.TrueForAll(camp => camp.AliveCount > 0), withinSeconds: 3f, what: $"{area.Key} in tier {tier}");
                Assert.Equal(Level.ClonedArea!.GPSPoints.Count(place => place.Object.Template?.Name == "Camp") * (tier + 1), camps.Count);
                Assert.All(camps, camp => Assert.All(camp.Enemies, enemy => Assert.True(camp.SpawnsEnemy(enemy.SourceKey))));
                Assert.All(Scene.FindAll<EnemySpawnPoint_Elite>(), point => Assert.NotNull(point.SpawnedEnemy));
            }
        }
    }

    [Fact]
    public void The_queue_serves_urgent_requests_first_and_lets_the_rest_take_turns()
    {
        var order = new List<char>();
        var queue = new EnemySpawnQueue();
        var gone = new Pack('x', 5, order);
        queue.Enqueue(new Pack('a', 2, order), EnemySpawnPriority.Nearby);
        queue.Enqueue(new Pack('b', 3, order), EnemySpawnPriority.Nearby);
        queue.Enqueue(gone, EnemySpawnPriority.Mission);
        queue.Enqueue(new Pack('m', 2, order), EnemySpawnPriority.Mission);
        queue.Enqueue(new Pack('e', 1, order), EnemySpawnPriority.Elite);
        Assert.False(queue.Enqueue(gone, EnemySpawnPriority.Nearby));
        gone.IsSpawnRequestValid = false;

        Assert.Equal(7, queue.Process(7));

        Assert.Equal(("memabab", 1, true), (string.Concat(order), queue.Count, gone.WasCancelled));
    }

    private sealed class Pack(char name, int count, List<char> order) : IEnemySpawnQueueItem
    {
        public bool IsSpawnRequestValid { get; set; } = true;
        public bool WasCancelled { get; private set; }

        public bool TryBeginSpawnRequest() => true;

        public bool SpawnNextQueuedEnemy()
        {
            order.Add(name);
            return --count > 0;
        }

        public void FinishSpawnRequest(bool cancelled) => WasCancelled = cancelled;
    }
}
