/*
 * Cuts talks off by closing the game, by the hero's fall, by another device or by a fight, and
 * checks what is told afterwards and what is dropped. An AccountFolder shared by two games stands
 * for one player who closes the game and starts it again; disposing the first game is the closing.
 * BeginFight holds talks back until its wolf is killed, ReadUntil stops at a chosen point of a
 * talk, and TakeRewards clears the covers that come before one.
 */
using Velmoor.Engine.Input;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

/// <summary>What is said once is heard once, whatever comes between.</summary>
public class TalkBreakTests
{
    private const int LastMission = 189; // of the act

    /// <summary>
    /// A talk counts as heard once its second line is fully written; half of that line isn't
    /// enough, and the whole talk is told again.
    /// </summary>
    [Theory]
    [InlineData("the reward", true)]
    [InlineData("a fight", true)]
    [InlineData("line 1", true)]
    [InlineData("line 2, half written", true)]
    [InlineData("line 2", false)]
    public void A_talk_that_closing_the_game_cuts_off_is_told_at_the_next_start(string lastSeen, bool isToldAgain)
    {
        using var folder = new AccountFolder();
        using (var game = MissionScene.Play(LastMission, folder.Options))
        {
            if (lastSeen == "a fight")
                BeginFight();
            Mission.SetToObjectiveReached();
            // In a fight the sign to go on is the next mission's number, otherwise the first
            // cover. "the reward" then closes the game with that cover still open.
            game.RunUntil(() => lastSeen == "a fight" ? Mission.ID > LastMission : CoverView.IsAnyOpen, withinSeconds: 20f);
            if (lastSeen != "the reward")
                ReadUntil(game, lastSeen);
        }

        Assert.Equal(isToldAgain ? Talk("189_End") : [], HearAtStart(folder));
        // The start before has heard out whatever was left, so this one must be silent in each
        // case.
        Assert.Empty(HearAtStart(folder));
    }

    [Fact]
    public void Last_words_that_the_heros_fall_and_another_device_cut_off_follow_when_he_is_back()
    {
        using var game = MissionScene.Play(52);
        game.GoTo("EarlyWinter_BossRoom");
        // Boss and hero fall without a step between them, so his last words find no moment to
        // begin.
        game.Get<Boss>().KillGameActor(null);
        Travel.Hero.KillGameActor(null);
        Assert.Empty(game.Listen(seconds: 3f));

        game.Get<GameOverView>().Respawn();
        game.RunUntil(() => Scene.Find<TutorialPanel>() is not null, withinSeconds: 10f);
        game.LoseAccount();
        game.TakeAccountBack();

        // The talk was cut off a second time after the respawn, yet it comes whole, and ahead of
        // the words about the respawn.
        Assert.Equal([.. Talk("54_Reached"), Translate.T("Tutorial/Respawn_1_1")], game.Listen(seconds: 20f));
    }

    [Fact]
    public void Who_was_cut_off_in_his_last_words_writes_the_rest()
    {
        using var folder = new AccountFolder();
        using (var game = MissionScene.Play(330, folder.Options))
        {
            game.GoTo("LanternQuay");
            Arena.AddFoe("Unclaimed", Travel.Hero.Transform.Position + Vector3.UnitZ * 5f).KillGameActor(null);
            game.RunUntil(() => Scene.Find<TutorialPanel>() is not null, withinSeconds: 3f);
            Assert.Equal("The Unclaimed", game.Get<TutorialPanel>().SpeakerName.Text);
        }

        using var later = MissionScene.Play(330, folder.Options);
        // Rewards may come before the letter and would keep it waiting, so each check clears them
        // first.
        later.RunUntil(() =>
        {
            TakeRewards(later);
            return Scene.Find<TutorialPanel>() is not null;
        }, withinSeconds: 20f);
        Assert.Equal(("A letter from The Unclaimed", true), (later.Get<TutorialPanel>().SpeakerName.Text, later.Get<TutorialPanel>().Post.Active));
    }

