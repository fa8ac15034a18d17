using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.CoreRunes.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Tests.Gear;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.CoreRunes;

public class RuneScreenTests
{
    private static CoreRuneTransactionService Service => CoreRuneTransactionService.Default;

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

        Assert.Equal(runes.Count + kept, Service.GetAllRunes().Count);
    }

    [Fact]
    public void Memory_buys_embryos()
    {
        using var game = Start("CoreRuneExtractor", out _);

        game.TapThrough("CoreMemory", "Most", "Submit", "Craft");

        Assert.Equal((11, 5), (Service.GetRawItemAmount("CoreEmbryo"), Service.GetRawItemAmount("CoreMemory")));
    }

    [Fact]
    public void A_rune_is_worn_and_reforged_around_its_locks_and_the_rest_is_salvaged()
    {
        using var game = Start("CoreRuneReforger", out var runes);
        var (rune, before) = (runes[0], runes[0].GetSupportAffixes().ConvertAll(affix => affix.Key));

        game.TapThrough(rune.KEY, "Equip", "Reforge", "Support1/Lock", "Support2/Lock", "Support3/Lock", "Support4/Lock");
        Assert.Equal("A maximum of three support affixes can be locked.", GearGame.LastHint);
        game.TapThrough("RerollAll", "RerollAll");
        game.Run(1f);
        Assert.Equal([true, true, true, false, false], rune.GetSupportAffixes().Select((affix, i) => affix.Key == before[i]));
        Assert.Equal(440, Service.GetRawItemAmount("RuneDust"));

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

        game.TapThrough("Support3", "Reroll");

        Assert.Equal([before[2]], before.Except(rune.GetSupportAffixes()));
    }

    [Fact]
    public void Salvaging_one_rune_takes_two_taps_close_together()
    {
        using var game = Start("CoreRuneReforger", out var runes);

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

        Assert.Equal([runes[0]], Service.GetAllRunes().Intersect(runes[..3]));
        Assert.Equal(1, Service.GetRawItemAmount("RekindlingCatalyst"));
    }

    [Fact]
    public void While_runes_are_off_a_station_is_not_there()
    {
        using var game = GearGame.Start();

        Assert.False(StandOn(game, "CoreRuneExtractor").Active);
        Assert.False(UIController.IsShowing(CoreRuneExtractorView.TemplateName));
    }

    private static GameHost Start(string station, out List<CoreRuneSaveData> runes)
    {
        var game = GearGame.Start();
        runes = RuneScreens.FillAccount();
        StandOn(game, station);
        return game;
    }

    private static SceneObject StandOn(GameHost game, string template)
    {
        var station = Template.Named(template).Instantiate();
        station.Transform.Position = Scene.FindAll<HeroPlayer>().First().Transform.Position;
        game.Run(0.5f);
        return station;
    }
}
