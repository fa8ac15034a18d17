using Velmoor.Engine.Sprites;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items;

/// <summary>The cards, counters and price buttons of items, for any <see cref="Pane"/>, and what the interface itself shows of items.</summary>
public static class ItemKit
{
    extension(UIController)
    {
        /// <summary>Makes a reward view over the popup that was opened last.</summary>
        public static GetItemView SpawnItemView(string path) =>
            Template.Named(path).Instantiate(UIController.GetItemViewLayer()).Get<GetItemView>();

        /// <summary>The portrait of a hero, by the ID of the hero's row.</summary>
        public static Sprite? GetHeroIcon(int index) =>
            GameDataManager.Instance.GetGameDataWithID<CharacterData>(index) is { } hero ? Icons.Find(hero.Key) : null;

        public static Sprite? GetCurrencyIcon(CurrencyType currency) => GetItemsData.GetCurrencyIcon(currency);
    }

    extension(HintViewManager)
    {
        /// <summary>The player can't pay. An offer may come to help.</summary>
        public static void PlayNotEnoughCurrency(CurrencyType currency)
        {
            HintViewManager.PlayMessage("NotEnough", new CurrencyItem { currencyType = currency }.GetItemName());
            PopupBundleManager.Instance?.RequestContextualCurrencyBundle(currency);
        }
    }

    public static ItemCardReference ItemCard(this Pane parent, string name = "Item", float side = 150f) =>
        ItemCardReference.Add(parent.Object, name, side);

    /// <summary>One card for each entry of a reward, in place of all that the pane held.</summary>
    public static void ShowRewards(this Pane parent, IEnumerable<GetItem> rewards, float side = 150f)
    {
        parent.Object.DestroyChildren();
        foreach (var reward in rewards)
            parent.ItemCard(reward.itemKey ?? reward.itemType.ToString(), side).Show(reward);
    }

    /// <summary>Shows one entry of a reward on a card whose tap does something else, such as claiming it.</summary>
    /// <param name="rarity">Another colour than the reward's own.</param>
    public static void ShowReward(this Card card, GetItem reward, int? rarity = null, bool isNew = false)
    {
        var look = ItemLook.Of(reward);
        card.Show(look.Icon, rarity ?? look.Rarity, ItemCardReference.Times(GetItemsData.ResolveRewardAmount(reward)), isNew: isNew);
    }

    /// <summary>What the wallet holds of a currency, always up to date.</summary>
    public static CurrencyView Counter(this Pane parent, CurrencyType currency, float width = 240f) =>
        CurrencyView.Add(parent.Object, currency, width);

    /// <summary>A button with a price: below its text, or alone when that is empty. Tell it with <c>SetCost</c>.</summary>
    public static PurchaseButton PriceButton(this Pane parent, string name, string text = "", Meaning meaning = Meaning.Spend) =>
        PurchaseButton.AddTo<PurchaseButton>(parent, name, text, meaning);
}
