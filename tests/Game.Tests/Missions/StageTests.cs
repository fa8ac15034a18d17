using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

/// <summary>When somebody speaks, the stage is theirs.</summary>
public class StageTests
{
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
        Assert.NotEmpty(before);

        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");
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
            default:
                game.LoseAccount();
                game.TakeAccountBack();
                game.Arrive();
                break;
        }

        game.Listen(seconds: 3f);
        Assert.Equal(before, ListSeen());
    }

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

        Assert.InRange(heights.Min, 0f, window / 9f); // one line is one line
    }

    /// <summary>The pieces of the HUD that a player sees.</summary>
    private static List<string> ListSeen() => [.. Scene.InPlay<HudPiece>().Where(static piece => IsSeen(piece.Object)).Select(static piece => piece.Object.Name).Order()];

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
