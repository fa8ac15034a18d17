using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Shop.Products;

/// <summary>Fills a card's labels, each with how much of one kind the offer holds.</summary>
public sealed class IAPRewardTextBinder : OfferText
{
    public string ZeroText { get; set; } = "x0";
    public List<IAPRewardTextBinding> ContentTexts { get; set; } = [];

    public static bool Matches(IAPRewardTextBinding binding, GetItem entry)
    {
        var isAnyScroll = binding.ItemType == ItemType.UpgradeMaterials
            && entry.itemType is >= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots;
        return (isAnyScroll || binding.ItemType == entry.itemType)
            && (entry.itemType == ItemType.UpgradeMaterials || IsSameItem(binding.ItemID, binding.ItemKey, entry));
    }

    public static int GetDisplayAmount(GetItem entry) => GetItemsData.ResolveRewardAmount(entry);

    public override void Refresh()
    {
        if (ResolveIAPData() is not { } offer || string.IsNullOrWhiteSpace(offer.RewardGetItemsData))
            return;

        if (IAPData.TryParseSingleRewardKey(offer.RewardGetItemsData, out var kind, out var amount))
        {
            foreach (var binding in ContentTexts)
                binding.AmountText.Text = kind == ItemType.Gems ? CurrencyItem.GetSpriteTag(CurrencyType.Gem) + amount : Describe(binding, amount);
        }
        else if (GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(offer.RewardGetItemsData) is not null)
        {
            var entries = offer.GetRewards();
            foreach (var binding in ContentTexts)
                binding.AmountText.Text = Describe(binding, entries.Where(entry => Matches(binding, entry)).Sum(GetDisplayAmount));
        }
        else
        {
            Log.Warning($"[IAPRewardTextBinder] Missing GetItemsData '{offer.RewardGetItemsData}' for IAPData '{offer.Key}'.");
        }
    }

    private string Describe(IAPRewardTextBinding binding, int amount) => amount >= 1 ? binding.Prefix + amount : ZeroText;
}

/// <summary>One label, and the kind or the very item that it counts.</summary>
public sealed class IAPRewardTextBinding
{
    public required Label AmountText { get; init; }
    public ItemType ItemType { get; init; }
    public string ItemKey { get; init; } = "";
    public int ItemID { get; init; }
    public string Prefix { get; init; } = "";
}
