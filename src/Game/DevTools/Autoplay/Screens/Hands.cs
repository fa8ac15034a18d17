using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Hud;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>How the test player deals with screens: real touches, at about a person's pace.</summary>
/// <param name="secondsToStudy">For a screen that is new.</param>
internal sealed class Hands(float secondsToStudy = 15f)
{
    private const float SecondsToLook = 0.6f;
    private const float SecondsToSearch = 2f;
    private const float LettersReadPerSecond = 16f;

    private readonly HashSet<string> _screensSeen = [];
    private string _lastTry = "nothing";

    public static async Task Pause(float seconds)
    {
        var end = Time.UnscaledNow + seconds;
        do
            await Task.Yield();
        while (Time.UnscaledNow < end);
    }

    public static Task ReadAsync(string text) => Pause(1f + text.Length / LettersReadPerSecond);

    /// <summary>Answers what asks for an answer before anything else can be done.</summary>
    /// <returns>Whether there was such a thing.</returns>
    public async Task<bool> AnswerInterruptionAsync()
    {
        if (FindWayOn() is { } wayOn)
        {
            await Pause(SecondsToLook);
            await TryTouchAsync(wayOn.OrNull());
        }
        else if (See<SplashScreen>() is { } splash)
        {
            await TryTouchAsync(splash.StartButton.Object);
        }
        else if (See<ClipView>() is not null)
        {
            await Pause(SecondsToLook);
        }
        else if (See<GetItemView>() is { } reward)
        {
            await Pause(SecondsToLook);
            await TryTouchAsync(reward.OrNull()?.NextButton.Object);
        }
        else if (See<TutorialPanel>() is { } dialogue)
        {
            await ReadAsync(dialogue.Line);
            await PressAsync(Key.Enter);
        }
        else if (See<GameOverView>() is { } gameOver)
        {
            var isNearlyWon = See<Boss>()?.GetHealthRemainRatio() < 0.5f; // what the day's one revival is kept for
            var choice = isNearlyWon ? gameOver.AdButton : gameOver.DeclineReviveButton;
            _ = await TryTouchAsync(choice.Object) || await TryTouchAsync(gameOver.Object.FindByName("GoBack"));
        }
        else if (See<EndlessDungeonRecordView>() is { } record)
        {
            await Pause(SecondsToLook);
            await TryTouchAsync(record.OrNull()?.BackButton.Object);
        }
        else if (FindPointedAt() is { } pointedAt)
        {
            await StudyAsync();
            if (pointedAt.Exists())
                await TouchAsync(pointedAt.Object); // the overlay lies over it, and passes the touch on
        }
        else
        {
            return false;
        }

        return true;
    }

    /// <summary>Sits through the show and the rewards that a tap has brought.</summary>
    public async Task AnswerAllAsync()
    {
        do
            await Pause(SecondsToLook);
        while (await AnswerInterruptionAsync());
    }

    /// <summary>Closes the uppermost screen, unless a lesson is about to point at something in it.</summary>
    /// <returns>Whether one was open.</returns>
    public async Task<bool> CloseScreenAsync()
    {
        if (!UIController.HasOpenUI())
            return false;

        await StudyAsync();
        await Pause(1f);
        if (!await AnswerInterruptionAsync() && !await TryTakePresentAsync())
            await PressAsync(Key.Escape);
        return true;
    }

    /// <summary>Opens a screen by its button on the HUD.</summary>
    public async Task<bool> OpenAsync(string button)
    {
        if (!await TapAsync(button))
            return false;

        await StudyAsync();
        return true;
    }

    /// <summary>A grid has cards only for what is in sight, so it is leafed through.</summary>
    public Task<bool> TapCardAsync(Func<CardGrid?> findGrid, Func<int> findIndex) => TapAsync(() =>
    {
        if (findGrid()?.Grid is not { } grid || findIndex() is not (>= 0 and var index))
            return null;
        if (grid.CardAt<Card>(index) is { } card)
            return card.Object;

        grid.FindInParents<ScrollView>()!.VerticalPosition = 1f - index / (float)grid.Count;
        return null;
    });

    public Task<bool> TapAsync(string name) => TapAsync(() => Taps.FindTouchable(name)?.Object);

    /// <summary>Looks for a thing for a while, scrolls to it, and taps it.</summary>
    /// <returns>False when it never came, or lay under something else.</returns>
    public async Task<bool> TapAsync(Func<SceneObject?> find)
    {
        for (var searched = 0f; searched < SecondsToSearch; searched += SecondsToLook)
        {
            if ((See<GetItemView>() is not null || See<ClipView>() is not null) && await AnswerInterruptionAsync())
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

    /// <summary>The button of a notice that came by itself and stays until it is answered. Most come before the game has begun.</summary>
    private static SceneObject? FindWayOn() =>
        FindIn<DamagedSaveView>("PlayOn") ?? FindIn<MaintanceView>("TryAgain")
        ?? FindIn<AreaRetryView>("Retry") ?? FindIn<RegionContentDownloadView>("Retry")
        ?? FindIn<CampCombatResultPopup>("Continue") ?? FindIn<CampCombatSelectionPopup>("Retry") ?? FindIn<CampCombatSelectionPopup>("Join");

    private static SceneObject? FindIn<T>(string button) where T : Component =>
        See<T>()?.Object.FindByName(button) is { ActiveInHierarchy: true } found && Taps.IsTouchable(found) ? found : null;

    /// <summary>Not a menu that may wait: it opens those when it has found out what for.</summary>
    private static Box? FindPointedAt() => Scene.InPlay<SharedButtonTutorialOverlay>()
        .FirstOrDefault(static overlay => overlay.PointedAt is { } box
            && (overlay.IsBlocking || MenuButtonsManager.Instance?.Object is not { } menus || !box.Object.IsWithin(menus)))
        ?.PointedAt;

    private async Task StudyAsync()
    {
        if (See<PopUpView>() is { } screen && _screensSeen.Add(screen.Object.Name))
            await Pause(secondsToStudy);
    }

    private async Task<bool> TryTakePresentAsync() => See<PopupBundleView>()?.Product is { } product
        && product.GetIAPData() is { } offer && Checkout.CanTake(offer) && offer.TryGetPrice(out _, out var price) && price == 0
        && await TryTouchAsync(product.Object);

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
