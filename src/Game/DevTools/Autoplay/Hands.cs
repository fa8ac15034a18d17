using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>How the test player deals with screens: real touches, at about a person's pace.</summary>
internal sealed class Hands
{
    private const float SecondsToLook = 0.4f;
    private const float SecondsToReadLine = 2f;
    private const float SecondsToSearch = 2f;

    private string _lastTry = "nothing";

    public static async Task Pause(float seconds)
    {
        var end = Time.UnscaledNow + seconds;
        do
            await Task.Yield();
        while (Time.UnscaledNow < end);
    }

    /// <summary>Answers what asks for an answer before anything else can be done.</summary>
    /// <returns>Whether there was such a thing.</returns>
    public async Task<bool> AnswerInterruptionAsync()
    {
        if (Scene.Find<SplashScreen>() is { } splash)
        {
            await TryTouchAsync(splash.StartButton.Object);
        }
        else if (Scene.FindAll<GetItemView>() is [.., var reward])
        {
            await TryTouchAsync(reward.NextButton.Object);
        }
        else if (Scene.Find<TutorialPanel>() is not null)
        {
            await Pause(SecondsToReadLine);
            await PressAsync(Key.Enter);
        }
        else if (Scene.Find<GameOverView>() is { } gameOver)
        {
            _ = await TryTouchAsync(gameOver.DeclineReviveButton.Object) || await TryTouchAsync(gameOver.Object.FindByName("GoBack"));
        }
        else if (Scene.FindAll<SharedButtonTutorialOverlay>().Select(overlay => overlay.PointedAt).FirstOrDefault(box => box is not null) is { } pointedAt)
        {
            await TouchAsync(pointedAt.Object); // the overlay lies over it, and passes the touch on
        }
        else
        {
            return false;
        }

        return true;
    }

    /// <summary>Closes the uppermost screen, unless a lesson is about to point at something in it.</summary>
    /// <returns>Whether one was open.</returns>
    public async Task<bool> CloseScreenAsync()
    {
        if (!UIController.HasOpenUI())
            return false;

        await Pause(1f);
        if (!await AnswerInterruptionAsync())
            await PressAsync(Key.Escape);
        return true;
    }

    public Task<bool> TapAsync(string name) => TapAsync(() => Taps.FindTouchable(name)?.Object);

    /// <summary>Looks for a thing for a while, scrolls to it, and taps it.</summary>
    /// <returns>False when it never came, or lay under something else.</returns>
    public async Task<bool> TapAsync(Func<SceneObject?> find)
    {
        for (var searched = 0f; searched < SecondsToSearch; searched += SecondsToLook)
        {
            if (Scene.Find<GetItemView>() is not null && await AnswerInterruptionAsync())
                searched = 0f;
            else if (await TryTouchAsync(find()))
                return true;
            else if (find() is { ActiveInHierarchy: true } hidden)
                hidden.FindInParents<ScrollView>()?.Reveal(hidden.Get<Box>());
            await Pause(SecondsToLook);
        }

        return false;
    }

    public override string ToString() => $"last tried {_lastTry}";

    private async Task<bool> TryTouchAsync(SceneObject? thing)
    {
        if (thing is not { ActiveInHierarchy: true })
            return false;

        _lastTry = thing.ToString();
        if (!Taps.IsTouchable(thing))
            return false;

        await TouchAsync(thing);
        return true;
    }

    private async Task TouchAsync(SceneObject thing)
    {
        _lastTry = thing.ToString();
        Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} taps {thing}");
        Controls.Touch(Taps.MiddleOf(thing));
        await Task.Yield();
        await Task.Yield();
        Controls.Lift();
        await Pause(SecondsToLook);
    }

    private async Task PressAsync(Key key)
    {
        _lastTry = key.ToString();
        Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} presses {key}");
        Controls.Press(key);
        await Task.Yield();
        await Task.Yield();
        Controls.Release(key);
    }
}
