using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Chests;

/// <summary>A chest or a book of the shop: opened with a key, or now and then after a show.</summary>
/// <param name="Key">Names its reward row, its timer and its picture alike.</param>
internal sealed record ChestCard(string Key, string Title, CurrencyType Currency, int Rarity)
{
    public static readonly ChestCard CommonChest = new("CommonChest", "ShopRelated/ShopView_ChestCheap_Title", CurrencyType.SilverKey, 2);
    public static readonly ChestCard EpicChest = new("EpicChest", "ShopRelated/ShopView_ChestGreat_Title", CurrencyType.MagicKey, 4);
    public static readonly ChestCard CommonSkillBook =
        new("CommonSkillBook", "ShopRelated/ShopView_CommonSkillBook_Title", CurrencyType.SilverSkillKey, 1);
    public static readonly ChestCard MagicSkillBook =
        new("MagicSkillBook", "ShopRelated/ShopView_MagicSkillBook_Title", CurrencyType.MagicSkillKey, 4);

    public SceneObject Add(Pane grid)
    {
        var (card, purchase) = AddCard(grid, Key, Key);
        var lacking = card.PriceButton("NoKey", meaning: Meaning.Plain);
        lacking.OnClick.Wire(purchase.Purchase); // which says what is missing
        card.Object.Add(new ChestKeysManager
        {
            CurrencyType = Currency,
            PurchaseButton = purchase.Get<PurchaseButton>(),
            DefaultPurchaseButton = lacking,
        });
        card.FreeButton(Key).OnVideoCompleted.Wire(purchase.GetItemHandler.GetItems);
        return card.Object;
    }

    /// <summary>Adds it with the twin that stands in for it during a lesson.</summary>
    public TutorialChestReplacement AddWithLesson(Pane grid, TutorialChestKind kind)
    {
        var (twin, purchase) = AddCard(grid, "Lesson" + Key, TutorialChestPurchase.SourceKey(kind));
        twin.Text("Shop/HandPicked", "Note", ShopKit.Note, Palette.FadedInk).Flexible(height: 1f);
        twin.Object.Active = false;
        return new TutorialChestReplacement(kind, twin.Object, purchase, Add(grid));
    }

    private (Pane Card, PurchaseWithCurrency_Chests Purchase) AddCard(Pane grid, string name, string sourceKey)
    {
        var card = grid.Panel("ChestCardBase_" + name, padding: 18f);
        var title = card.Text(Title, "ShopItem_Title", ShopKit.Name with { Wrap = false });
        card.Showcase(Key, Rarity, height: 234f).AddInfoButton(() => ChestInfoView.Open(sourceKey, title.Text));
        var reward = card.Object.Add(new GetItemHandler { SourceKey = sourceKey });
        var purchase = new PurchaseWithCurrency_Chests { GetItemHandler = reward, CurrencyType = Currency, AmountNeed = 1 };
        return (card, card.PriceButton("Open").Object.Add(purchase));
    }
}
