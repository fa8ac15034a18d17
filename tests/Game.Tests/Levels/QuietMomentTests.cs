using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class QuietMomentTests
{
    [Fact]
    public void It_ends_with_a_foe_who_comes_and_a_screen_that_opens()
    {
        using var game = MissionScene.Play(20);
        game.Run(2f);
        Assert.True(QuietMoment.IsNow);

        CoinBurstController.Instance!.PlayCoinBurst(ItemType.Gold, Hero.Transform, count: 3);
        Assert.False(QuietMoment.IsPeaceful);
        game.Run(2f);
        Assert.True(QuietMoment.IsNow);

        game.GoTo("Area0");
        game.StandAt(Place("training scarecrow").Transform.Position - Vector3.UnitZ, seconds: 3f);
        Assert.NotNull(Hero.Target);
        Assert.True(QuietMoment.IsNow);

        var foe = Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 14f);
        foe.SetToAlert(invokeOthers: false);
        Assert.False(QuietMoment.IsPeaceful);
        foe.isAlerted = false;
        foe.SetSpawnOrigin(Hero.Transform.Position + Vector3.UnitZ * 20f);
        foe.SetRetreatState(true);
        Assert.False(QuietMoment.IsPeaceful); // it has only just turned back
        game.Run(1f);
        Assert.True(QuietMoment.IsNow);
        foe.KillGameActor(null);
        game.Run(1f);
        Assert.True(QuietMoment.IsNow);

        DropItemManager.DropUpgradeMaterials(Hero.Transform.Position + Vector3.UnitZ * 4f, autoPickUp: true);
        Assert.False(QuietMoment.IsPeaceful); // nothing that he has won hangs in the air behind a window
        game.Run(3f);
        Assert.True(QuietMoment.IsNow);

        var slinger = Arena.AddFoe("OrcSlinger", Hero.Transform.Position + Vector3.UnitZ * 7f);
        slinger.SetToAlert(invokeOthers: false);
        game.RunUntil(static () => Scene.InPlay<Bullet>().Any(static shot => shot.Owner is Enemy));
        slinger.Object.Destroy();
        game.Step();
        Assert.False(QuietMoment.IsPeaceful);
        game.Run(3f);
        Assert.True(QuietMoment.IsNow);

        Items.Rewards.Give("Gold(5)", GetItemHandler.QuickView);
        game.Step();
        Assert.Equal((true, false), (QuietMoment.IsPeaceful, QuietMoment.IsNow));
    }

    [Fact]
    public void A_pack_that_sees_the_hero_ends_it_and_speaks_before_it_attacks()
    {
        using var game = MissionScene.Play(13);
        game.GoTo("MillHill");
        var camp = Place("toll outpost").Get<EnemySpawnPoint_ProjectBase>();
        game.StandAt(new Vector3(0f, 0f, 94f), seconds: 3f); // before the toll rope
        Assert.True(QuietMoment.IsNow);

        game.StandAt(new Vector3(0f, 0f, 98.5f), seconds: 0.3f);

        Assert.False(QuietMoment.IsPeaceful);
        Assert.Equal(Translate.T("Tutorial/MainMission_13_Start_1"), Scene.Find<TutorialPanel>()?.Line);
        Assert.DoesNotContain(camp.Enemies, static foe => foe.isAlerted);
    }

    [Fact]
    public void An_arena_is_quiet_once_it_is_won()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Cave_BossRoom");
        Assert.False(QuietMoment.IsPeaceful);

        game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
        Assert.False(QuietMoment.IsPeaceful); // he still reels
        game.Run(Boss.FallSeconds + 2f);
        Assert.True(QuietMoment.IsPeaceful);
    }

    [Fact]
    public void After_a_boss_the_hero_walks_on_between_his_poster_and_the_rewards_which_come_together()
    {
        using var game = MissionScene.Play(7);
        game.GoTo("Cave_BossRoom");
        game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
        game.Run(Boss.FallSeconds + 3f);
        game.GoTo("MillHill");
        game.SkipUntil(static () => Scene.Find<MainObjectiveView>() is not null);
        var stampedAt = Time.Now;
        List<GameItem>? shown = null;
        GetItemHandler.OnGetItems += (items, _) => shown = items;

        game.SkipUntil(() => shown is not null); // the letter that thanks him may come before

        var pieces = shown!.Select(static item => ((UniqueEquipmentSaveData)item).Row!.Key);
        Assert.Equal(["HazelStaff", "SoupLadle", "Bucket"], pieces); // the next quest was done already
        Assert.InRange(Time.Now - stampedAt, 5f, 15f);
    }
}
