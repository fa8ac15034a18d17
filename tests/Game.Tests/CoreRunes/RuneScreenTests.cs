/*
 * Drives the rune screens as a player would, by tapping named objects, and then reads the account,
 * the toast or the screen to see what came of it. Most tests begin with Start, which fills the
 * account and puts the hero on a station so that its screen opens. Names such as Support3 count
 * from one, while the lists in code count from zero. The short runs between taps give screens and
 * animations time to move, so changing a delay can change what a tap hits.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.CoreRunes.Views;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Tests.Data;
using Velmoor.Game.Tests.Gear;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.CoreRunes;

public class RuneScreenTests
{
    private static CoreRuneTransactionService Service => CoreRuneTransactionService.Default;

    /// <summary>
    /// The rows fit ticks that start set and are cleared by a tap. With the first cleared, Keep
    /// leaves the two ticked runes, while Salvage takes those two and leaves one. With all three
    /// cleared, Keep still leaves three.
    /// </summary>
    [Theory]
    [InlineData("Keep", 3)]
    [InlineData("CoreRuneResultPanel_1 Keep", 2)]
    [InlineData("CoreRuneResultPanel_1 Salvage", 1)]
    [InlineData("CoreRuneResultPanel_1 CoreRuneResultPanel_2 CoreRuneResultPanel_3 Keep", 3)]
    public void The_ticks_decide_which_new_runes_stay(string taps, int kept)
    {
        using var game = Start("CoreRuneExtractor", out var runes);

        game.TapThrough("CoreEmbryo", "Amount/More", "Amount/More", "Submit", "FamilyCoreEmbryo_Ice", "Most", "Submit", "Craft");
        Assert.Equal((5, 0), (Service.GetRawItemAmount("CoreEmbryo"), Service.GetRawItemAmount("FamilyCoreEmbryo_Ice")));
        game.TapThrough(taps.Split(' '));

        // The list from Start does not grow with the account, so its count is the number of runes
        // before crafting.
        Assert.Equal(runes.Count + kept, Service.GetAllRunes().Count);
    }

    [Fact]
    public void Memory_buys_embryos()
    {
        using var game = Start("CoreRuneExtractor", out _);

        // Most buys whole embryos only, which is why 5 memory is left over.
        game.TapThrough("CoreMemory", "Most", "Submit", "Craft");

        Assert.Equal((11, 5), (Service.GetRawItemAmount("CoreEmbryo"), Service.GetRawItemAmount("CoreMemory")));
    }

    [Fact]
    public void A_rune_is_worn_and_reforged_around_its_locks_and_the_rest_is_salvaged()
    {
        // The keys are copied out here, so the reroll can't change what they are compared with.
        using var game = Start("CoreRuneReforger", out var runes);
        var (rune, before) = (runes[0], runes[0].GetSupportAffixes().ConvertAll(affix => affix.Key));

        // Three locks are the limit: the fourth tap only brings the toast, so supports 4 and 5 are
        // still free to change.
        game.TapThrough(rune.KEY, "Equip", "Reforge", "Support1/Lock", "Support2/Lock", "Support3/Lock", "Support4/Lock");
        Assert.Equal("A maximum of three support affixes can be locked.", Toast);
        game.TapThrough("RerollAll", "RerollAll");
        game.Run(1f);
        Assert.Equal([true, true, true, false, false], rune.GetSupportAffixes().Select((affix, i) => affix.Key == before[i]));
        Assert.Equal(440, Service.GetRawItemAmount("RuneDust"));

        // SelectAll passes over the worn rune and the favourite, so just these two outlast the
        // salvage. The open views are closed first to get back to the cards beneath.
        game.TapThrough("CoreRuneReforgeView/Window/Close", runes[1].KEY, "Buttons/Favourite", "CoreRuneDetailView/Window/Close", "Manage", "SelectAll", "SalvageChosen", "Confirm");
        Assert.Equal([rune, runes[1]], Service.GetAllRunes());
    }

    [Fact]
    public void A_single_reroll_changes_only_the_chosen_support()
    {
        using var game = GearGame.Start();
        var rune = RuneScreens.FillAccount()[0];
        var before = rune.GetSupportAffixes();
        CoreRuneScreen.Open<CoreRuneHandmadeSingleRerollView>(CoreRuneHandmadeSingleRerollView.TemplateName)!.Show(rune, 0);
        game.Run(0.4f);

        // The view was opened on support 0, so this also shows that a tap moves the choice to
        // index 2.
        game.TapThrough("Support3", "Reroll");

        // Except leaves the old supports that the rune no longer has, which must be the third
        // alone.
        Assert.Equal([before[2]], before.Except(rune.GetSupportAffixes()));
    }

    [Fact]
    public void Salvaging_one_rune_takes_two_taps_close_together()
    {
        using var game = Start("CoreRuneReforger", out var runes);

        // The first tap only arms the button. After 4.5 seconds that has lapsed, so the next tap
        // arms it anew and the rune is still there; the one right after it salvages.
        game.TapThrough(runes[0].KEY, "Salvage");
        game.Run(4.5f);
        game.TapThrough("Salvage");
        Assert.Contains(runes[0], Service.GetAllRunes());
        game.TapThrough("Salvage");
        Assert.DoesNotContain(runes[0], Service.GetAllRunes());
    }

    [Fact]
    public void A_merge_uses_up_two_runes_and_the_catalyst()
    {
        using var game = Start("CoreRuneMerger", out var runes);

        game.TapThrough(runes[0].KEY, runes[1].KEY, runes[2].KEY, "Catalyst", "Buttons/Merge");

        // The rune chosen first survives and the other two are used up. Intersect leaves the rest
        // of the account out of the comparison.
        Assert.Equal([runes[0]], Service.GetAllRunes().Intersect(runes[..3]));
        Assert.Equal(1, Service.GetRawItemAmount("RekindlingCatalyst"));
    }

    [Fact]
    public void A_broken_rune_can_be_looked_at_but_is_neither_merged_nor_reforged()
    {
        // Index 5 is the last of six saved affixes, the core and five supports, so the rune is now
        // one support short.
        using var game = Start("CoreRuneMerger", out var runes);
        runes[0].Edit(rune => rune.SavedAffixes.RemoveAt(5));

        // A Reset button that can't be used shows that the tap put nothing into the merge.
        game.TapThrough(runes[0].KEY);
        Assert.False(game.Get<CoreRuneMergeView>().ResetButton.Interactable);

        game.TapThrough("CoreRuneMergeView/Window/Close");
        StandOn(game, "CoreRuneReforger");
        game.TapThrough(runes[0].KEY, "CoreRuneDetailView/Window/Close");
        Assert.False(game.Get<CoreRuneReforgeLauncherView>().ReforgeButton.Interactable);
    }

    [Fact]
    public void The_extractor_hides_a_material_whose_row_is_gone_and_reports_it_once()
    {
        // The row is renamed while the screen is open. The load has to be forced, because a table
        // that is loaded already would not be read again.
        using var game = Start("CoreRuneExtractor", out _);
        var rows = Content.Text("tables/RawItemData.json")!.Replace("FamilyCoreEmbryo_Ice", "Gone");
        GameDataManager.Instance.Source = new Texts(("RawItemData", rows));
        GameDataManager.Instance.LoadGameData<RawItemData>("RawItemData", force: true);
        var reports = 0;
        Log.Listen(line => reports += line.Text.Contains("family=Ice;") ? 1 : 0);

        // The listener is in place before these taps. Each of them may refresh the screen, yet the
        // missing material must be reported once in all.
        game.TapThrough("CoreEmbryo", "Submit", "Reset");

        Assert.Null(game.Get<CoreRuneExtractorView>().Object.FindByName("FamilyCoreEmbryo_Ice"));
        Assert.Equal(1, reports);
    }

    [Fact]
    public void Leaving_the_extractor_closes_all_that_it_has_opened()
    {
        using var game = Start("CoreRuneExtractor", out var runes);
        var extractor = game.Get<CoreRuneExtractorView>();
        game.TapThrough("CoreEmbryo", "Submit", "Craft", "Keep", "Above/Result");
        extractor.OpenReforge(runes[0]);
        game.Run(0.4f);
        Assert.Equal(3, Scene.FindAll<CoreRuneScreen>().Count);

        // No time runs between this call and the check, so all three screens must close within the
        // call itself.
        extractor.RequestCloseFromMapProp();

        Assert.Empty(Scene.FindAll<CoreRuneScreen>());
    }

    [Fact]
    public void While_runes_are_off_a_station_is_not_there()
    {
        // Start would fill the account, so the game is started by itself here; the test counts on
        // runes being off at this point.
        using var game = GearGame.Start();

        Assert.False(StandOn(game, "CoreRuneExtractor").Active);
        Assert.False(UIController.IsShowing(CoreRuneExtractorView.TemplateName));
    }

    [Fact]
    public void While_runes_are_off_no_screen_speaks_of_those_in_the_account()
    {
        // The rune is put on before the switch goes off, since SetToEquip changes nothing while
        // runes are off. Now there is something in the account that a screen could give away.
        using var game = MissionScene.Play(20);
        RuneScreens.FillAccount()[0].SetToEquip(GearGame.Leader.ID);
        CoreRuneFeature.IsEnabled = false;

        foreach (var screen in ScreenScene.All.Where(screen => screen.Mission == 20 && !screen.Name.StartsWith("rune", StringComparison.Ordinal)))
        {
            // Comparing with what was there before finds the popups this screen brought, so only
            // they are closed at the end of the round.
            var before = Shown();
            screen.Open();
            game.RunUntil(() => Shown().Except(before).Any(), what: screen.Name);
            game.Step(0.1f);
            var ui = game.Get<UIController>().Object;
            var words = ui.FindAllInChildren<Label>().Select(label => label.Text)
                .Concat(ui.FindAllInChildren<Image>().Select(image => $"{image.Object.Name} {image.Sprite}"));
            // Object and sprite names are searched as well as texts. The pattern finds a small
            // "rune" only at the start of a word, so "prune" would pass.
            Assert.All(words, text => Assert.DoesNotMatch("Rune|\\brune|Embryo|Core ?Memory|Lock ?Stone|Catalyst", text));
            Shown().Except(before).ToList().ForEach(popup => UIController.CloseUIImmediately(popup));
            game.Step();
        }

        List<SceneObject> Shown() => [.. game.Get<UIController>().Layers.SelectMany(layer => layer.Object.Children).Where(thing => thing.Active)];
    }

    [Fact]
    public void A_held_card_opens_its_rune_and_a_worn_rune_comes_off()
    {
        using var game = Start("CoreRuneReforger", out var runes);

        // Holding the card for 1.3 seconds opens the rune's details, and lifting the finger must
        // not close them again.
        game.TapThrough("Manage");
        game.Press(runes[0].KEY);
        game.Run(1.3f);
        Controls.Lift();
        game.Run(0.1f);
        game.TapThrough("Equip");
        Assert.Equal(runes[0].KEY, GearGame.Leader.EquippedCoreRuneKey);
        game.TapThrough("Worn", "Unequip");
        Assert.Equal("", GearGame.Leader.EquippedCoreRuneKey);
    }

    [Fact]
    public void A_refusal_shakes_its_line_and_leaves_it_as_it_was()
    {
        using var game = Start("CoreRuneExtractor", out _);
        var (cost, craft) = (game.Get<CoreRuneExtractorView>().CostText, game.Get<CoreRuneExtractorView>().CraftButton);
        game.TapThrough("CoreEmbryo", "Submit");
        // With all gold gone the button looks unusable but still takes taps, and a tap is answered
        // with the shake and the toast.
        new SaveHandlerCoreRuneInventoryGateway().SpendGold(Service.GetGold());
        game.Run(0.1f);
        var atRest = Look();
        Assert.Equal(Palette.Unusable, craft.Panel.Look);

        // The second tap lands in the middle of the first shake. If the line took its place at
        // that moment for its resting place, it would end up shifted or in the wrong colour.
        game.Tap("Craft");
        game.Run(0.05f);
        Assert.NotEqual(atRest, Look());
        game.Tap("Craft");
        game.Run(0.5f);

        // The toast shows what is owned and what is needed: 0 of the 50,000 gold that one embryo
        // costs to craft.
        Assert.Equal(atRest, Look());
        Assert.EndsWith("(0/50,000)", Toast);

        object Look() => (cost.Color, cost.Box.AnchoredPosition, cost.Transform.LocalScale);
    }

    [Fact]
    public void Rows_pass_their_taps_on_and_a_set_lock_can_always_be_opened()
    {
        using var game = new GameHost();
        Arena.Open();
        var (rune, heard) = (RuneScreens.FillAccount()[0], new List<string>());
        var list = game.Get<UIController>().Layers[UILayers.Screens].Object.AddChild("List", new ColumnLayout()).Sized(900f).At(Spot.Center).Object;
        var item = Template.Named(CoreRuneListItemView.TemplateName).Instantiate(list).Get<CoreRuneListItemView>();
        var row = Template.Named(CoreRuneSupportAffixRow.TemplateName).Instantiate(list).Get<CoreRuneSupportAffixRow>();
        // The lock is set first because the row is bound with canChangeLock false. Even so, a tap
        // on a lock that is set must be passed on, or a player could not open it again.
        Service.ToggleLock(rune, 2);

        item.Bind(rune, selected: false, equipped: false, chosen => heard.Add(chosen.KEY));
        row.Bind(2, rune.GetSupportAffixes()[2], "", selected: false, canChangeLock: false, i => heard.Add($"chose {i}"), i => heard.Add($"lock {i}"));
        game.TapThrough("CoreRuneListItemView/Row", "CoreRuneSupportAffixRow/Row", "Line/Lock");

        Assert.Equal([rune.KEY, "chose 2", "lock 2"], heard);
        Assert.Equal("Fire Core Rune  <size=70%>Focused</size>", item.TitleText.Text);
    }

    /// <summary>
    /// The caller owns the returned game and must dispose of it. The account is filled before the
    /// station appears, so its screen opens on these runes.
    /// </summary>
    private static GameHost Start(string station, out List<CoreRuneSaveData> runes)
    {
        var game = GearGame.Start();
        runes = RuneScreens.FillAccount();
        StandOn(game, station);
        return game;
    }

    private static SceneObject StandOn(GameHost game, string template)
    {
        // Standing the station right on the hero brings the hero into its reach, and half a second
        // is enough for its screen to open.
        var station = Template.Named(template).Instantiate();
        station.Transform.Position = Scene.FindAll<HeroPlayer>().First().Transform.Position;
        game.Run(0.5f);
        return station;
    }
}
