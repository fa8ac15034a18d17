using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Inventory;

/// <summary>Says what a thing is for: in words of its own, or by what is made of it and who asks for it.</summary>
internal static class ItemPurpose
{
    public static string Of(CurrencyType currency) => Translate.T("Purpose/" + currency);

    /// <summary>What is drawn by chance is explained as a whole.</summary>
    public static string Of(GetItem reward) => reward.itemType switch
    {
        ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment => Translate.T("Purpose/SomePiece"),
        ItemType.LowRaritySkill or ItemType.HighRaritySkill or ItemType.AllRaritySkill => Translate.T("Purpose/SomeSkill"),
        ItemType.UpgradeMaterials => Translate.T("Purpose/SomeScrolls"),
        var type when GetItemsData.TryGetCurrencyType(type, out var currency) => Of(currency),
        var type => Terms.Find("Purpose/" + type) ?? "",
    };

    public static string Of(RawItemData material)
    {
        if (Terms.Find("Purpose/" + material.Key) is not null)
            return Translate.T("Purpose/" + material.Key);
        if (CoreRuneFeature.IsMaterialId(material.ID))
            return Translate.T("Purpose/Runes");

        var made = KnownRecipes.Available.Where(recipe => recipe.Uses(material.Key))
            .Select(static recipe => ItemLook.Of(CraftOrder.ResultOf(recipe)).Name).ToList();
        var lines = new List<string>();
        if (made.Count > 0)
            lines.Add(Translate.T("Purpose/Crafting", string.Join(", ", made)));
        if (material.AuctionEnabled || (GameDataManager.Instance.GetAllGameData<AuctionHouseData>() ?? []).Any(offer => offer.Cost_ItemKey == material.Key))
            lines.Add(Translate.T("Purpose/Trade"));
        return string.Join('\n', lines);
    }
}
