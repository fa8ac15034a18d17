/*
 * Drives the automatic player through chosen missions, a change of act, a resting boss, a new day,
 * a forgotten sign-in and, in explicit tests, the whole story. Most tests prepare a state with a
 * scene name or MissionScene.Play, and several hand over to Play, which runs until the player is
 * done and then checks its Failure. The story test closes and reopens the game on one data folder
 * until all is told; Listen, called from the RunUntil condition, compares what the dialogue panel
 * shows with what the save has recorded. Two further tests look at path finding and steering
 * alone.
 */
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.DevTools;

/// <summary>The test player on the road beyond the first hour.</summary>
public class StoryTests(ITestOutputHelper output)
{
    /// <summary>
    /// In seconds of game time, the unit of withinSeconds and SecondsADay.
    /// </summary>
    private const float Hour = 3600f;

    /// <summary>
    /// At this step an hour of play takes 108,000 frames.
    /// </summary>
    private static readonly GameOptions HalfRate = new() { FrameSeconds = 1f / 30f };

    /// <summary>Talks that know of each other, as they follow in the story.</summary>
    private static readonly string[] Threads =
    [
        "1_Reached 202_Start 202_Reached",
        "7_Start 7_Reached 7_End 268_Reached 323_Reached",
        "18_Reached 151_Reached 206_Reached 250_Reached 271_Start",
        "33_Reached 214_Reached",
        "40_Start 40_Reached 217_Start 217_Reached 277_Start",
        "54_Start 54_Reached 222_Reached 273_Reached",
        "57_Reached 225_Reached 292_Reached 292_End",
        "68_Reached 137_Reached 295_Reached 314_Reached 316_Start 316_Reached 316_End",
        "98_Reached 303_Reached",
        "119_Reached 240_Reached 307_Reached",
        "123_Reached 242_Reached",
        "172_Reached 189_Start 189_Reached 189_End 191_Start 193_Reached 194_Reached 194_End",
        "114_Start 114_Reached 239_Start 239_Reached",
        "177_Start 256_Start 325_Start 325_Reached",
        "189_Reached 259_Start 259_Reached 261_Reached 327_Start 327_Reached 330_Start 330_Reached 331_Reached",
    ];

    [Theory]
    [InlineData(MissionObjective.DefeatEnemy, 91)] // in waves, behind the door that the arrow shows
    [InlineData(MissionObjective.DefeatSpecificEnemy, 29)] // called by its ring
    [InlineData(MissionObjective.UpgradeSpecificStat, 37)]
    [InlineData(MissionObjective.UnlockGate, 170)]
    [InlineData(MissionObjective.ReachArea, 23)]
    [InlineData(MissionObjective.ReachWaystone, 55)]
    [InlineData(MissionObjective.FindNPC, 25)]
    [InlineData(MissionObjective.CollectRaw, 21)]
    [InlineData(MissionObjective.CollectGold, 30)]
    [InlineData(MissionObjective.CraftAnyItem, 11)]
    [InlineData(MissionObjective.OpenAnyChest, 45)] // without a key
    [InlineData(MissionObjective.LoginGame, 35)]
    public void Each_kind_of_mission_can_be_done(MissionObjective kind, int missionID)
    {
        using var game = new GameHost(HalfRate);
        Scene.Load($"mission:{missionID}");

        Play(game, missionCount: 1, withinSeconds: Hour);

        // Keeps the pairs above true to the table: if a mission got another objective, its kind
        // would otherwise go untested without notice. Single also fails when the row is missing or
        // there twice.
        Assert.Equal(kind, MainMissionSaveData.Rows!.Single(row => row.ID == missionID).GetMissionObjective());
        Assert.True(MainMissionSaveData.CurrentMissionId > missionID);
    }

