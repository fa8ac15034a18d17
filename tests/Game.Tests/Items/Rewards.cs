/*
 * Helpers that start a game without a world, grant rewards written as text and add up what the
 * player owns. Give and Holdings go through the save, so a game must have been started before
 * either is called.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Items;

internal static class Rewards
{
    public static void Give(string reward, int view = GetItemHandler.NoView) =>
        GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList(reward), view);

    /// <summary>All that the player owns and could lose.</summary>
    public static Dictionary<ItemLook, long> Holdings() => Totals(
    [
        .. Enum.GetValues<CurrencyType>().Select(type => new CurrencyItem { currencyType = type, amount = Wallet.Amount(type) }),
        .. SaveHandler.GetAll<RawItemSaveData>(),
        .. SaveHandler.GetAll<SkillSaveData>(),
        .. SaveHandler.GetAll<UniqueEquipmentSaveData>(),
    ]);

    /// <summary>
    /// Items with the same look are merged, so stacks of 3 and 4 count as 7, and two holdings
    /// compare equal however they are split into records.
    /// </summary>
    public static Dictionary<ItemLook, long> Totals(List<GameItem> items) =>
        items.GroupBy(ItemLook.Of).ToDictionary(alike => alike.Key, alike => alike.Sum(item => item.amount));

    /// <summary>Tables, an empty account and the interface, without a world.</summary>
    public static GameHost NewGame(bool hasInterface = true)
    {
        var game = new GameHost();
        var tables = new SceneObject("Tables").Add<GameDataManager>();
        tables.Initialize();
        tables.LoadAll();
        SaveHandler.InitializeInMemory();
        if (hasInterface)
            game.Instantiate("GameUi");
        // The caller owns the host and has to dispose of it.
        return game;
    }
}
