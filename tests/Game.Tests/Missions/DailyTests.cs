/*
 * Covers what changes from day to day: the daily missions with their experience chests, and the
 * visitors who take a slot in the level, with the speech bubbles of people in general. Most tests
 * play a mission through MissionScene, move the clock with a long Step and then use SkipUntil to
 * wait for the effect, closing popups on the way. Missions are read from SaveHandler, so a test
 * sees the records that are current after a new day or a takeover. The last two tests need no
 * running game and check only how a visitor is drawn.
 */
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

public class DailyTests
{
    private const int Day = 86400;

    /// <summary>
    /// Looked up anew on each use; a list kept from before a new day would hold the old records.
    /// </summary>
    private static List<DailyMissionSaveData> Missions => SaveHandler.GetAll<DailyMissionSaveData>();

    /// <summary>
    /// The day may change half a day or a whole week later, and in both cases the screen that is
    /// open has to follow.
    /// </summary>
    [Theory]
    [InlineData(Day / 2)]
    [InlineData(7 * Day)]
    public void One_press_claims_all_and_a_new_day_clears_the_open_screen(int secondsLater)
    {
        using var game = MissionScene.Play(20);
        Assert.Equal(6, CountKinds());
        // One mission stays unfinished until the screen is open, to show that the open card takes
        // up a change made elsewhere.
        var late = Missions.Find(mission => !mission.ObjectiveReached)!;
        Missions.FindAll(mission => mission != late).ForEach(mission => mission.SetToObjectiveReached());
        var dot = game.Get<DailyMissionManager>();
        Assert.True(dot.NotificationDot.Active);
        game.Step();
        dot.Get<PopUpUIHandler>().OpenPopUpView();
        game.Run(0.3f);
        var (view, gems) = (game.Get<DailyMissionView>(), Wallet.Amount(CurrencyType.Gem));

        game.Tap("Chest 25/Card");
        // A tap on a chest that isn't earned yet must only show its contents and leave no claim
        // behind.
        Assert.Empty(SaveHandler.GetAll<DailyMissionChestSaveData>());
        game.Get<ItemInfoView>().CloseView(); // which tells what waits in it
        game.Run(0.3f);
        late.SetToObjectiveReached(); // as by a chest that is opened above
        // One mission's button is tapped, yet the experience of them all is collected. The bar
        // counts on past its end, hence 150 of 100.
        game.Tap(late.GetMissionData()!.Key + "/Claim");
        game.Run(0.6f);
        Assert.Equal("150/100", view.ExperienceBar.Caption.Text);
        Assert.True(dot.NotificationDot.Active); // for the chests
        // The tap and the direct claim after it may bring 20 gems together. The dot then goes out
        // because neither missions nor chests are left to claim.
        game.Tap("Chest 25/Card");
        view.FindInChildren<DailyMissionChest>()!.ClaimChest();
        Assert.Equal(gems + 20, Wallet.Amount(CurrencyType.Gem));
        Assert.False(dot.NotificationDot.Active);

        game.Step(secondsLater);
        game.SkipUntil(() => view.ExperienceBar.Caption.Text == "0/100");
        Assert.Empty(SaveHandler.GetAll<DailyMissionChestSaveData>());
        // Compares the records behind the cards, in order: a card that still held yesterday's
        // mission would look right but claim the wrong one.
        Assert.Equal(Missions, view.FindAllInChildren<DailyMissionCard>().Select(card => card.DailyMissionSave));
        Assert.DoesNotContain(Missions, mission => mission.Completed);
        Assert.Equal(6, CountKinds());

        // Not "Craft one thing" and "Craft 2 things" on the same day.
        static int CountKinds() => Missions.Select(static mission => mission.GetMissionData()!).DistinctBy(static row => (row.MissionObjective, row.DataID)).Count();
    }