    [Fact]
    public void The_map_leads_to_another_act_of_the_next_difficulty()
    {
        using var game = MissionScene.Play(206, HalfRate);
        // Mission 206 is begun from LostSea on tier 0, so ending in NorthernForest on tier 1 takes
        // a change of both area and difficulty.
        LevelManager.Instance!.TeleportToWaystone(AreaData.Find("LostSea"), tier: 0);

        Play(game, missionCount: 1, withinSeconds: Hour);

        Assert.Equal((1, "NorthernForest"), (DifficultySystem.CurrentTier, LevelManager.Instance.CurrentAreaData!.Key));
    }

    [Fact]
    public void The_player_hunts_until_a_resting_boss_is_back()
    {
        using var game = MissionScene.Play(7, HalfRate);
        // Recorded right after the start, so the boss rests for the full cooldown from about the
        // time the player sets out.
        BossRoomCooldown.RecordVictory(AreaData.Find("Cave_BossRoom")!, tier: 0);

        Play(game, missionCount: 1, withinSeconds: Hour);

        // Done before the cooldown has passed would mean that the boss was met while resting; the
        // upper bound of half an hour shows that the mission followed without a long detour.
        Assert.InRange(Time.RealNow, BossRoomCooldown.Settings!.CooldownSeconds, Hour / 2f);
    }

    [Fact]
    public void A_new_day_begins_with_the_dungeon_and_leads_back_to_the_mission()
    {
        using var game = MissionScene.Play(30, HalfRate);
        var (yesterday, player) = (GameTimerManager.UtcNow.Date, TestPlayer.Begin(missionCount: 9, report: _ => { }));
        // A day of ten seconds brings the next date on quickly; once the dungeon is entered, the
        // day is stretched to an hour. Left at ten seconds, further days would pass during the
        // run, and the check for exactly one day's difference would fail.
        player.SecondsADay = 10f;
        game.RunUntil(() => EndlessDungeonFeature.IsInEndlessDungeon, withinSeconds: Hour / 2f);
        player.SecondsADay = Hour;

        game.RunUntil(() => LevelManager.Instance!.CurrentAreaData!.Key == "Capstead", withinSeconds: Hour / 2f);

        Assert.Null(player.Failure);
        Assert.Equal(yesterday.AddDays(1), GameTimerManager.UtcNow.Date);
        // A claimed reward for level 5 shows that the dungeon was played and not only entered.
        Assert.True(EndlessDungeonProgressSaveData.GetCurrentSeasonSave().IsFirstClearRewardClaimed(5));
    }

    [Fact]
    public void It_finds_back_into_an_account_of_last_week_that_its_device_has_forgotten()
    {
        using var folder = new AccountFolder();
        // The two games start an hour before and an hour after the same Monday, so the second one
        // finds the camp's week over.
        using (var game = MissionScene.Play(20, folder.Options with { StartUtc = Contest.Monday.AddHours(-1) }))
        {
            Contest.Kill("Wolf");
            // Awaited inside the block, because the game is disposed at its end and the score has
            // to be on the server by then.
            game.Await(Contest.Camp.UploadAndRefreshAsync());
        }

        // Only the sign-in files go. The second game gets the same folder, with the rest of its
        // contents in place.
        foreach (var signIn in Directory.GetFiles(folder.Options.DataFolder!, "account-*.json", SearchOption.AllDirectories))
            File.Delete(signIn);
        using var later = new GameHost(folder.Options with { StartUtc = Contest.Monday.AddHours(1) });
        Scene.Load(BootScene.Name);
        TestPlayer.Begin(missionCount: 1, report: _ => { });

        later.RunUntil(() => MissionScene.IsPlaying, withinSeconds: 60f);

        // Mission 20 shows that it is the old account and not a new one; the one viewed season
        // shows that last week's camp result was presented on the way.
        Assert.Equal((20, 1), (MainMissionSaveData.CurrentMissionId, PlayerSaveData.GetPlayerSaveData()!.ViewedCampCombatResultSeasons.Count));
    }

