/*
 * Plays missions and watches what shares the screen with a talk: the HUD, the walking lesson,
 * cheers, rewards and short messages. Most tests let the mission's start pass with Listen, set off
 * a talk through TutorialManager or by ending the mission, run the game for a set time and look at
 * the scene. ListSeen and IsSeen decide what counts as visible, by the opacity of a thing and of
 * all its parents. The last test measures the talk's paper itself against the window.
 */
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

/// <summary>When somebody speaks, the stage is theirs.</summary>
public class StageTests
{
    /// <summary>
    /// Each case ends the same talk in another way, and each must bring back the very same pieces
    /// of the HUD.
    /// </summary>
    [Theory]
    [InlineData("read")]
    [InlineData("skip")]
    [InlineData("another area")]
    [InlineData("the hero falls")]
    [InlineData("another device")]
    public void The_HUD_steps_back_for_a_talk_and_comes_back_as_it_was(string end)
    {
        using var game = MissionScene.Play(43);
        game.Listen(seconds: 3f);
        var before = ListSeen();
        // Without a piece to see at the start, the checks for an empty HUD and for its return
        // would prove nothing.
        Assert.NotEmpty(before);

        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");
        // Within this third of a second each piece must have faded below the 0.9 that IsSeen asks
        // for.
        game.Run(0.33f);
        Assert.Empty(ListSeen());
        switch (end)
        {
            case "read":
                Assert.Equal(Deeds.Talk("43_Reached"), game.Listen(seconds: 2f));
                break;
            case "skip":
                game.Tap("TutorialPanel/Paper/Skip");
                break;
            // The talk may or may not outlive the change of area, so the panel is closed only if
            // it is found.
            case "another area":
                game.GoTo("LanternBog");
                Scene.Find<TutorialPanel>()?.Close();
                game.GoTo("EarlyWinter");
                break;
            case "the hero falls":
                Travel.Hero.SetDamageImmunity(0f);
                Travel.Hero.KillGameActor(null);
                Scene.Get<TutorialPanel>().Close();
                game.RunUntil(() => Scene.Find<GameOverView>() is not null, withinSeconds: 5f);
                game.Get<GameOverView>().Respawn();
                game.Arrive();
                break;
            // Takes "another device" and any name without a case of its own, so a new ending needs
            // its case above.
            default:
                game.LoseAccount();
                game.TakeAccountBack();
                game.Arrive();
                break;
        }

        game.Listen(seconds: 3f);
        Assert.Equal(before, ListSeen());
    }

    /// <summary>
    /// The hint is told to leave within 5 seconds, but the talk must have removed it after 0.33.
    /// </summary>
    [Fact]
    public void Who_has_learnt_to_walk_reads_the_first_talk_without_the_lesson_across_it()
    {
        using var game = MissionScene.Play(43);
        game.Listen(seconds: 3f);
        var hint = Template.Named("Tutorial_DragToMove").Instantiate(UIController.GetRectTransformWithLayer(UILayers.Overlays));
        hint.Get<DragToMoveHint>().Leave(seconds: 5f);

        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");
        game.Run(0.33f);
        Assert.False(hint.Exists());
    }

    /// <summary>
    /// The mission is won outright in the first case and by killing the boss in the second, which
    /// is why that one goes to the boss room first.
    /// </summary>
    [Theory]
    [InlineData(43, null, "cheer, talk")]
    [InlineData(54, "EarlyWinter_BossRoom", "talk, cheer")] // whoever was beaten speaks first
    public void Nothing_that_was_won_lies_across_a_talk(int mission, string? bossRoom, string order)
    {
        using var game = MissionScene.Play(mission);
        if (bossRoom is not null)
            game.GoTo(bossRoom);
        game.Listen(seconds: 4f);

        if (bossRoom is null)
            Deeds.Mission.SetToObjectiveReached();
        else
            game.Get<Boss>().KillGameActor(null);
        // Notes what appears, in order and each once, for at most 300 steps of 0.02 = 6 seconds,
        // and stops as soon as both have been seen.
        var seen = new List<string>();
        for (var i = 0; i < 300 && seen.Count < 2; i++)
        {
            game.Step(0.02f);
            // The popup may exist already while it waits for its turn; it cheers only once its
            // stage is active.
            var isCheering = Scene.Find<PopUPMenuUI_MissionObjectiveReached>() is { Stage.Active: true };
            var isTalking = Scene.Find<TutorialPanel>() is not null;
            Assert.False(isCheering && isTalking);
            if (isTalking || isCheering)
                seen = [.. seen.Append(isTalking ? "talk" : "cheer").Distinct()];
            // Nobody reads here, so the talk is closed now and then to make way for a cheer that
            // waits behind it.
            if (isTalking && Time.Frame % 40 == 0)
                Scene.Get<TutorialPanel>().Close();
        }

        Assert.Equal(order, string.Join(", ", seen));
    }

