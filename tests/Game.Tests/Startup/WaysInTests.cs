/*
 * Starts the game at chosen missions and opens its screens directly, to check what the player has
 * there, that texts can be read and that buttons behave. The screen tests go through Open, which
 * compares the interface layers before and after and returns what is new. Visible labels then pass
 * through FindFault and FindOneOver at several window sizes, while DoubleClick taps one spot twice
 * and reports what the second tap did. Both tests gather their faults in a list and assert at the
 * end, so that one run shows them together.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.Startup;

public class WaysInTests
{
    /// <summary>
    /// The first is upright and the others are wide, and the check on the height of letters applies
    /// to wide windows only.
    /// </summary>
    private static readonly IReadOnlyList<(int Width, int Height)> WindowSizes = [(540, 960), (1280, 720), (1366, 768), (1920, 1080)];

    /// <summary>
    /// One case per mission, not per screen, so that the screens of a mission share one started
    /// game.
    /// </summary>
    public static TheoryData<int> MissionsOfScreens => [.. ScreenScene.All.Select(screen => screen.Mission).Distinct()];

    /// <summary>
    /// Mission, area and tier must match exactly, while level and worn pieces are lower bounds.
    /// Mission 197, for example, must stand in Area0 at tier 1 with a level from 81 to 300 and
    /// exactly 10 pieces, since 10 is also the upper bound.
    /// </summary>
    [Theory]
    [InlineData(0, "Area0", 0, 1, 1)]
    [InlineData(4, "Area0", 0, 4, 1)]
    [InlineData(7, "MillHill", 0, 6, 2)]
    [InlineData(17, "NorthernForest", 0, 14, 9)] // its waystone is what the mission asks for
    [InlineData(196, "Area0", 0, 74, 10)] // who tells of Nightmare
    [InlineData(197, "Area0", 1, 81, 10)]
    [InlineData(330, "LanternQuay", 2, 200, 10)]
    public void A_game_begins_at_any_mission_with_what_a_player_has_by_then(int mission, string area, int tier, int leastLevel, int leastWorn)
    {
        using var game = MissionScene.Play(mission);
        game.Run(1f);
        var party = PartySaveData.GetPartySaveData();
        Assert.Equal((mission, false), (MainMissionSaveData.GetSave()!.ID, MainMissionSaveData.GetSave()!.ObjectiveReached));
        Assert.Equal((area, tier), (LevelManager.Instance!.CurrentAreaData!.Key, LevelManager.Instance.CurrentTier));
        Assert.True(DifficultySystem.IsUnlocked(tier));
        Assert.InRange(party.currentLevel, leastLevel, 300);
        Assert.InRange(HeroSaveData.Find(party.LeaderHeroID)!.GetEquippedUniques().Count, leastWorn, 10);
        // Checked both ways: the first gate must be open from mission 4 on and must not be open
        // before. A gate without a record counts as shut.
        Assert.Equal(mission > 3, LevelSaveData.FetchAreaSaveData(0, 0, "Area0")!.gateSaves.Exists(gate => gate is { GateID: 1, Unlocked: true }));
        Assert.False(UIController.HasOpenPopup());
    }

    [Fact]
    public void Start_can_be_pressed_while_a_missions_account_is_still_written()
    {
        using var game = new GameHost();
        Scene.Load("mission:7");
        // Set after the load has begun, so that the writes are still on their way when Start is
        // tapped.
        Line.Delay = TimeSpan.FromSeconds(0.5);
        game.RunUntil(() => Taps.FindTouchable("Start") is not null);
        game.Run(2f); // the account has its camp, and no player yet
        game.Tap("Start");
        game.RunUntil(() => MissionScene.IsPlaying);

        Assert.Equal((7, "MillHill"), (MainMissionSaveData.GetSave()!.ID, LevelManager.Instance!.CurrentAreaData!.Key));
        // The delay is static and would otherwise slow the games of later tests.
        Line.Delay = TimeSpan.Zero;
        game.Run(1f);
    }

    /// <summary>
    /// Explicit, so it runs only when asked for. The missions are counted up from 0 until a number
    /// has no template, so a gap in the numbers would end the test early.
    /// </summary>
    [Fact(Explicit = true)]
    public void Every_mission_begins_unfinished_in_its_area_or_on_the_way_to_it()
    {
        for (var mission = 0; Template.Find($"mission:{mission}") is not null; mission++)
        {
            using var game = MissionScene.Play(mission);
            var save = MainMissionSaveData.GetSave()!;
            Assert.Equal(mission, save.ID);
            if (save.GetMissionData() is { AreaKey.Length: > 0 })
            {
                // Either a point to walk to or a journey that isn't on foot will do. No journey at
                // all counts as no way.
                var hasWay = GpsManager.Instance!.GuidancePoint is not null || TravelStep.ToMission() is { IsOnFoot: false };
                Assert.Equal((mission, true, false), (mission, hasWay, save.ObjectiveReached));
            }
        }
    }

    [Theory]
    [MemberData(nameof(MissionsOfScreens))]
    public void Every_screen_opens_shows_all_its_texts_whole_and_closes(int mission)
    {
        using var game = MissionScene.Play(mission);
        // Sixteen of a very wide letter strain the layout. FindFault knows the name by its "WWWW"
        // and lets it be cut.
        PlayerSaveData.GetPlayerSaveData()!.SetName(new string('W', 16));
        var faults = new List<string>();
        foreach (var screen in ScreenScene.All.Where(screen => screen.Mission == mission))
        {
            var opened = Open(game, screen);
            foreach (var (width, height) in WindowSizes)
            {
                Screen.Resize(width, height);
                // One step lets the layout follow the new size before the labels are measured.
                game.Step();
                // A label gives one fault at most per size: it is compared with its neighbours
                // only if nothing is wrong with the label itself.
                faults.AddRange(
                    from popup in opened
                    let labels = popup.FindAllInChildren<Label>().FindAll(IsSeen)
                    from label in labels
                    let fault = FindFault(label) ?? FindOneOver(label, labels)
                    where fault is not null
                    select $"screen:{screen.Name} at {width}x{height}, {label.Object.Name} \"{label.Text}\": {fault}");
                if (FindCloseButton(opened) is { } close && !Taps.IsTouchable(close.Object))
                    faults.Add($"screen:{screen.Name} at {width}x{height}: something covers {close.Object}");
            }

            while (FindCloseButton(opened) is { } close)
            {
                game.TapAt(Taps.MiddleOf(close.Object));
                game.Run(0.5f);
                // If the tapped button is gone, the loop goes on to the next screen below. If it
                // is still there, the loop must break, or it would tap the same button forever.
                if (close.Exists())
                {
                    faults.Add($"screen:{screen.Name} stays open after a tap on {close.Object}");
                    break;
                }
            }

            // Removes what has no close button or didn't close, so the next screen opens on clean
            // layers.
            foreach (var popup in opened)
                UIController.CloseUIImmediately(popup);
            game.Step();
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void The_second_half_of_a_double_click_never_meets_another_button_or_pays_again()
    {
        const int mission = 20;
        using var game = MissionScene.Play(mission);
        // Enough of each currency that buttons which cost something can be paid for, even twice.
        foreach (var currency in Enum.GetValues<CurrencyType>())
            Own(currency, 100_000);
        // Shared by the rounds below, so a name is tried once in the whole test and the loops come
        // to an end.
        var tried = new HashSet<string>();
        var faults = new List<string>();
        // The first round opens nothing and tries the buttons that are there during play.
        TryAll(static () => { });
        foreach (var screen in ScreenScene.All.Where(static screen => screen.Mission == mission))
            TryAll(() => Open(game, screen));
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        void TryAll(Action open)
        {
            open();
            while (FindUntried() is { } button)
            {
                var before = Shown(game).ToList();
                faults.AddRange(DoubleClick(game, button).Select(fault => $"{NameOf(button)}, then {fault}"));
                // Two new things of the same name mean that the second tap opened the screen
                // again.
                var opened = Shown(game).Except(before).Select(static thing => thing.Name).ToList();
                if (opened.Distinct().Count() < opened.Count)
                    faults.Add($"{NameOf(button)} opens {string.Join(", ", opened)}");
                // If nothing has changed, the next button is tried on the same screen. Otherwise
                // the screens are cleared and opened afresh, since the tap may have led elsewhere.
                if (Shown(game).SequenceEqual(before))
                    continue;
                UIController.RemoveScreens(except: null);
                open();
            }

            UIController.RemoveScreens(except: null);
        }

        // Adding the name comes last in the condition, so a button that can't be pressed now isn't
        // marked as tried and may still get its turn.
        Button? FindUntried() => Shown(game).SelectMany(static thing => thing.FindAllInChildren<Button>())
            .FirstOrDefault(button => button.IsInteractable && Taps.IsTouchable(button.Object) && tried.Add(NameOf(button)));
    }

    /// <returns>What else than this button has heard a click, and what was paid a second time.</returns>
    private static List<string> DoubleClick(GameHost game, Button button)
    {
        // Kept from before the first tap, so the second hits the same spot even if the button has
        // moved or gone.
        var place = Taps.MiddleOf(button.Object);
        var heard = new List<string>();
        var owned = CountMoney();
        game.TapAt(place);
        var left = CountMoney();
        var isOver = false;
        // The listeners are added between the taps and so hear only the second. The search runs
        // after the first tap, so buttons that it brought up are included.
        foreach (var other in Scene.FindAll<Button>().Where(other => other != button))
        {
            other.OnClick.Add(() =>
            {
                if (!isOver)
                    heard.Add(other.Object.ToString());
            });
        }

        game.TapAt(place);
        // The listeners stay on their buttons, so this keeps later clicks out of the list.
        isOver = true;
        // A currency counts as paid again if it fell at both taps: 100000, 99900, 99800 is a
        // fault. 100000, 100000, 99900 is not, as only the second tap paid.
        if (button.Object.Name != "LevelUp") // many levels in a row are meant
            heard.AddRange(CountMoney().Where(money => money.Value < left[money.Key] && left[money.Key] < owned[money.Key]).Select(money => $"{money.Key} again"));
        game.Run(0.5f);
        return heard;
    }

    private static Dictionary<CurrencyType, long> CountMoney() => Enum.GetValues<CurrencyType>().ToDictionary(static money => money, Wallet.Amount);

    /// <summary>Alike for all cards and rows of a screen.</summary>
    private static string NameOf(Button button)
    {
        var screen = button.Object;
        // Climbs to the object that stands directly on a layer, whose name begins with "Layer ",
        // or to the root if there is no such layer.
        while (screen.Parent is { } parent && !parent.Name.StartsWith("Layer "))
            screen = parent;
        return $"{screen.Name}/{(button is Card ? "a card" : button.Object.Name)}";
    }

    /// <returns>What has come to stand on the layers of the interface.</returns>
    private static List<SceneObject> Open(GameHost game, ScreenScene screen)
    {
        var before = Shown(game).ToList();
        screen.Open();
        game.RunUntil(() => Shown(game).Except(before).Any(), withinSeconds: 5f, what: $"The opening of screen:{screen.Name}");
        // Ten steps of 0.1 make one second. The layers are compared again afterwards, so what
        // appeared meanwhile is returned as well.
        for (var i = 0; i < 10; i++)
            game.Step(0.1f); // until all has slid into place
        return [.. Shown(game).Except(before)];
    }

    /// <summary>That of the uppermost screen. A few have none, for they want an answer.</summary>
    private static Button? FindCloseButton(List<SceneObject> screens) =>
        screens.FindLast(static screen => screen.Exists() && screen.Find<PopUpView>() is { CloseButtons.Count: > 0 })?
            .Get<PopUpView>().CloseButtons.Find(static button => button.ActiveAndEnabled);

    /// <summary>
    /// Evaluated anew at each use, which is why callers call ToList to keep a state for comparison.
    /// Inactive objects are left out.
    /// </summary>
    private static IEnumerable<SceneObject> Shown(GameHost game) =>
        game.Get<UIController>().Layers.SelectMany(layer => layer.Object.Children).Where(thing => thing.Active);

    /// <summary>
    /// Returns the first fault found, or null. The order matters: a label in a list or under a mask
    /// returns before the check against the window, as it may rightly lie outside.
    /// </summary>
    private static string? FindFault(Label label)
    {
        const float slack = 2f;
        const float lettersInWindow = 60f; // one above the other: 12 pixels at 1280 x 720
        var layout = label.Layout;
        // A term has no space and at least two parts split by "/", the first starting with a
        // capital and the second with a character above "9", both of three or more characters.
        // "Account/Deleted" is one, "12/300" is not.
        if (label.Text.Contains("{0") || (!layout.Text.Contains(' ') && layout.Text.Split('/') is [[>= 'A' and <= 'Z', _, _, ..], [> '9', _, _, ..], ..]))
            return "it shows a term or a gap";
        var isLongName = label.Text.Contains("WWWW"); // which may end in "…"
        // The height may exceed the box by half a letter: with a font size of 24, a box 30 high
        // may hold a text of 42.
        if ((layout.IsCut && !isLongName) || layout.Size.X > label.Box.Width + slack || layout.Size.Y > label.Box.Height + layout.FontSize / 2f)
            return $"it takes {layout.Size} and has {label.Box.Size}";
        if (Canvas.IsWindowWide && PixelsOf(label) < Screen.Height / lettersInWindow)
            return $"its letters are {PixelsOf(label)} pixels high";
        if (label.FindInParents<ScrollView>() is { Viewport: { } list })
        {
            // Only the sides count, since a row above or below the visible part can be scrolled
            // to.
            var place = label.Box.RectIn(list);
            return place.X < list.Rect.X - slack || place.Right > list.Rect.Right + slack ? "its list cuts it off" : null;
        }

        if (label.FindInParents<Mask>() is not null)
            return null;

        var canvas = Scene.Get<UIController>().Get<Canvas>();
        var offMiddle = Vector2.Abs(label.Box.RectIn(canvas.Box).Center - canvas.Box.Rect.Center);
        // How far the middle of the text may be from the middle of the window. In a width of 1280,
        // a text of 200 has (1280 - 200) / 2 + 2 = 542. A text wider than the window gets a
        // negative room and so is a fault wherever it lies.
        var room = (canvas.WindowSize - layout.Size) / 2f + new Vector2(slack);
        return offMiddle.X > room.X || offMiddle.Y > room.Y ? "it lies outside the window" : null;
    }

    /// <summary>
    /// Leaves out labels that are switched off, empty or in a group faded to 0, as they can't
    /// collide with anything the player sees.
    /// </summary>
    private static bool IsSeen(Label label) =>
        label.Enabled && label.Layout.Text.Length > 0 && label.FindInParents<CanvasGroup>() is not { Alpha: 0f };

    private static string? FindOneOver(Label label, List<Label> others)
    {
        var area = AreaOf(label);
        var list = label.FindInParents<Mask>();
        // The test for another text also keeps the label from meeting itself, as it is in the list
        // too. Labels under different masks aren't compared, because one of them may be clipped
        // where they cross.
        var other = others.Find(other => other.Text != label.Text && other.FindInParents<Mask>() == list && !AreaOf(other).Overlap(area).IsEmpty);
        return other is null ? null : $"it meets {other.Object.Name} \"{other.Text}\"";
    }

    /// <summary>What its letters cover, but for a little at the rims, in pixels.</summary>
    private static Rect AreaOf(Label label)
    {
        const float rim = 6f;
        var (box, size) = (label.Box.Rect, label.Layout.Size);
        // The vertical share is turned round because y grows upwards here: a text at the start of
        // its box sits at the top, which is share 1.
        var share = new Vector2(ShareOf(label.Style.Align), 1f - ShareOf(label.Style.VerticalAlign));
        // A centred text 40 wide in a box of 100 begins at 30. With the rim taken off both ends,
        // it covers 36 to 64.
        var corner = box.Corner + (box.Size - size) * share + new Vector2(rim);
        // Taken to world coordinates, so that labels with different parents and scales can be
        // compared.
        var (low, high) = (label.Transform.PointToWorld(new Vector3(corner, 0f)), label.Transform.PointToWorld(new Vector3(corner + size - new Vector2(2f * rim), 0f)));
        return Rect.Between(low.X, low.Y, high.X, high.Y);

        static float ShareOf(TextAlign align) => align switch { TextAlign.Start => 0f, TextAlign.Center => 0.5f, _ => 1f };
    }

    /// <summary>
    /// The distance between the two points is the scale of the label in the world, whatever its
    /// position. A font size of 24 at scale 0.5 gives 12 pixels.
    /// </summary>
    private static float PixelsOf(Label label) =>
        label.Layout.FontSize * (label.Transform.PointToWorld(Vector3.UnitY) - label.Transform.PointToWorld(Vector3.Zero)).Length();
}