    [Fact]
    public void No_way_leads_back_to_a_corner_that_was_passed() // from corner to corner it runs exactly along the edges of the mesh
    {
        using var game = MissionScene.Play(25);
        var (way, rest) = (new NavPath(), new NavPath());
        var goal = GpsManager.Instance!.GuidancePoint!.Position;
        // The reference path runs from the area's waystone to the point that guidance shows for
        // mission 25; its corners are the legs checked below.
        Navigation.FindPath(LevelManager.Instance!.ClonedArea!.WaystonePosition!.Value, goal, way);

        foreach (var (corner, next) in way.Corners.Zip(way.Corners.Skip(1)))
        {
            // Samples a leg from 5% to just under 90% of its length in steps of 1%, so about 85
            // new paths are searched for each pair of corners. The corners themselves are left
            // out.
            for (var share = 0.05f; share < 0.9f; share += 0.01f)
            {
                var here = Vector3.Lerp(corner, next, share);
                Navigation.FindPath(here, goal, rest);
                // Corners[0] is where the path begins, so Corners[1] is the first place to walk
                // to. A positive dot product means that it lies less than 90 degrees off the
                // direction of the leg; zero or less would send the player sideways or back.
                Assert.True(Vector3.Dot(rest.Corners[1] - here, next - corner) > 0f, $"From {here} the way leads back to {rest.Corners[1]}");
            }
        }
    }

    [Fact]
    public void Its_legs_get_past_the_well_to_the_jetty() // from behind, both ways round are as good as equal
    {
        using var game = MissionScene.Play(190);
        game.GoTo("Area0");
        var (hero, legs) = (PartyManager.Instance!.LeaderHeroPlayer!, new Legs());
        // Tries seven starts behind the well, x = -0.9, -0.6 and so on to 0.9, and gives each ten
        // seconds. One Legs object serves them all, so it also has to cope with the hero being
        // moved between two tries.
        for (var x = -0.9f; x < 1f; x += 0.3f)
        {
            hero.WarpTo(new Vector3(x, 0f, 30.4f));
            game.RunUntil(IsPastTheWell, withinSeconds: 10f);
        }

        // The condition does the walking too: whenever RunUntil asks, it steers anew from where
        // the hero is now. The target lies at z = 1, but z below 28 is enough, since the start is
        // at 30.4.
        bool IsPastTheWell()
        {
            Legs.Steer(legs.DirectionTo(hero, new Vector3(7f, 0f, 1f)));
            return hero.Transform.Position.Z < 28f;
        }
    }

    [Theory(Explicit = true)] // a quarter of an hour each
    [InlineData(Hour)]
    [InlineData(float.PositiveInfinity)] // without a night, and without what new days bring
    public void A_new_player_gets_to_the_end_and_memory_stays_level(float secondsADay)
    {
        using var game = new GameHost();
        Scene.Load(BootScene.Name);
        var player = TestPlayer.Begin(missionCount: 332, output.WriteLine);
        player.SecondsADay = secondsADay;
        game.Run(Hour);
        // The measure is taken after an hour of play, so that what the game loads and keeps in
        // that time isn't counted as growth.
        var afterFirstHour = MeasureMemory();

        game.RunUntil(() => player.IsDone, withinSeconds: 100f * Hour);

        Assert.Null(player.Failure);
        // Allows a fifth more than after the first hour: from 500 MB, up to 600.
        Assert.InRange(MeasureMemory(), 0d, afterFirstHour * 1.2d);
    }

