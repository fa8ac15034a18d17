/*
 * Checks timed movement of the interface: the entrance of a prize, and news popups that leave by
 * themselves. Each test runs the game for chosen spans and compares position, scale, opacity or
 * existence at that moment, so the spans belong to the durations of the tested classes. The news
 * tests place their popups in layer 12 of GameUi and build them from the TestNews template.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;

namespace Velmoor.Game.Tests.Ui;

public class MotionTests
{
    [Fact]
    public void A_prize_comes_in_while_the_game_is_paused_and_rests_in_its_place_however_it_is_switched()
    {
        using var game = new GameHost();
        UIPauseManager.AcquirePause(new SceneObject("Popup"));
        var prize = new SceneObject("Screen").Add(new Canvas()).Object.AddChild("Prize", new Image()).Sized(100f, 100f).At(Spot.Top, 0f, -50f);
        prize.Object.Add(new UIPopupEntranceAnimation { ScaleDelay = 0.1f });
        // No frame has run yet: adding the animation is enough to put the prize at its start,
        // twice as large and 200 above its place at -50.
        Assert.Equal((2f, -250f), (prize.Transform.LocalScale.X, prize.Box.AnchoredPosition.Y));
        game.Run(0.09f);
        Assert.Equal(2f, prize.Transform.LocalScale.X);
        game.Run(0.1f);

        // About 0.19 seconds in, the entrance is still under way. Switching the prize off must put
        // it at rest, and switching it on must start from the beginning.
        prize.Object.Active = false;
        Assert.Equal((1f, -50f), (prize.Transform.LocalScale.X, prize.Box.AnchoredPosition.Y));
        prize.Object.Active = true;
        Assert.Equal((2f, -250f), (prize.Transform.LocalScale.X, prize.Box.AnchoredPosition.Y));
        game.Run(0.6f);
        Assert.Equal((1f, -50f), (prize.Transform.LocalScale.X, prize.Box.AnchoredPosition.Y));
    }

    [Fact]
    public void Good_news_leaves_by_itself_or_by_its_button_and_tells_once()
    {
        using var game = new GameHost();
        game.Instantiate("GameUi");
        var layer = UIController.GetRectTransformWithLayer(12);
        var closed = 0;
        var news = TimedPopupBase.InstantiatePopup<News>(Template.Named("TestNews"), layer)!;
        news.Closed += () => closed++;
        game.Run(1.6f);
        Assert.InRange(news.CanvasGroup.Alpha, 0.3f, 0.9f);
        // The news is already fading. Closing it now must not let the fade raise Closed a second
        // time.
        news.CloseImmediately();
        game.Run(1f);
        Assert.Equal((1, false), (closed, news.Exists()));

        var next = TimedPopupBase.InstantiatePopup<News>(Template.Named("TestNews"), layer)!;
        next.Closed += () => closed++;
        game.Tap("TestNews/Close");
        // Long enough for the news to have left by itself, so a second report would make the count
        // 3.
        game.Run(3f);
        Assert.Equal(2, closed);
        // The template carries News and not OtherNews. The answer is null, and the copy made for
        // the search must not stay in the layer.
        Assert.Null(TimedPopupBase.InstantiatePopup<OtherNews>(Template.Named("TestNews"), layer));
        Assert.Empty(layer!.Children);
    }

    [Fact]
    public void Good_news_below_another_window_waits_for_it_to_close()
    {
        using var game = new GameHost();
        game.Instantiate("GameUi");
        var news = TimedPopupBase.InstantiatePopup<News>(Template.Named("TestNews"), UIController.GetRectTransformWithLayer(12))!;
        var window = UIController.PopupUI(Template.Named("LeaveGameModeConfirmView"), 12);
        // Without the window above it, the news would be gone well within this time.
        game.Run(5f);
        Assert.True(news.Exists());

        UIController.CloseUIImmediately(window);
        game.Run(3f);
        Assert.False(news.Exists());
    }

    private sealed class OtherNews : TimedPopupBase;

    private sealed class News : TimedPopupBase
    {
        [Template("TestNews")]
        private static void Build(SceneObject root)
        {
            var close = root.AddChild("Close", new Image()).Sized(100f, 100f).Object.Add(new Button());
            root.Add(new News { CanvasGroup = root.Add(new CanvasGroup()), CloseButton = close });
        }
    }
}