    /// <summary>
    /// The mission is won while the piece is on show. The cheer has to be on stage a tenth of a
    /// second after the piece is clicked away.
    /// </summary>
    [Fact]
    public void Who_crafts_for_a_mission_sees_the_piece_first_and_then_the_cheer()
    {
        using var game = MissionScene.Play(11);
        game.Listen(seconds: 3f);
        GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList("GetEquipment(Bucket)"), GetItemHandler.QuickView);
        Deeds.Mission.SetToObjectiveReached();
        game.Run(3f);

        game.Get<GetItemView>().NextButton.Click();
        game.Run(0.1f);
        Assert.True(game.Get<PopUPMenuUI_MissionObjectiveReached>().Stage.Active);
    }

    [Fact]
    public void A_reward_that_comes_into_a_talk_is_seen_and_taken_first()
    {
        using var game = MissionScene.Play(43);
        game.Listen(seconds: 3f);
        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");
        game.Run(1f);

        GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList("Gold(1000)"), viewID: 1);
        game.Run(0.5f);
        // Walks up from the cover, so a talk that dimmed the cover or any parent of it would fail
        // here.
        Assert.True(IsSeen(Scene.Find<CoverView>()!.Object));

        // Clicks at each check, and passes over those at which a cover is open but no item view is
        // there to click.
        game.RunUntil(() =>
        {
            Scene.Find<GetItemView>()?.NextButton.Click();
            return !CoverView.IsAnyOpen;
        }, withinSeconds: 5f);
        // Once the reward is gone the talk goes on: the HUD must still be hidden and the paper
        // back.
        game.Run(0.4f);
        Assert.Empty(ListSeen());
        Assert.True(game.Get<TutorialPanel>().Paper.Object.Active);
    }

    /// <summary>
    /// No key is pressed in these 10 seconds, so the talk stays open, and the message must wait
    /// behind it instead of running out.
    /// </summary>
    [Fact]
    public void A_short_message_is_read_after_the_talk()
    {
        using var game = MissionScene.Play(43);
        game.Listen(seconds: 3f);
        HintViewManager.PlayRawMessage("You have reached level 5!");
        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");
        game.Run(10f);
        Assert.NotNull(Scene.Find<TutorialPanel>());

        Assert.Equal("You have reached level 5!", Scene.Find<HintMessage>()?.Message);
    }

    /// <summary>
    /// Plays each dialogue row alone and measures the paper at once, without a step of the game.
    /// The panel is made after the resize, and its own height serves as that of the window.
    /// </summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    [InlineData(3440, 1440)]
    public void The_paper_is_as_tall_as_its_words_and_takes_a_fifth_of_the_window_at_most(int width, int height)
    {
        using var game = MissionScene.Play(43);
        Screen.Resize(width, height);
        var panel = Template.Named(nameof(TutorialPanel)).Instantiate(UIController.GetRectTransformWithLayer(UILayers.Prompts)).Get<TutorialPanel>();
        var window = Box.Of(panel.Object).Height;
        var heights = new SortedSet<float>();
        foreach (var row in GameDataManager.Instance.GetAllGameData<TutorialDialogueData>()!)
        {
            panel.PlaySequence([row.ToDialogueLine()], null);
            heights.Add(panel.Paper.Height);
            Assert.True(panel.Paper.Height <= window / 5f, $"{row.Key} is {panel.Paper.Height} high");
        }

        // The upper limit alone would also pass if each paper had the same height; the lowest must
        // shrink to a ninth of the window.
        Assert.InRange(heights.Min, 0f, window / 9f); // one line is one line
    }

    /// <summary>The pieces of the HUD that a player sees.</summary>
    private static List<string> ListSeen() => [.. Scene.InPlay<HudPiece>().Where(static piece => IsSeen(piece.Object)).Select(static piece => piece.Object.Name).Order()];

    /// <summary>
    /// One faint parent is enough to hide a thing: under a group at 0.5 a child at 1 is unseen.
    /// Active or not isn't asked here, and null counts as seen.
    /// </summary>
    private static bool IsSeen(SceneObject? thing)
    {
        for (; thing is not null; thing = thing.Parent)
        {
            if (thing.Find<CanvasGroup>() is { Alpha: < 0.9f })
                return false;
        }

        return true;
    }
}
