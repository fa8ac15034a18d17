using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.DevTools.Labs;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.KeyDungeon;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Levels;

public class SparePartsTests
{
    [Theory]
    [InlineData(0f, 30)]
    [InlineData(0.5f, 30)]
    [InlineData(2f, 30)]
    [InlineData(0.5f, 1)]
    public void A_generated_path_reaches_the_last_row_and_replaces_the_one_before(float complexity, int rows)
    {
        using var game = new GameHost();
        var tiles = new SceneObject("Tiles");
        var tile = Template.Named("Prop/Crate");
        var generator = tiles.Add(new LevelGenerator { TileTemplate = tile, BlockContainer = tiles, Complexity = complexity, GridZ = rows });

        generator.GenerateLevel();
        generator.GenerateLevel();
        game.Step();

        Assert.Equal(Enumerable.Range(0, rows), generator.MainPath.Select(cell => cell.Z).Distinct());
        Assert.Equal(generator.MainPath.Count, tiles.Children.Count);
    }

    [Fact]
    public void The_test_scene_opens_each_view()
    {
        using var game = MissionScene.Play(20);
        ButtonPanel.Show(new SceneObject("Lab").Add<SparePartsLab>().Object);
        foreach (var button in new[] { "KeyDungeon", "VoyageComplete", "AreaSelect", "SaveViews" })
        {
            game.Run(0.5f);
            Assert.False(UIController.HasOpenPopup());
            game.Tap("Buttons/" + button);
            game.Run(0.5f);
            Assert.True(UIController.HasOpenPopup());
            UIController.PressBack();
        }
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void The_key_is_spent_only_on_an_area_that_comes(bool isOvertaken, int keysLeft)
    {
        using var game = MissionScene.Play(20);
        var keys = CurrencySaveData.GetCurrencySave(CurrencyType.EndlessDungeonPremiumKey);
        keys.ChangeAmount(1 - keys.amount);
        var view = UIController.PopupUI(Template.Named(nameof(KeyDungeonEntranceView)), UILayers.Screens)!.Get<KeyDungeonEntranceView>();
        view.Bind(AreaData.Find("ClankMarket")!);

        view.PurchaseButton.OnClick.Invoke();
        if (isOvertaken)
            LevelManager.Instance!.BuildArea(AreaData.Find("Area0"));
        game.Run(4f);

        Assert.Equal(isOvertaken ? "Area0" : "ClankMarket", LevelManager.Instance!.CurrentAreaData!.Key);
        Assert.Equal(keysLeft, Wallet.Amount(CurrencyType.EndlessDungeonPremiumKey));
    }
}