    [Theory(Explicit = true)] // the road in one go, and in pieces that can run side by side
    [InlineData(0, 331)]
    [InlineData(0, 119)]
    [InlineData(120, 195)]
    [InlineData(196, 260)]
    [InlineData(261, 331)]
    public void Who_takes_every_door_changes_the_difficulty_and_closes_the_game_hears_the_whole_story_once_and_in_order(int first, int last)
    {
        using var folder = new AccountFolder();
        // Takes only the folder from the account's options. The games of the loop share it, so
        // progress, played talks and owed talks carry over from one to the next.
        var options = HalfRate with { DataFolder = folder.Options.DataFolder };
        // These outlive the single game: heard mirrors the save's played talks in their order,
        // latest is the line last seen on the panel, tier the difficulty last written to the
        // output.
        var (heard, latest, tier) = (new List<string>(), "", 0);
        int? known = null; // talks of the missions before the first
        TestPlayer? before = null;
        for (var isToldToTheEnd = false; !isToldToTheEnd;)
        {
            using var game = new GameHost(options);
            Scene.Load($"mission:{first}");
            var player = TestPlayer.Begin(missionCount: 332, output.WriteLine);
            (player.IsCurious, player.IsFickle) = (true, true);
            // Each round begins a new TestPlayer; it takes over what the one before it knew.
            if (before is not null)
                player.Remember(before);
            game.RunUntil(() => MissionScene.IsPlaying, withinSeconds: 120f); // a new week may ask for a camp first

            var record = TutorialSaveData.GetOrCreateSave();
            // Set in the first round only. Later rounds find more played talks, and those must not
            // pass for talks from before the first mission.
            known ??= record.PlayedDialogueKeys.Count;
            // A copy, since the record changes as owed talks are made up for. What is owed at the
            // start was cut off by the last closing, and may be told again without its foe nearby.
            var cutOff = record.OwedDialogueKeys.ToList();
            // Leads from the text on the panel back to its talk. Only opening lines are in it, and
            // a lookup gives an empty sequence for a text it doesn't know, so later lines and an
            // empty panel find nothing.
            var talks = GameDataManager.Instance.GetAllGameData<TutorialDialogueData>()!
                .Where(line => line.LineOrder == 1).ToLookup(line => Translate.T(line.MessageTerm));
            // For example, with 600 the game closes in a talk between 600 and 900 seconds, else
            // with a screen open until 1500, else at 1500 whatever happens. The latest end is 1800
            // + 900 = 2700 seconds, well within the two hours allowed.
            var closesAt = Dice.Range(60f, Hour / 2f);
            // Listen has to come first: the operators stop at the first true, and behind another
            // condition it could miss the last change before the closing.
            game.RunUntil(() => Listen(talks, cutOff) || player.IsDone || IsTimeToClose(closesAt), withinSeconds: 2f * Hour);

            Assert.Null(player.Failure);
            isToldToTheEnd = IsTold();
            output.WriteLine($"closed after {Time.UnscaledNow / 60f:0} minutes at {MainMissionSaveData.CurrentMissionId}, \"{latest}\"");
            (before, latest) = (player, "");
            // The next game gets another seed and opens between one minute and ten hours after
            // this one closed, so that time never runs backwards for the account and days can
            // change in between.
            options = options with { Seed = options.Seed + 1, StartUtc = Time.UtcNow.AddMinutes(Dice.Range(1f, 600f)) };
        }

        var missions = ShippedTables.RowsOf<MissionData>("MissionData").Where(row => row.ID >= first && row.ID <= last);
        // Names the talks that belong to the missions played but were not heard, so a failure
        // lists them. Except also drops repeats, which matters because FindTalks gives a key once
        // for each line of a talk.
        Assert.Equal("", string.Join(", ", missions.SelectMany(FindTalks).Except(heard)));
        Assert.All(Threads, thread =>
        {
            // Keeps the parts of a thread heard since the start, in the thread's order, and
            // compares them with the order in heard. If 214_Reached came before 33_Reached, the
            // lists would differ. When play begins at 196, 33 belongs to the known talks and only
            // 214 is left to compare.
            var parts = thread.Split(' ').Select(part => "MainMission_" + part).Where(heard.Skip(known!.Value).Contains).ToList();
            Assert.Equal(parts, heard.Where(parts.Contains));
        });

        // Called as part of the RunUntil condition, it checks a talk when its first line appears,
        // then brings latest, tier and heard up to date, and returns whether the story is told.
        bool Listen(ILookup<string, TutorialDialogueData> talks, List<string> cutOff)
        {
            // Counts only when exactly one panel is in play and is playing; otherwise the line is
            // empty, which lets the same text count as new when it appears again.
            var line = Scene.InPlay<TutorialPanel>() is [{ IsPlaying: true } panel] ? panel.Line : "";
            if (line != latest && talks[line].FirstOrDefault() is { } talk)
            {
                output.WriteLine($"{talk.TriggerKey} in {LevelManager.Instance!.CurrentAreaData!.Key} at {MainMissionSaveData.CurrentMissionId}");
                // Has to come before heard is refreshed below: a talk that is recorded as soon as
                // it starts would otherwise be taken for its own repetition.
                Assert.DoesNotContain(talk.SequenceKey, heard);
                // Trigger keys of foes have three parts, as FindTalks builds them: the event, the
                // foe's key and the difficulty. The pattern takes the middle one to look for that
                // foe within a distance of 15.
                if (talk.TriggerKey.Split(':') is ["FoeMet" or "FoeBeaten", var key, _] && !cutOff.Contains(talk.SequenceKey))
                {
                    var isThere = Scene.InPlay<Enemy>().Any(foe => foe.CharacterData!.Key == key && Glance.DistanceTo(foe) < 15f);
                    Assert.True(isThere, $"Nobody is there to say \"{line}\"");
                }
            }

            latest = line;
            if (LevelManager.Instance is { } level && tier != level.CurrentTier)
                output.WriteLine($"goes to {(ChapterDifficulty)(tier = level.CurrentTier)} at {MainMissionSaveData.CurrentMissionId}");
            // Replaces the list only when the save holds more talks than before, so a missing
            // save, as before loading, leaves heard as it is.
            if (TutorialSaveData.GetSave() is { } record && record.PlayedDialogueKeys.Count > heard.Count)
                heard = [.. record.PlayedDialogueKeys];
            return IsTold();
        }

        // Passing the last mission isn't enough: talks still owed have to be told, or the loop
        // opens the game once more.
        bool IsTold() => MainMissionSaveData.CurrentMissionId > last && TutorialSaveData.GetOrCreateSave().OwedDialogueKeys.Count == 0;
    }

