using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

/// <summary>Some places wait for the story, whichever way the hero comes.</summary>
public class ClosedPlaceTests
{
    [Theory]
    [InlineData(13, "MillHill", "The Long Wood: after quest 15\nBack to the waystone")] // it lies behind a barrier for which he has yet to do something
    [InlineData(14, "NorthernForest", "Next: The Long Wood")]
    public void The_portal_behind_a_boss_leads_on_when_the_story_does(int mission, string area, string label)
    {
        using var game = MissionScene.Play(mission);
        game.GoTo("OrcStronghold_BossRoom");
        game.Get<GameMode_TimedBoss>().ClonedBoss!.KillGameActor(null);
        game.SkipUntil(() => Scene.Find<MapProp_AreaSwitchPortal>()?.ClonedMapPropLabel is not null);
        Assert.Equal(label, game.Get<MapProp_AreaSwitchPortal>().ClonedMapPropLabel!.GetLabelText());

        game.Get<MapProp_AreaSwitchPortal>().OnButtonClicked();
        game.Arrive();

        Assert.Equal(area, AreaKey);
    }

    [Fact]
    public void The_portal_of_a_fort_leads_home_while_its_boss_rests()
    {
        using var game = MissionScene.Play(20);
        BossRoomCooldown.RecordVictory("OrcStronghold_BossRoom", tier: 0);
        game.GoTo("OrcStronghold");
        BeatWaves(game);

        Assert.Equal("Back to the waystone", game.Get<MapProp_AreaSwitchPortal>().ClonedMapPropLabel!.GetLabelText());
        game.Get<MapProp_AreaSwitchPortal>().OnButtonClicked();
        game.Arrive();

        Assert.Equal("NorthernForest", AreaKey);
    }

    [Fact]
    public void The_portal_of_a_hall_leads_on_once_the_quest_is_done_there()
    {
        using var game = MissionScene.Play(187);
        game.GoTo("SortingHall");
        BeatWaves(game);
        var portal = game.Get<MapProp_AreaSwitchPortal>();
        Assert.Equal("Lost Property: after quest 188\nBack to the waystone", portal.ClonedMapPropLabel!.GetLabelText());

        MainMissionSaveData.GetSave()!.SetToObjectiveReached();
        Assert.Equal("Face the boss", portal.ClonedMapPropLabel.GetLabelText());
        portal.OnButtonClicked();
        game.Arrive();

        Assert.Equal("Velmoor_Office", AreaKey);
    }

    [Theory]
    [InlineData(328, 2, "LanternQuay", "nobody's door", "Opens after quest 330.")]
    [InlineData(330, 0, "LanternQuay", "nobody's door", "Opens after quest 331.")] // he is the last, and waits in Hell
    [InlineData(315, 2, "SingingCaves", "choir hall", "Opens after quest 316.")] // the last note is still with Nub
    public void A_boss_who_ends_a_part_of_the_story_is_met_when_it_is_there(int mission, int tier, string area, string place, string reason)
    {
        using var game = MissionScene.Play(mission);
        Level.TeleportToWaystone(AreaData.Find(area), tier);
        game.Arrive();
        Hero.SetDamageImmunity(1000f);

        game.StandAt(Place(place).Transform.Position, seconds: 3f);
        Assert.Null(FindBoss());
        Assert.Contains(reason, Scene.FindAll<MapPropLabel>().Select(label => label.GetLabelText()));

        MainMissionSaveData.GetSave()!.SetToObjectiveReached();
        game.RunUntil(() => FindBoss() is not null);

        static Boss? FindBoss() => Scene.InPlay<Boss>().FirstOrDefault();
    }

    [Fact]
    public void Who_once_came_too_far_is_locked_neither_in_nor_out()
    {
        using var game = MissionScene.Play(30);
        PartySaveData.GetPartySaveData().SaveWaystoneLocation("EarlyWinter", Vector3.Zero); // a portal used to lead there
        Level.ReturnToLastWaystone();
        game.Arrive();
        Assert.Equal(("EarlyWinter", "Capstead"), (AreaKey, TravelStep.ToMission()!.AreaKey));

        game.GoTo("LanternBog"); // on foot
        game.StandAt(Place("path into the snow").Transform.Position, seconds: 1f);
        Assert.Equal(("LanternBog", "Opens after quest 41."), (AreaKey, game.Get<HintMessage>().Message));
        Level.TeleportToWaystone(AreaData.Find("EarlyWinter"));
        game.Run(1f);

        Assert.Equal("LanternBog", AreaKey);
        Assert.False(DifficultySystem.CanTeleportToWaystone(0, "EarlyWinter"));
    }

    private static void BeatWaves(GameHost game)
    {
        while (Scene.Find<MapProp_AreaSwitchPortal>() is null)
        {
            game.Get<GameMode_ClearWaves>().SpawnedEnemies.ToList().ForEach(static foe => foe.KillGameActor(null));
            game.Run(seconds: 0.5f);
        }
    }
}
