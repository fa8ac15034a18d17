/*
 * Moves a hero between areas and checks what survives the change and what must not. A test asks
 * for an area by GoTo, a passage, a waystone teleport or BuildArea, then waits with Arrive until
 * the change is over. Several disturb it on the way, with further requests, handlers that throw or
 * content that fails to load. Afterwards there must be one area, time at normal speed and a tier
 * that fits the area. The last two tests check plain key rules and need no game.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class AreaChangeTests
{
    /// <summary>
    /// Every template labelled "Area" becomes a case, so a new area is tested without being listed
    /// here.
    /// </summary>
    public static TheoryData<string> Areas =>
        [.. Template.All.Where(template => template.Labels.Contains("Area")).Select(template => template.Name)];

    [Theory]
    [MemberData(nameof(Areas))]
    public void Who_comes_back_through_a_passage_stands_on_the_ground_beside_it(string area)
    {
        using var game = new GameHost();
        foreach (var passage in Area.Instantiate(Template.Named(area)).GetAreaSwitchTriggers())
        {
            var point = passage.ReturnPoint.Position;
            Assert.True(Navigation.Sample(point, within: 0.8f, out _), $"\"{passage.Object.Name}\" returns off the ground");
            // More than 3.2 m from every passage, its own included, keeps someone who has just
            // come back clear of the way out.
            Assert.All(Scene.FindAll<AreaSwitchTrigger>(), other => Assert.True(Vector3.Distance(point, other.Transform.Position) > 3.2f));
        }
    }

    [Theory]
    [InlineData("Cave_BossRoom", false)]
    [InlineData("Rematch_Cave", true)]
    public void A_shared_room_is_furnished_for_the_area_that_it_is_entered_as(string area, bool hasDumbbell)
    {
        using var game = MissionScene.Play(20);
        game.GoTo(area);
        Assert.Equal(hasDumbbell, Level.ClonedArea!.FindAllInChildren<Model>().Exists(model => model.Recipe == "Dumbbell"));
    }

    [Fact]
    public void No_piece_of_a_fallen_foe_travels_along()
    {
        using var game = MissionScene.Play(20);
        Arena.AddFoe("Wolf", Hero.Transform.Position + Vector3.UnitZ * 3f).KillGameActor(null);
        // The change has to begin while the pieces lie there, otherwise their absence at the end
        // would prove nothing.
        game.RunUntil(() => Scene.Find<Shards>() is not null, withinSeconds: 3f);

        game.GoTo("MillHill");

        Assert.Null(Scene.Find<Shards>());
    }

    [Fact]
    public void Each_difficulty_has_its_own_light()
    {
        using var game = MissionScene.Play(270);
        Assert.Equal(Hour.Sundown, Level.ClonedArea!.Get<Daylight>().Hour);
        foreach (var hour in (Hour[])[Hour.Night, Hour.Day])
        {
            // The number of the hour serves as the tier. Night comes before Day, so that both
            // teleports change the light.
            Level.TeleportToWaystone(AreaData.Find("MillHill"), tier: (int)hour);
            game.Arrive();
            Assert.Equal(hour, Level.ClonedArea!.Get<Daylight>().Hour);
        }
    }

    [Fact]
    public void A_passage_leads_there_and_back_with_the_heros_wounds()
    {
        using var game = MissionScene.Play(5);
        game.GoTo("Area0");
        // The setter takes a percentage and the getter returns a fraction: 40 becomes 0.40. The
        // range below allows for a small change on the way.
        Hero.SetHealthByRatio(40);

        game.StandAt(Place("road to Mill Hill").Transform.Position);
        game.Arrive();
        Assert.Equal("MillHill", AreaKey);
        Assert.InRange(Hero.GetHealthRatio(), 0.39f, 0.45f);

        game.StandAt(Place("road to Mossgate").Transform.Position);
        game.Arrive();
        // Half a second more shows that the hero is not sent straight back through the passage
        // beside him.
        game.Run(seconds: 0.5f);
        Assert.Equal("Area0", AreaKey);
        // The hero comes out next to the passage he left by, not at the area's usual entry.
        Assert.InRange(Vector3.Distance(Hero.Transform.Position, Place("road to Mill Hill").Transform.Position), 3f, 6f);
    }

    [Fact]
    public void A_hero_on_the_way_touches_nothing_where_he_stood_before()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("NorthernForest");
        // The position is noted now, because the waystone's area is torn down by the next journey.
        var waystone = Level.ClonedArea!.GetWaystone()!.Transform.Position;
        game.GoTo("MillHill");
        var party = PartySaveData.GetPartySaveData();
        party.LastWayStoneLocation = "MillHill";

        var hero = Hero;
        Level.BuildArea(AreaData.Find("NorthernForest"));
        game.RunUntil(() => !Level.IsReady);
        // Once the change has begun, the hero is put where the waystone will stand. If its trigger
        // could touch him before he is placed, it would overwrite the MillHill set above.
        hero.Transform.Position = waystone;
        game.Arrive();

        Assert.Equal("MillHill", party.LastWayStoneLocation);
    }

    [Fact]
    public void The_newest_request_wins_in_whichever_frame_it_comes()
    {
        using var game = MissionScene.Play(5);
        // Between 0 and 8 frames pass before the last request, so that it meets the running change
        // at different steps.
        for (var frames = 0; frames < 9; frames++)
        {
            Level.BuildArea(AreaData.Find("TutorialMap"));
            Level.BuildArea(AreaData.Find("TutorialMap"));
            for (var i = 0; i < frames; i++)
                game.Step();

            game.GoTo("PanArena");

            Assert.Single(Scene.FindAll<Area>());
            // A leftover of an overtaken change would show as a second area or interface, or as
            // time that still stands still.
            Assert.Single(Scene.FindAll<DungeonUI>());
            Assert.Equal(1f, TimeScale.Current);
        }
    }

    [Theory]
    [InlineData("tear-down", "Area0")]
    [InlineData("commit", "Area0")]
    [InlineData("ready", "Capstead")]
    public void A_change_that_throws_in_one_of_its_steps_ends_in_a_game_that_runs(string step, string area)
    {
        using var game = MissionScene.Play(4);
        game.GoTo("MillHill");
        DifficultySystem.RecordWaystone(0, 3, "Velmoor_Inside");
        var hasThrown = false;
        // All three handlers are attached in every case, but only the one named by step throws. A
        // failure in "tear-down" or "commit" sends the hero to Area0; in "ready" the new area
        // already stands and is kept.
        LevelManager.OnDungeonCleared += () => ThrowOnceIn("tear-down");
        LevelManager.OnDifficultyChanged += () => ThrowOnceIn("commit");
        LevelManager.OnDungeonNavmeshCreated += () => ThrowOnceIn("ready");
        game.Expect("broken");

        Level.TeleportToWaystone(AreaData.Find("Capstead"), tier: 1);
        game.Arrive();
        game.Run(seconds: 0.5f);
        game.Get<PopUPMenuUI_NewFunctionUnlock>().CloseImmediately(); // the new difficulty is announced

        Assert.Equal((area, 1f, true), (AreaKey, TimeScale.Current, Hero.ActiveAndEnabled));
        Assert.Single(Scene.FindAll<Area>());
        // A living camp shows that the area was also populated, not merely built.
        Assert.Contains(Scene.FindAll<EnemySpawnPoint_ProjectBase>(), camp => camp.AliveCount > 0);

        void ThrowOnceIn(string now)
        {
            if (now != step || hasThrown)
                return;
            // Thrown once only, because the recovery may raise the same events again and has to
            // get through.
            hasThrown = true;
            throw new InvalidOperationException("broken");
        }
    }

    [Fact]
    public void A_map_that_stumbles_over_a_record_closes_no_way()
    {
        using var game = MissionScene.Play(20);
        // A null entry makes whoever reads the list throw, and GoTo must arrive all the same.
        DailyStageNpcAssignmentSaveData.GetOrCreateSaveData()!.Assignments.Add(null!);
        game.Expect("NullReference");

        game.GoTo("MillHill");
    }

    [Fact]
    public void An_area_that_fails_to_load_leads_home_and_then_to_a_retry()
    {
        using var game = MissionScene.Play(5);
        HostedServices.Host.Content.Faults.LoadError = "torn";
        // The fault hits Capstead and then Area0, the fallback, and each of them reports two
        // messages.
        foreach (var area in new[] { "Capstead", "Area0" })
        {
            game.Expect($"for area '{area}': torn");
            game.Expect($"'{area}': its area template failed to load");
        }

        Level.BuildArea(AreaData.Find("Capstead"));
        game.Run(seconds: 1f);
        // Neither ready nor under way: the game waits for an answer, which is why Run is used
        // above and not Arrive.
        Assert.False(Level.IsReady || Level.IsAreaTransitionPending);

        HostedServices.Host.Content.Faults.LoadError = null;
        game.Tap("AreaRetryView/Window/Retry");
        game.Arrive();
        // The retry goes to Capstead, which was asked for first, and not to the fallback that
        // failed after it.
        Assert.Equal(("Capstead", 1f), (AreaKey, TimeScale.Current));
    }

    [Theory]
    [InlineData("Cancel", "MillHill", 0)]
    [InlineData("Retry", "Capstead", 1)]
    [InlineData("another request", "Area0", 0)]
    public void A_teleport_changes_the_tier_only_when_its_region_comes(string answer, string area, int tier)
    {
        using var game = MissionScene.Play(5);
        game.GoTo("MillHill");
        DifficultySystem.RecordWaystone(0, 3, "Velmoor_Inside");
        var faults = HostedServices.Host.Content.Faults;
        (faults.MissingPacks["region_long_wood"], faults.DownloadError) = (3_000_000, "Not enough storage");

        Level.TeleportToWaystone(AreaData.Find("Capstead"), tier: 1);
        game.Run(seconds: 1f);
        Assert.StartsWith("Not enough storage", game.Get<RegionContentDownloadView>().Status.Text);
        // Lifted for every answer, so that Retry can succeed and the other two are judged by the
        // choice alone.
        faults.DownloadError = null;
        if (answer == "another request")
            Level.BuildArea(AreaData.Find("Area0"));
        else
            game.Tap("RegionContentDownloadView/Window/Buttons/" + answer);
        game.Arrive();

        // The tier is compared in the running level and in the save: only Retry, which reaches
        // Capstead, may change either from 0 to 1.
        Assert.Equal((area, tier, tier), (AreaKey, Level.CurrentTier, PartySaveData.GetPartySaveData().currentTier));
        Assert.Null(Scene.Find<RegionContentDownloadView>());
    }

    [Theory]
    [InlineData("MillHill", "Cave_BossRoom", "MillHill", true)]
    [InlineData(" tutorialmap ", "MillHill", "Area0", false)]
    [InlineData("Gone", "MillHill", "Area0", false)]
    [InlineData("", "MillHill", "Area0", false)]
    [InlineData("", "", null, false)]
    public void A_session_resumes_at_a_waystone_or_at_home(string waystone, string location, string? area, bool atWaystone)
    {
        // The lookup knows every key except "Gone". So " tutorialmap " is turned down by the
        // method itself, whatever its case and spaces, and a usable location does not replace a
        // bad waystone: home does. With both empty there is nothing to resume.
        var found = LevelManager.ResolveResumeArea(waystone, location, key => key == "Gone" ? null : new AreaData { Key = key }, out var at);
        Assert.Equal((area, atWaystone), (found?.Key, at));
    }

    /// <summary>
    /// The key is trimmed and put in lower case, and spaces and hyphens become underscores. If
    /// nothing usable is left, as with "?!", the label is that of the core install.
    /// </summary>
    [Theory]
    [InlineData(" Forest Ruins-2 ", "region_forest_ruins_2")]
    [InlineData("1st Cave", "region_1st_cave")]
    [InlineData("?!", "core_install")]
    public void A_regions_key_names_its_pack(string key, string label) => Assert.Equal(label, RegionContentDefinition.BuildDeliveryLabel(key));
}