    /// <summary>
    /// The cut talk isn't made up for by itself: a second Tubb has to be met, and then it is heard
    /// from its first line.
    /// </summary>
    [Fact]
    public void First_words_that_another_device_cuts_off_wait_for_the_next_meeting()
    {
        using var game = MissionScene.Play(100);
        Meet();
        game.RunUntil(() => Scene.Find<TutorialPanel>() is not null, withinSeconds: 3f);
        game.LoseAccount();
        game.TakeAccountBack();
        game.Run(5f);
        TakeRewards(game);

        Meet();
        Assert.Equal(Talk("158_Start"), game.Listen(seconds: 3f));

        static void Meet() =>
            Arena.AddFoe("Tubb", Travel.Hero.Transform.Position + Vector3.UnitZ * 5f).SetToAlert(invokeOthers: false);
    }

    [Fact]
    public void Nobody_speaks_of_an_errand_in_a_fight_but_the_errands_go_on()
    {
        using var game = MissionScene.Play(34);
        var wolf = BeginFight();
        Mission.SetToObjectiveReached();
        // For 40 rounds of half a second, 20 seconds in all, rewards are taken and no talk may
        // open. The missions still move on from 34 to 36, and the start of 35 is told after the
        // fight.
        for (var i = 0; i < 40; i++)
        {
            game.Push(Key.Enter); // takes the rewards
            game.Run(0.5f);
            Assert.Null(Scene.Find<TutorialPanel>());
        }

        Assert.Equal(36, Mission.ID);
        wolf.KillGameActor(null);
        Assert.Equal(Talk("35_Start"), game.Listen(seconds: 3f));
    }

    [Fact]
    public void Nobody_sends_the_hero_to_a_foe_whom_he_beats_before_they_could_speak()
    {
        using var game = MissionScene.Play(238);
        var wolf = BeginFight();
        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == 239);
        Kill("Hatchoo");

        wolf.KillGameActor(null);

        // The whole list is compared, so a start talk of 239, which would send him to a foe
        // already beaten, would fail here.
        Assert.Equal(Talk("239_Reached"), game.Listen(seconds: 5f));
    }

    [Theory]
    [InlineData(23, false)] // which way to go
    [InlineData(191, true)] // who asks for help from below
    public void What_only_helps_with_an_errand_is_not_said_once_it_is_over_but_the_story_is(int missionID, bool isTold)
    {
        // Starts one mission earlier, so that the tested one both begins and ends within the fight
        // and its first talk is still waiting when the wolf dies.
        using var game = MissionScene.Play(missionID - 1);
        var wolf = BeginFight();
        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == missionID);
        Mission.SetToObjectiveReached();

        wolf.KillGameActor(null);

        // Other talks may be heard as well, so only the first line of this one is looked for.
        Assert.Equal(isTold, game.Listen(seconds: 5f).Contains(Talk($"{missionID}_Start").First()));
    }

    /// <summary>Nobody gets hurt in it.</summary>
    private static Enemy BeginFight()
    {
        // Neither side can be hurt, so the fight lasts until a test ends it with KillGameActor.
        Travel.Hero.SetDamageImmunity(1000f);
        var wolf = Arena.AddFoe("Wolf", Travel.Hero.Transform.Position + Vector3.UnitZ * 14f);
        wolf.SetDamageImmunity(1000f);
        wolf.SetToAlert(invokeOthers: false);
        return wolf;
    }

    private static void TakeRewards(GameHost game)
    {
        while (CoverView.IsAnyOpen)
        {
            game.Push(Key.Enter);
            game.Run(0.5f);
        }
    }

    private static void ReadUntil(GameHost game, string lastSeen)
    {
        TakeRewards(game);
        for (var line = 1; ; line++)
        {
            game.Run(0.5f);
            if (lastSeen == "a fight" || lastSeen == $"line {line}, half written")
                return;
            game.Run(5.5f);
            if (lastSeen == $"line {line}")
                return;
            game.Push(Key.Enter);
        }
    }

    private static List<string> HearAtStart(AccountFolder folder)
    {
        using var game = MissionScene.Play(LastMission, folder.Options);
        return game.Listen(seconds: 3f);
    }
}
