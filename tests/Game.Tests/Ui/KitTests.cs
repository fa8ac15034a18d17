/*
 * Builds windows from the Kit's parts and uses them as a player would, by taps on named paths,
 * then reads what the parts show. Most tests work on the bare window from NewWindow; the popup
 * test needs GameUi and the template that TestWishView registers. Layout and animation move only
 * with game.Step and game.Run, so several tests let time pass before they tap or compare.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.Ui;

public class KitTests
{
    [Fact]
    public void A_player_looks_through_a_full_screen()
    {
        using var game = new GameHost();
        var window = Kit.Window(new SceneObject("Screen").Add(new Canvas()).Object, "Things", isFull: true);
        var (kinds, bag) = (window.Tabs("Kinds", "All", "Armor"), window.Cards("Bag"));
        // Nobody calls Choose, so the first fill depends on the tabs announcing their first tab by
        // themselves, at the latest in the Step below.
        kinds.OnChosen.Add(kind => bag.Fill(kind == 0 ? 32 : 8, (card, i) => card.Show("Bucket", rarity: 0, foot: $"Lv {40 - i}")));
        bag.OnTapped.Add(place => bag.Chosen = place);
        game.Step();
        game.Tap("Content/Card"); // the first one in sight
        Assert.Equal(0, bag.Chosen);

        game.Tap("Kinds/Armor");
        // Place 7 holds the last of 8 things, so its foot is 40 - 7 = 33. Place 8 still has a
        // card, but an emptied one: "" and not null.
        Assert.Equal(("Lv 33", ""), (FootOf(7), FootOf(8))); // fewer things, then empty places

        string? FootOf(int place) => bag.Grid.CardAt<Card>(place)?.Foot.Text;
    }

    [Fact]
    public void A_grid_says_why_it_is_empty_and_no_empty_place_runs_through_that()
    {
        using var game = new GameHost();
        var bag = NewWindow().Cards("Bag");
        Fill(0);
        Assert.Equal((Translate.T("Inventory/Empty"), false), (bag.Note.Text, Scene.InPlay<Card>().Any()));
        Fill(1);
        Assert.Equal(("", true), (bag.Note.Text, Scene.InPlay<Card>().Any()));

        // The Step lets the grid take over the new count before anybody looks at it.
        void Fill(int count)
        {
            bag.Fill(count, (card, _) => card.Show("Bucket", rarity: 0), emptyTerm: "Inventory/Empty");
            game.Step();
        }
    }

    [Fact]
    public void A_popup_from_the_kit_covers_the_game_and_goes_by_its_close_button()
    {
        using var game = new GameHost();
        game.Instantiate("GameUi");
        var popup = UIController.PopupUI(Template.Named("TestWishView"), layer: 10)!;
        game.Step(); // while it slides in, its backdrop stays
        // A point in the corner lies outside the window, so only the backdrop can catch it there.
        Assert.Equal(popup.FindChild("Backdrop"), Hits.TopAt(new Vector2(5f, 5f))?.Object);
        game.Run(0.3f);
        game.Tap("Wish");
        game.Tap("TestWishView/Window/Close");
        game.Run(0.3f);
        Assert.False(UIController.HasOpenPopup());
        Assert.Equal(1, popup.Get<TestWishView>().Wishes);
    }

    [Fact]
    public void A_button_that_cannot_be_used_tells_why()
    {
        using var game = new GameHost();
        var heard = new List<string>();
        var window = NewWindow();
        var button = window.Button("Make", "Make", Meaning.Spend);
        button.OnClick.Add(() => heard.Add("made"));
        button.OnRefused.Add(() => heard.Add("too poor"));
        game.Tap("Make");
        button.Interactable = false;
        // The tap lands on the caption, a child, and must still count for the button. Each tap may
        // reach one of the two lists of listeners only, so two taps give two words.
        game.Tap("Make/Caption");
        Assert.Equal(["made", "too poor"], heard);
    }

    [Fact]
    public void Tabs_turn_pages_from_the_one_that_was_chosen_first()
    {
        using var game = new GameHost();
        var window = NewWindow();
        var tabs = window.Tabs("Pages", "Chests", "Gems");
        tabs.Pages = [window.Panel("ChestPage").Object, window.Panel("GemPage").Object];
        var heard = new List<int>();
        tabs.OnChosen.Add(heard.Add);
        // A choice made before the first Step replaces the usual first tab: heard begins with 1,
        // and no 0 comes before it.
        tabs.Choose(1); // whoever opens the shop may lead to a page
        game.Step();
        Assert.Equal((false, true), (tabs.Pages[0].Active, tabs.Pages[1].Active));

        game.Tap("Chests");
        Assert.Equal((true, false), (tabs.Pages[0].Active, tabs.Pages[1].Active));
        Assert.Equal([1, 0], heard);
    }

    [Fact]
    public void Texts_follow_the_language_until_somebody_writes_them()
    {
        using var game = new GameHost();
        var window = NewWindow();
        var place = window.Text("AreaNames/AreaName_Area0");
        Assert.Equal(("Mossgate", "Wishes"), (place.Text, window.Title.Text));

        place.Get<LocalizedText>().Finish = text => $"Back to {text}";
        Terms.Language = "xx"; // English stands in
        Assert.Equal("Back to Mossgate", place.Text);
        // "Nowhere" is no term, so it survives the change of language. The term written next is
        // translated again, and Finish, set earlier, still wraps it.
        LocalizedText.Write(place, "Nowhere");
        Terms.Language = "en";
        Assert.Equal("Nowhere", place.Text);
        LocalizedText.Write(place, "RegionContent/Retry");
        Terms.Language = "zh-TW";
        Assert.Equal("Back to 重試", place.Text);
    }

    [Fact]
    public void Numbers_roll_and_steppers_stop_at_their_ends()
    {
        using var game = new GameHost();
        var window = NewWindow();
        var chip = window.Chip("Gold", "Gold");
        var stepper = window.Stepper("Count", 1, 2);
        chip.Amount = 1000;
        game.Run(0.2f);
        Assert.NotEqual("0", chip.Number.Text);
        game.Run(0.5f);
        // The expected text is formatted here too, so the group separator follows the culture of
        // the run.
        Assert.Equal($"{1000:N0}", chip.Number.Text);

        game.Tap("Count/More");
        // The second tap finds the stepper at its end and changes nothing.
        game.Tap("Count/More");
        Assert.Equal((2, false), (stepper.Value, stepper.More.IsInteractable));
        // Lowering Most pulls Value down from 2 to 1. That is also the lower end, so Less goes off
        // as well.
        stepper.Most = 1; // the player can pay for fewer now
        Assert.Equal((1, false), (stepper.Value, stepper.Less.IsInteractable));
    }

    private static Window NewWindow() => Kit.Window(new SceneObject("Screen").Add(new Canvas()).Object, "Wishes");

    private sealed class TestWishView : PopUpView
    {
        public int Wishes { get; private set; }

        private void MakeWish() => Wishes++;

        /// <summary>
        /// Template.Named finds this builder by the name given here. The view has to exist before
        /// the button, whose click is wired to its method.
        /// </summary>
        [Template("TestWishView")]
        private static void Build(SceneObject root)
        {
            var window = Kit.Window(root, title: "Wishes");
            window.Text("One wish a day");
            var view = window.AsPopup(new TestWishView());
            window.Button("Wish", "Make a wish", Meaning.Spend).OnClick.Wire(view.MakeWish);
        }
    }
}