    [Fact]
    public void After_a_week_with_the_game_closed_missions_chests_and_visitors_are_new()
    {
        using var folder = new AccountFolder();
        // The inner game is disposed at the end of this block, so the second one has only the
        // saved account to go by.
        using (MissionScene.Play(8, folder.Options))
        {
            Missions.ForEach(mission => mission.MissionComplete());
            DailyMissionProgressSaveData.GetDailyMissionProgressSaveData().AddDailyExperience(150);
            SaveHandler.Set(new DailyMissionChestSaveData { KEY = "0", Claimed = true });
        }

        // The same folder with a clock seven days on. The scene is loaded by hand, since the host
        // has to be created with the later start.
        using var game = new GameHost(folder.Options with { StartUtc = folder.Options.StartUtc!.Value.AddDays(7) });
        Scene.Load("mission:8");
        game.RunUntil(() => GameManager.HasCompletedSaveLoad);
        // Waits for the new missions and not just for play to begin, as the old, completed ones
        // may still be there at first.
        game.SkipUntil(() => MissionScene.IsPlaying && Missions.Count(mission => !mission.Completed) == 6);
        Assert.Empty(SaveHandler.GetAll<DailyMissionChestSaveData>());
        Assert.Equal(0, DailyMissionProgressSaveData.GetDailyMissionProgressSaveData().DailyExperience);
        // The key is the day as yyyyMMdd, so an assignment kept from a week ago would still carry
        // the old one.
        Assert.Equal("20260511", DailyStageNpcAssignmentSaveData.GetOrCreateSaveData()!.DateKey);
    }

    [Fact]
    public void After_a_takeover_only_the_missions_of_the_account_listen_and_show()
    {
        using var game = MissionScene.Play(20);
        // The first takeover leaves mission 100000 subscribed, and the second replaces it with
        // 100001. One wolf must then raise the count from 4 to 5: a 6 would mean two
        // subscriptions. Mission 199999 must not be in the list at all.
        game.PlayElsewhere("DailyMissionSave", """{ "100000": { "ID": 100000 } }""");
        game.PlayElsewhere("DailyMissionSave", """{ "100001": { "ID": 100001, "CurrentValue": 4 }, "199999": { "ID": 199999, "ObjectiveReached": true } }""");
        Kill("Wolf");
        Assert.Equal([(100001, 5)], Missions.Select(mission => (mission.ID, mission.CurrentValue)));
        UIController.PopupUI(Template.Named(nameof(DailyMissionView)), UILayers.Screens);
        Assert.Equal(Missions, Scene.FindAll<DailyMissionCard>().Select(card => card.DailyMissionSave));
    }

    [Fact]
    public void A_new_day_brings_a_new_visitor_and_people_speak_of_their_wish_once_it_is_granted()
    {
        using var game = MissionScene.Play(8);
        game.GoTo("Area0");
        game.Step();
        var slot = game.Get<DailyStageNpcSlot>();
        var visitor = slot.SpawnedInstance;
        Assert.StartsWith("Visitor", visitor!.Get<NPC>().NpcName);
        // Filtering by first letter leaves the residents and drops the visitor, whose name varies.
        // Hetty is there in the form she has once her wish is granted.
        Assert.Equal(["Hetty_Completed", "Odda"], Scene.FindAll<NPC>().Select(npc => npc.NpcName).Where(name => name[0] is 'H' or 'O').Order());

        game.Step(Day);
        game.SkipUntil(() => !visitor.Exists());
        // The slot must hold the new visitor alone, so the old one has to be gone before the
        // children are counted.
        Assert.Single(slot.Object.Children);
        game.SkipUntil(() => Scene.FindAll<NPCDialogueBox>().Exists(box => box.DialogueText.Text == Translate.T("Dialogue/Hetty_Completed")));
    }

    /// <summary>
    /// The hero is in place before the mission exists, so no arrival will be reported later.
    /// Subscribing has to look at where he stands now.
    /// </summary>
    [Fact]
    public void A_day_that_begins_while_the_hero_stands_where_a_mission_sends_him_finds_it_done()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var hetty = Scene.FindAll<NPC>().Single(person => person.MatchesMissionNpcName("Hetty"));
        game.StandAt(hetty.Transform.Position);

        // Order matters: the day's own missions go first, so that the one created next is at index
        // 0, and it is checked only when it subscribes.
        Missions.ForEach(SaveHandler.Remove);
        DailyMissionSaveData.CreateNewDailyMissionSave(100014);
        Missions[0].SubscribeToTriggers();

