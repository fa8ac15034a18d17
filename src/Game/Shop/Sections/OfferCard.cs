using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>An offer on a shelf: its name, its picture, what it holds, and its button.</summary>
public sealed class OfferCard : Component
{
    private const float PictureSide = 192f;

    public required IAPHandler Product { get; init; }
    public required Label Title { get; init; }
    public required Image Picture { get; init; }

    /// <summary>Gets a card for each thing that the offer holds, or brings every day.</summary>
    public required SceneObject Rewards { get; init; }

    /// <summary>Says what cards can't, where there is a term for it.</summary>
    public Label? Note { get; set; }

    protected override void OnActivated() => Show(Product.IAPDataKey);

    public void Show(string iapDataKey)
    {
        Product.ConfigureIAPDataKey(iapDataKey);
        if (Product.GetIAPData() is not { } offer)
            return;

        Title.Text = offer.GetTitle();
        Picture.Sprite = offer.GetContentType() == ContentType.Hero ? UIController.GetHeroIcon(offer.ItemID) : Icons.Find(offer.Key);
        Kit.In(Rewards).ShowRewards(offer.GetShownRewards(), RewardStrip.CardSide);
        if (offer.GetContentType() == ContentType.Hero)
            ShopKit.InfoButton(Rewards, () => PartyView.Open()?.ConfigureInitialPreviewHero(offer.ItemID));
        Note?.Text = offer.GetNote();
        Note?.Object.Active = Note.Text.Length > 0;
    }

    /// <summary>One of two or three side by side.</summary>
    internal static void AddTile(Pane grid, string key, int rarity)
    {
        var card = grid.Panel(key, padding: 18f);
        var title = card.Text("", "ShopItem_Title", ShopKit.Name with { Wrap = false });
        var picture = card.Showcase(null, rarity, height: 168f);
        var rewards = card.Row("Rewards", spacing: 9f).Object;
        card.Object.Add(new OfferCard { Title = title, Picture = picture, Rewards = rewards, Product = IAPHandler.Add(card, key) });
    }

    /// <summary>As wide as the page.</summary>
    internal static OfferCard AddWide(Pane section, string key, int rarity)
    {
        var (card, picture, lines) = AddFrame(section, key, icon: null, rarity);
        var head = lines.Row("Head");
        var title = head.Heading("", "ShopItem_Title").Flexible(width: 1f);
        var note = lines.Text("", "ShopItem_SubTitle", Letters.Small, Palette.FadedInk);
        var foot = lines.Row("Foot");
        var rewards = foot.Row("Rewards", spacing: 9f, Spot.Left).Fill().Object;
        var product = IAPHandler.Add(AddButtonPlace(foot), key);
        var timeStyle = Letters.Small with { Weight = 900, Wrap = false, Align = TextAlign.Right };
        product.TimeLimitText = head.Text("", "TimeLeft", timeStyle, Palette.FadedInk);
        return card.Object.Add(new OfferCard { Title = title, Picture = picture, Note = note, Rewards = rewards, Product = product });
    }

    /// <summary>A wide panel, its picture, and the column beside that.</summary>
    internal static (Pane Card, Image Picture, Pane Lines) AddFrame(Pane section, string name, Sprite? icon, int rarity)
    {
        var panel = section.Object.AddChild(name, new Panel { Look = Palette.Panel }).Object;
        panel.Add(new RowLayout { Spacing = 18f, Padding = 18f, Alignment = Spot.Left });
        var card = new Pane(panel);
        var picture = card.Showcase(icon, rarity, PictureSide, PictureSide);
        var lines = card.Column("Lines", spacing: 9f, Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        return (card, picture, lines);
    }

    internal static Pane AddButtonPlace(Pane foot)
    {
        var place = foot.Column("Take");
        place.Box.Sized(width: 264f);
        return place;
    }
}
