/*
 * Opens popups from two small templates, Letter and Notice, and checks how UIController closes
 * them, pauses the game and fades other layers; further tests cover the short messages of
 * HintViewManager and the choice of a cleanup policy. Start provides GameUi, whose layers the
 * popups and AlphaOf need. Opening and closing take time, so tests run the game between an action
 * and what they expect of it. The waits matter: a popup that has just come up, or is leaving
 * already, answers differently from one at rest.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Ui;

public class PopupTests
{
    /// <summary>
    /// xUnit makes a new instance for each test, so the list starts empty every time.
    /// </summary>
    private readonly List<string> _heard = [];

    [Fact]
    public void Each_goes_by_its_button_or_the_back_key_and_the_game_stands_still_until_the_last_has_gone()
    {
        using var game = Start();
        UIController.PopupUI(Template.Named("Letter"), 13, fadeOtherUIs: true);
        UIController.PopupUI(Template.Named("Notice"), 9, fadeOtherUIs: true);
        game.Run(0.3f);
        Assert.Equal(0f, TimeScale.Current);
        Assert.True(UIController.IsShowing("Letter"));
        Assert.Equal(0f, AlphaOf(12)); // the notice's own layer, too: the letter above fades it

        // The back key takes the notice, which was opened last, although the letter lies in a
        // higher layer.
        game.Push(Key.Escape);
        game.Push(Key.Escape); // within the same moment: the letter stays
        game.Run(0.15f);
        Assert.False(UIController.IsShowing("Notice"));
        Assert.True(UIController.IsShowing("Letter"));

        game.Tap("Letter/Close");
        // The letter is the only popup left, so Get finds it. A second close during its way out
        // must neither fail nor upset the pause and the fading checked below.
        Scene.Get<PopUpView>().CloseView(); // it is leaving already
        game.Run(0.5f);
        Assert.False(UIController.HasOpenUI());
        Assert.Equal(1f, TimeScale.Current);
        Assert.Equal(1f, AlphaOf(12));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Escape_pressed_twice_closes_two_but_none_that_has_just_come_up(bool bringsAnother)
    {
        using var game = Start();
        UIController.PopupUI(Template.Named("Letter"), 9);
        UIController.PopupUI(Template.Named("Notice"), 9);
        game.Run(0.3f);
        SceneObject? another = null;
        // The listener runs at each press, but ??= lets it open one popup only. That one is new
        // when the second Escape comes, so this press closes nothing: letter and newcomer both
        // remain. Without the listener, the two presses close notice and letter.
        if (bringsAnother)
            UIController.OnPressBack += () => another ??= UIController.PopupUI(Template.Named("Notice"), 9);

        game.Push(Key.Escape);
        game.Run(0.2f);
        game.Push(Key.Escape);
        game.Run(0.2f);

        Assert.Equal((bringsAnother, bringsAnother), (UIController.IsShowing("Letter"), another.Exists()));
    }

    [Fact]
    public void A_refused_close_leaves_the_popup_as_it_was()
    {
        using var game = Start();
        var letter = UIController.PopupUI(Template.Named("Letter"), 9)!;
        game.Run(0.3f);
        var place = Box.Of(letter).AnchoredPosition;
        var blocker = new SceneObject("Wait");
        // The block is held in the name of an object. It stops the close button as well as the
        // back key, and ends when that object is destroyed, without a call that lifts it.
        UIController.SetBackNavigationBlocked(blocker, true);

        game.Tap("Letter/Close");
        game.Run(0.3f);
        Assert.True(UIController.IsShowing("Letter"));
        // Place and opacity are compared after 0.3 seconds, time enough for a closing animation to
        // show if the refusal had come too late.
        Assert.Equal(place, Box.Of(letter).AnchoredPosition);
        Assert.Equal(1f, letter.Get<CanvasGroup>().Alpha);

        blocker.Destroy(); // a blocker that is gone blocks nothing
        game.Tap("Letter/Close");
        game.Run(0.3f);
        Assert.False(UIController.HasOpenPopup());
    }

    [Fact]
    public void Closing_one_below_another_closes_just_that_one()
    {
        using var game = Start();
        var letter = UIController.PopupUI(Template.Named("Letter"), 9)!;
        UIController.PopupUI(Template.Named("Notice"), 9);
        letter.Get<PopUpView>().CloseView();
        game.Run(0.3f);
        Assert.False(UIController.IsShowing("Letter"));
        Assert.True(UIController.IsShowing("Notice"));
    }

    [Fact]
    public void A_guard_stops_the_back_key_but_not_a_close_by_name()
    {
        using var game = Start();
        var notice = UIController.PopupUI(Template.Named("Notice"), 9)!;
        // The guard sits on a child that is switched off, and has to be found there all the same.
        notice.AddChild("Hidden", new Stubborn()).Object.Active = false;
        game.Push(Key.Escape);
        Assert.True(UIController.HasOpenPopup());
        Assert.True(UIController.CloseUI(notice));
        // No frame has run since the first call. The notice is on its way out, so there is nothing
        // left to close and the answer is false.
        Assert.False(UIController.CloseUI(notice));
    }

    [Fact]
    public void Listeners_may_open_and_close_others_and_fail()
    {
        using var game = Start();
        game.Run(1f);
        // This listener throws at every closing. The one added after it must still be called, and
        // both closings must still succeed.
        UIController.OnUIClosing += (closing, _) => throw new InvalidOperationException(closing.Name);
        UIController.OnUIClosing += (closing, source) =>
        {
            _heard.Add($"{closing.Name} {source}");
            // Opens a popup in the middle of the first closing, which changes the open popups
            // while UIController is at work on them. The count keeps the second closing from
            // opening another.
            if (_heard.Count == 1)
                UIController.PopupUI(Template.Named("Notice"), 9);
        };
        var letter = UIController.PopupUI(Template.Named("Letter"), 9)!;
        var other = UIController.PopupUI(Template.Named("Letter"), 9)!;
        Assert.True(UIController.CloseUI(letter));
        Assert.True(UIController.TryCloseUIImmediately(other, UICleanupPolicy.None));
        // Listeners get the instance, whose name ends in "(Clone)", while IsShowing goes by the
        // name of the template. Both ways of closing report the source Direct.
        Assert.Equal(["Letter(Clone) Direct", "Letter(Clone) Direct"], _heard);
        Assert.True(UIController.IsShowing("Notice"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_message_of_two_lines_stays_below_a_screens_last_buttons_as_one_does(bool expandToFit)
    {
        using var game = Start();
        HintViewManager.PlayRawMessage("Too far away");
        HintViewManager.PlayRawMessage(Translate.T("HintMessage/DeleteLoginFailed"), expandToFit: expandToFit);
        game.Step();

        var (one, two) = (Scene.FindAll<HintMessage>()[0], Scene.FindAll<HintMessage>()[1]);
        // The second message has two lines, yet its box is as high as that of the first. The next
        // check makes sure that the lines fit into the label and do not run over its edge.
        Assert.Equal((1, 2, Box.Of(one.Object).Height), (one.Label.Layout.Lines.Length, two.Label.Layout.Lines.Length, Box.Of(two.Object).Height));
        Assert.True(two.Label.Layout.Size.Y <= two.Label.Box.Height);
    }

    [Fact]
    public void Short_messages_come_at_once_but_not_twice_in_a_row_and_live_while_the_game_is_paused()
    {
        using var game = Start();
        UIController.PopupUI(Template.Named("Letter"), 9);
        HintViewManager.PlayRawMessage("Too far away");
        game.Run(0.4f);
        HintViewManager.PlayRawMessage("Too far away");
        // A different capital makes it another message, so it is not dropped as a repetition.
        HintViewManager.PlayRawMessage("too far away", 0.2f);
        Assert.Equal(2, Count());
        game.Run(0.1f);
        HintViewManager.PlayRawMessage("Too far away");
        Assert.Equal(2, Count()); // a third would lie over the buttons of the screen
        var hints = Scene.FindAll<HintMessage>().ConvertAll(hint => Box.Of(hint.Object));
        // Pairs each message with the next one. The lower edge of the earlier must not be below
        // the upper edge of the later.
        Assert.All(hints.Zip(hints.Skip(1)), static pair =>
            Assert.True(pair.First.AnchoredPosition.Y >= pair.Second.AnchoredPosition.Y + pair.Second.Height, "They lie on each other"));
        // 1.55 seconds have now passed since the first message.
        game.Run(1.05f); // the earlier one is gone
        Assert.Equal(1, Count());

        HintViewManager.PlayRawMessage("Support: A", 12f, expandToFit: true, replaceActiveDiagnostic: true);
        // B takes the place of A instead of joining it. After 11 of its 12 seconds it stands
        // alone, and after 12.1 it is gone.
        HintViewManager.PlayRawMessage("Support: B", 12f, expandToFit: true, replaceActiveDiagnostic: true);
        game.Run(11f);
        Assert.Equal("Support: B", Scene.Get<HintMessage>().Message);
        game.Run(1.1f);
        Assert.Equal(0, Count());

        static int Count() => Scene.FindAll<HintMessage>().Count;
    }

    [Fact]
    public void A_long_message_can_be_read_to_its_end()
    {
        using var game = Start();
        HintViewManager.PlayMessage("RewardClaimed");
        HintViewManager.PlayRawMessage("<color=#B43D3D>3</color> of <color=#B43D3D>4</color> pieces");
        HintViewManager.PlayMessage("MissingRecipeItems");

        // No duration is given for any of the three. The two earlier ones are gone by now, while
        // the last must still be there to be read.
        game.Run(3f);

        Assert.Equal("HintMessage/MissingRecipeItems".GetTranslation(), Assert.Single(Scene.FindAll<HintMessage>()).Message);
    }

    /// <summary>
    /// The numbers are things, graphics, pictures, groups and scrolls. Any of them may tip the
    /// scale: the third screen has fewer things and graphics than the first, but its 6 pictures
    /// make it Heavy.
    /// </summary>
    [Theory]
    [InlineData(40, 20, 0, 2, 0, UICleanupPolicy.None)]
    [InlineData(50, 31, 0, 1, 1, UICleanupPolicy.Light)]
    [InlineData(30, 10, 6, 0, 0, UICleanupPolicy.Heavy)]
    [InlineData(100, 80, 0, 0, 1, UICleanupPolicy.Heavy)]
    public void A_screen_cleans_up_by_its_weight(int things, int graphics, int pictures, int groups, int scrolls, UICleanupPolicy expected) =>
        Assert.Equal(expected, UICleanup.GetAutoCleanupPolicy(things, graphics, pictures, groups, scrolls));

    private static GameHost Start()
    {
        var game = new GameHost();
        game.Instantiate("GameUi");
        return game;
    }

    /// <summary>
    /// Reads the group of the whole layer, which fadeOtherUIs changes, and not that of a popup.
    /// </summary>
    private static float AlphaOf(int layer) => UIController.GetRectTransformWithLayer(layer)!.Get<CanvasGroup>().Alpha;

    /// <summary>
    /// Has a close button for taps and a CanvasGroup whose opacity a test reads. Notice has
    /// neither, so tests close it by the back key or from code.
    /// </summary>
    [Template("Letter")]
    private static void BuildLetter(SceneObject root)
    {
        root.Add<CanvasGroup>();
        var close = root.AddChild("Close", new Image()).Sized(100f, 100f).Object.Add<Button>();
        root.Add(new PopUpView { CloseButtons = [close] });
    }

    [Template("Notice")]
    private static void BuildNotice(SceneObject root) => root.Add<PopUpView>();

    private sealed class Stubborn : Component, IUIBackNavigationGuard
    {
        public bool CanCloseWithBackNavigation() => false;
    }
}