        Assert.True(Missions[0].IsClaimable);
    }

    [Fact]
    public void Visitors_of_past_days_are_forgotten_but_not_those_of_this_week()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        game.Run(1f);
        var tasks = LevelSaveData.OfCurrentArea()!.rawItemTurnInSaves;
        var today = tasks.Single(IsVisitor);
        // Fifty old visits go in front of today's, numbered 20250100 to 20250149. These need not
        // be real days, as only the form of the ID counts here.
        tasks.InsertRange(0, Enumerable.Range(100, 50).Select(day => new MapPropRawItemTurnInSave { SubmissionID = $"DailyNpc:20250{day}:Area0" }));

        game.Step(Day);
        game.Run(2f);

        tasks = LevelSaveData.OfCurrentArea()!.rawItemTurnInSaves;
        // Of more than fifty visits 7 or 8 stay. Today's and perhaps tomorrow's are two of them,
        // so some old ones stay too: the number kept is what is limited. Tasks that aren't visits
        // must survive the clearing.
        Assert.InRange(tasks.Count(IsVisitor), 7, 8);
        Assert.Contains(today, tasks);
        Assert.True(tasks.Exists(task => !IsVisitor(task)));

        static bool IsVisitor(MapPropRawItemTurnInSave task) => task.SubmissionID.StartsWith("DailyNpc:");
    }

    [Fact]
    public void A_bubble_never_covers_the_hero_who_walks_round_its_speaker()
    {
        using var game = MissionScene.Play(1);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var speaker = Scene.FindAll<NPC>().Single(npc => npc.NpcName == "Odda").Transform;
        var bubble = Box.Of(Scene.FindAll<NPCDialogueBox>().Single(box => box.Target == speaker).Bubble);
        var window = ScreenSpaceUIReferences.Instance!.MainCanvas;
        // Eight places on a circle of 2 units, since the bubble may fit on one side of the speaker
        // and cover the hero on another.
        for (var degrees = 0f; degrees < 360f; degrees += 45f)
        {
            hero.WarpTo(speaker.Position + Vector3.Transform(Vector3.UnitZ * 2f, Angle.AroundUp(degrees)));
            game.Run(1f);
            var bar = Box.Of(hero.ClonedStatsBar!.Object).RectIn(window);
            // The bar's width stands for the hero's, and the rectangle runs from the window's
            // middle line at 0 to the bar's lower or upper end, whichever Bottom is.
            var heroAndBar = Rect.Between(bar.X, 0f, bar.Right, bar.Bottom); // his feet are in the middle of the window
            Assert.True(bubble.RectIn(window).Overlap(heroAndBar).IsEmpty, $"covered at {degrees} degrees");
        }
    }

    /// <summary>
    /// The hero stands on different sides of the speaker, which brings the bubble near the place
    /// where the cheer or the message appears.
    /// </summary>
    [Theory]
    [InlineData(-1f, -2f, true)]
    [InlineData(0f, 3f, false)]
    public void Whoever_speaks_during_a_cheer_or_a_short_message_can_be_read(float x, float z, bool isCheer)
    {
        using var game = MissionScene.Play(19);
        Screen.Resize(1280, 720);
        var speaker = Scene.FindAll<NPC>().Single(npc => npc.NpcName == "Marrow").Transform;
        var bubble = Scene.FindAll<NPCDialogueBox>().Single(box => box.Target == speaker);
        // The bubble must be fully visible first; if it never showed, the check at the end would
        // pass for nothing.
        game.StandAt(speaker.Position + new Vector3(x, 0f, z), seconds: 3f);
        Assert.Equal(1f, bubble.Get<CanvasGroup>().Alpha);

        if (isCheer)
            PopUPMenuUI_MissionObjectiveReached.Play();
        else
            HintViewManager.PlayMessage("Sight_Eye");
        game.Run(0.8f);

        var window = ScreenSpaceUIReferences.Instance!.MainCanvas;
        var news = isCheer ? game.Get<PopUPMenuUI_MissionObjectiveReached>().TitleText : Box.Of(game.Get<HintMessage>().Object);
        // Either answer will do: the bubble may hide while the news is shown, or stay where the
        // two don't overlap.
        Assert.True(bubble.Get<CanvasGroup>().Alpha == 0f || Box.Of(bubble.Bubble).RectIn(window).Overlap(news.RectIn(window)).IsEmpty);
    }

    [Fact]
    public void Nobody_speaks_into_a_fight_or_from_behind_a_button()
    {
        using var game = MissionScene.Play(57);
        var speaker = Scene.FindAll<NPC>().Single(npc => npc.NpcName == "Gritta").Transform;
        var bubble = Scene.FindAll<NPCDialogueBox>().Single(box => box.Target == speaker).Get<CanvasGroup>();

        game.StandAt(speaker.Position + new Vector3(3f, 0f, -4f), seconds: 2f);
        Assert.Equal(1f, bubble.Alpha);
        var words = bubble.Get<NPCDialogueBox>().DialogueText;
        var interrupted = words.Text;
        // The wolf starts 12 units away, and neither side can be hurt, so the fight lasts through
        // the 40 seconds below and ends only when the wolf is removed.
        var foe = Arena.AddFoe("Wolf", Travel.Hero.Transform.Position - Vector3.UnitZ * 12f);
        foe.SetDamageImmunity(1000f);
        Travel.Hero.SetDamageImmunity(1000f);
        foe.SetToAlert(invokeOthers: false);
        game.Run(0.4f);
        Assert.Equal(0f, bubble.Alpha);
        game.Run(40f); // long enough to say all that there is to say
        foe.Object.Destroy();
        game.RunUntil(() => bubble.Alpha == 1f);
        // The line that was cut off is shown again, so speech waits during a fight and doesn't run
        // on unseen.
        Assert.Equal(interrupted, words.Text);
        // Moves the hero 1.5 units further to the side, which shifts the bubble on the screen to
        // where a button would cover it. It must then hide.
        game.StandAt(speaker.Position + new Vector3(4.5f, 0f, -4f), seconds: 2f);
        Assert.Equal(0f, bubble.Alpha);
    }

    [Fact]
    public void Neighbours_begin_to_speak_one_after_the_other()
    {
        using var game = new GameHost();
        Arena.Open();
        Arena.AddHero();
        foreach (var x in new[] { -3f, 0f, 3f })
            game.Instantiate("People/Hetty").Transform.Position = new Vector3(x, 0f, 3f);

        // Each pass counts first and waits afterwards: no bubble at the start, one after 0.5
        // seconds, two after 1.7 and three after 2.9.
        for (var speakers = 0; speakers <= 3; speakers++)
        {
            Assert.Equal(speakers, Scene.FindAll<NPCDialogueBox>().Count(box => box.Bubble.Active));
            game.Run(speakers == 0 ? 0.5f : 1.2f);
        }
    }

    /// <summary>A seeded <see cref="Random"/> uses the same method today, but nobody promises that for later versions.</summary>
    [Fact]
    public void The_draw_of_visitors_is_the_subtractive_generator()
    {
        // Pins the hash to a number, because .NET's own string hash differs from one process to
        // the next and would give devices different visitors.
        Assert.Equal(19442, DailyStageNpcSystem.GetDeterministicHash("ab"));
        var candidates = Enumerable.Range(0, 1000).Select(i => new DailyStageNpcCandidate("", "", $"{i}")).ToList();
        // The days are plain numbers, so some, such as 20260140, don't exist. They serve only as
        // text for the seed, and the slot changes along with them.
        for (var day = 20260101; day < 20260401; day++)
        {
            var slot = $"Slot_{day * 7}";
            // The seed is the hash of day and slot joined by a colon. A change to that text, or to
            // the order of candidates, changes who comes.
            var expected = new Random(DailyStageNpcSystem.GetDeterministicHash($"{day}:{slot}")).Next(candidates.Count);
            Assert.Same(candidates[expected], DailyStageNpcSystem.SelectCandidate($"{day}", slot, candidates));
        }
    }

    [Fact]
    public void Another_visitor_comes_on_two_of_three_days_at_least()
    {
        var table = DailyStageNpcCandidates.BuildCache(ShippedTables.RowsOf<DailyStageNpcData>("DailyStageNpcAssignmentSaveData"));
        Assert.All(table.GetAllSlotIDs(), slot =>
        {
            var visitors = Enumerable.Range(0, 365).Select(day => Draw($"{new DateTime(2027, 1, 1).AddDays(day):yyyyMMdd}", slot)).ToList();
            // 365 days make 364 pairs of neighbours, and 243 is two thirds of that, rounded up.
            // The upper bound is simply every pair.
            Assert.InRange(visitors.Zip(visitors.Skip(1)).Count(days => days.First != days.Second), 243, 364);
        });

        DailyStageNpcCandidate Draw(string day, string slot) => DailyStageNpcSystem.SelectCandidate(day, slot, table.GetCandidates(slot));
    }
}
