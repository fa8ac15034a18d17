/*
 * Fills the part of an offer's popup that describes the offer: title, picture, words, reward cards
 * and summary. Add builds the empty labels and containers once inside a window, and Bind then
 * writes an offer into them and can do so again for another one. The choice of picture is static,
 * so the HUD button of an offer uses it too and shows the same image.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>The name and the picture of an offer, a few words from whoever brings it, and what it holds.</summary>
public sealed class PopupBundleContentBinder : Component
{
    public required Label TitleText { get; init; }
    public required Image RewardImage { get; init; }
    public required Label Words { get; init; }
    public required SceneObject Cards { get; init; }
    public required Label RewardSummaryText { get; init; }

    /// <summary>Names what the player is short of, on an offer that helps with that.</summary>
    public required Label CurrencyText { get; init; }

    /// <summary>Two entries share each line.</summary>
    public static string BuildRewardSummary(IEnumerable<GetItem> items) => string.Join(
        '\n',
        items.Select(static item => $"{ItemLook.Of(item).Name} x{GetItemsData.ResolveRewardAmount(item)}")
            .Chunk(2).Select(static line => string.Join("  •  ", line)));

    /// <summary>The picture that was drawn for it, else that of the finest thing in it.</summary>
    public static Sprite? ResolveBundleContentIcon(PopupBundleData data) =>
        Icons.Find(data.MenuButtonIcon) ?? Icons.Find(data.Key)
        ?? data.Product.GetRewards().OrderBy(static item => GetRewardIconPriority(item.itemType))
            .Select(static item => ItemLook.Of(item).Icon).FirstOrDefault();

    /// <summary>
    /// Writes empty values as well, such as Sprite.None or an empty text, so that nothing of an
    /// offer bound earlier stays visible.
    /// </summary>
    public void Bind(PopupBundleData data)
    {
        var rewards = data.Product.GetRewards();
        TitleText.Text = data.Product.GetTitle();
        RewardImage.Sprite = ResolveBundleContentIcon(data) ?? Sprite.None;
        // All chapter offers share one text, while the others look for one under their own key. A
        // missing term leaves the label empty.
        Words.Text = Terms.Find("Offers/Words_" + (data.RequireChapterWaystone ? "Chapter" : data.Key)) ?? "";
        Kit.In(Cards).ShowRewards(rewards, side: 168f);
        RewardSummaryText.Text = BuildRewardSummary(rewards);

        // Shown only for exactly one currency. With none or several the label is hidden and its
        // old text stays in it unseen, because the pattern below doesn't match either.
        CurrencyText.Object.Active = data.ContextualCurrencyTypes.Length == 1;
        if (data.ContextualCurrencyTypes is [var currency])
            CurrencyText.Text = Translate.T("Offers/ShortOf", CurrencyItem.GetSpriteTag(currency), ItemLook.Of(currency).Name);
    }

    /// <summary>
    /// The title is the window's own label rather than a new one. The other texts start empty and
    /// wait for Bind.
    /// </summary>
    internal static PopupBundleContentBinder Add(Window window, PanelLook look, float pictureSide)
    {
        var picture = Showpiece.Add(window.Object, look, pictureSide);
        var currency = window.Text("", "ShortOf", Letters.Heading with { Align = TextAlign.Center });
        var words = window.Text("", "Words", Letters.Centered);
        var hollow = window.Panel("Content", Palette.Hollow);
        return window.Object.Add(new PopupBundleContentBinder
        {
            TitleText = window.Title,
            RewardImage = picture,
            CurrencyText = currency,
            Words = words,
            Cards = hollow.Row("Cards", spacing: 24f).Object,
            RewardSummaryText = hollow.Text("", "Amount_Text", Letters.Centered with { Size = 32f }),
        });
    }

    /// <summary>
    /// The lowest number wins, and OrderBy keeps the given order among equals. Rewards listed as
    /// Skills, Mount, Hero rank 1, 0, 1, so the mount gives the picture; with Skills and Hero alone
    /// it is Skills, the first listed.
    /// </summary>
    private static int GetRewardIconPriority(ItemType kind) => kind switch
    {
        ItemType.UniqueEquipment or ItemType.MonthlyUniqueEquipment or ItemType.Mount or ItemType.MonthlyMount => 0,
        ItemType.Skills or ItemType.Hero or ItemType.RawItem => 1,
        _ => 2,
    };
}
