using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Tests.Missions;

public class HealingLessonTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_hurt_is_led_to_what_heals_and_told_once_why_and_whoever_walks_away_is_led_on(bool follows)
    {
        using var game = MissionScene.Play(1);
        TutorialSaveData.GetOrCreateSave().PlayedDialogueKeys.Remove("Hurt_1");
        var quest = GpsManager.Instance!.GuidancePoint;
        Travel.Hero.SetHealthByRatio(50);
        Assert.Equal([Translate.T("Tutorial/Hurt_1_1")], game.Listen(seconds: 5f));
        var stone = Travel.Place("waystone").Transform;
        Assert.Equal(stone, GpsManager.Instance.GuidancePoint);

        game.StandAt(stone.Position + Vector3.UnitZ * (follows ? 4f : 50f), seconds: 1f); // beside it is near enough
        Assert.Equal((follows, quest), (Travel.Hero.GetHealthRatio() == 1f, GpsManager.Instance.GuidancePoint));

        if (follows)
            game.StandAt(stone.Position + Vector3.UnitZ * 12f);
        Travel.Hero.SetHealthByRatio(50);
        Assert.Empty(game.Listen(seconds: 5f));
        Assert.Equal(follows ? stone : quest, GpsManager.Instance.GuidancePoint);

        Travel.Hero.SetHealthByRatio(20);
        game.Run(2f);
        Assert.Equal(stone, GpsManager.Instance.GuidancePoint); // it's high time
    }

    [Theory]
    [InlineData(50, false)] // rest heals him
    [InlineData(20, true)]
    public void Later_only_who_is_badly_hurt_is_led_to_what_heals(int health, bool isLed)
    {
        using var game = MissionScene.Play(17);
        var stone = Travel.Place("waystone").Transform;
        game.StandAt(stone.Position + Vector3.UnitZ * 12f);
        Travel.Hero.SetHealthByRatio(health);
        game.Run(3f);
        Assert.Equal(isLed, GpsManager.Instance!.GuidancePoint == stone);
    }

    [Fact]
    public void Who_runs_to_what_heals_and_lets_go_when_he_is_well_gets_no_map()
    {
        using var game = MissionScene.Play(17);
        game.StandAt(new Vector3(0f, 0f, 22f));
        Travel.Hero.SetHealthByRatio(20);
        game.Run(2f);
        var legs = new Legs();
        var stone = GpsManager.Instance!.GuidancePoint!.Position; // once he is well, the arrow leads elsewhere
        game.RunUntil(() =>
        {
            Legs.Steer(legs.DirectionTo(Travel.Hero, stone));
            return Travel.Hero.GetHealthRatio() == 1f;
        });
        game.Run(0.3f); // nobody lets go at once
        Legs.Steer(Vector3.Zero);
        game.Run(0.5f);
        Assert.False(UIController.HasOpenUI());
    }

    [Fact]
    public void Who_gathers_gold_and_has_to_go_round_a_house_first_is_led_all_the_way_to_what_heals()
    {
        using var game = MissionScene.Play(30);
        game.StandAt(new Vector3(0f, 0f, 30f));
        Travel.Hero.SetHealthByRatio(20);
        game.Run(2f);
        var (stone, legs) = (Travel.Place("waystone").Transform, new Legs());
        game.RunUntil(() =>
        {
            Assert.Equal(stone, GpsManager.Instance!.GuidancePoint);
            Legs.Steer(legs.DirectionTo(Travel.Hero, stone.Position));
            return Vector3.Distance(Travel.Hero.Transform.Position, stone.Position) < 8f;
        });
    }

    [Fact]
    public void The_heart_stays_until_he_is_well_though_the_next_quest_has_begun()
    {
        using var game = MissionScene.Play(1);
        var stone = Travel.Place("waystone").Transform;
        game.StandAt(stone.Position + Vector3.UnitZ * 12f);
        Travel.Hero.SetHealthByRatio(50);
        game.Run(2f);
        Deeds.Mission.SetToObjectiveReached();
        game.SkipUntil(static () => Deeds.Mission.ID == 2);

        game.StandAt(stone.Position - Vector3.UnitZ * 6f, seconds: 0.5f);
        var arrow = GpsManager.Instance!.OutScreenPointer;
        Assert.True(arrow.Heart.Object.ActiveInHierarchy);
        var window = ScreenSpaceUIReferences.Instance!.MainCanvas;
        Assert.True(arrow.Heart.Box.RectIn(window).Overlap(Scene.Get<HeroBarFollower>().WordsIn(window)).IsEmpty);

        game.StandAt(stone.Position + Vector3.UnitZ * 4f, seconds: 0.5f);
        Assert.False(arrow.Heart.Object.ActiveInHierarchy);

        GpsManager.Instance.SetGuidanceOverride(stone); // as for one who runs on
        game.StandAt(stone.Position + Vector3.UnitZ * 2.6f, seconds: 0.5f);
        Assert.InRange(Vector3.Distance(arrow.Transform.Position, Camera.Main!.WorldToScreen(stone.Position) with { Z = 0f }), 0f, 30f); // not past it
    }

    [Fact]
    public void Who_is_well_again_is_led_on_to_where_he_was_and_not_to_what_lies_nearer_the_stone()
    {
        using var game = MissionScene.Play(4);
        Deeds.VisitSkillShop();
        game.StandAt(Travel.Place("silent merchant").Transform.Position, seconds: 1f); // behind the hedge gate
        var camp = GpsManager.Instance!.GuidancePoint;
        Travel.Hero.SetHealthByRatio(50);
        game.Run(3f);
        var stone = Travel.Place("waystone").Transform;
        Assert.Equal(stone, GpsManager.Instance.GuidancePoint);

        game.StandAt(stone.Position, seconds: 2f);
        Assert.Equal((Travel.Place("washing line").Transform, camp), (camp, GpsManager.Instance.GuidancePoint));
    }

    [Fact]
    public void Who_has_no_fight_before_him_is_not_led_back_to_heal()
    {
        using var game = MissionScene.Play(3);
        var gate = GpsManager.Instance!.GuidancePoint;
        Travel.Hero.SetHealthByRatio(50);
        Assert.Empty(game.Listen(seconds: 5f));
        Assert.Equal(gate, GpsManager.Instance.GuidancePoint);
    }
}