    /// <summary>What nobody misses who does a mission, in whatever order. What leads there may be left out.</summary>
    private static IEnumerable<string> FindTalks(MissionData mission)
    {
        string[] triggers =
        [
            $"MissionObjectiveReached:{mission.ID}", $"MissionCompleted:{mission.ID}",
            $"FoeMet:{mission.DataID}:{mission.Difficulty}", $"FoeBeaten:{mission.DataID}:{mission.Difficulty}",
        ];
        return from line in ShippedTables.RowsOf<TutorialDialogueData>("TutorialDialogueData")
               where triggers.Contains(line.TriggerKey)
               select line.SequenceKey;
    }

    /// <summary>In the middle of a talk if one comes soon, else before a reward or in another screen.</summary>
    private static bool IsTimeToClose(float closesAt) => (Time.UnscaledNow - closesAt) switch
    {
        < 0f => false,
        < 300f => Scene.InPlay<TutorialPanel>() is [{ IsPlaying: true }],
        < 900f => UIController.HasOpenUI(),
        _ => true,
    };

    /// <summary>
    /// Waits for IsDone and only then looks at Failure, so a player that gives up reports its
    /// reason here, while one that gets stuck runs into the time limit.
    /// </summary>
    private static void Play(GameHost game, int missionCount, float withinSeconds)
    {
        var player = TestPlayer.Begin(missionCount, report: _ => { });
        game.RunUntil(() => player.IsDone, withinSeconds);
        Assert.Null(player.Failure);
    }

    /// <summary>All that the process holds, the database's share too.</summary>
    private long MeasureMemory()
    {
        // Collects first, so that garbage not yet freed doesn't look like growth. The result is
        // the working set and not the managed heap, as only the former includes memory outside it;
        // the shift by 20 turns bytes into MB.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        output.WriteLine($"{Environment.WorkingSet >> 20} MB in use, {GC.GetTotalMemory(forceFullCollection: false) >> 20} MB of them objects");
        return Environment.WorkingSet;
    }
}
