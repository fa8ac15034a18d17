using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Items;

internal static class Rewards
{
    public static void Give(string reward, int view = GetItemHandler.NoView) =>
        GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList(reward), view);

    /// <summary>Tables, an empty account and the interface, without a world.</summary>
    public static GameHost NewGame()
    {
        var game = new GameHost();
        var tables = new SceneObject("Tables").Add<GameDataManager>();
        tables.Initialize();
        tables.LoadAll();
        SaveHandler.InitializeInMemory();
        game.Instantiate("GameUi");
        return game;
    }
}
