/*
 * Builds one camp's card and redraws its join button from the feature's state. Add makes the
 * widgets from a CampLook, and Show then decides caption, color and price on each call. The card
 * keeps no state of its own and wires no click; its owner does both the refreshing and the wiring.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>A camp to choose: its lantern, its name, what it stands for, and the button to join it.</summary>
public sealed class CampCard : Component
{
    public required string CampKey { get; init; }
    public required KitButton Join { get; init; }

    public void Show(CampCombatFeature camp)
    {
        var isOwn = camp.Member?.CampKey == CampKey;
        // A price appears only to a member of the other camp who has changes left; a first choice
        // shows none.
        var hasPrice = camp.Member is not null && !isOwn && CampCombatSeason.HasCampChangesRemaining(camp.Member);
        // Only a busy feature blocks the tap. The own camp and a price beyond the wallet merely
        // change the look.
        Join.Interactable = !camp.Busy;
        var canPay = !hasPrice || Wallet.Amount(CurrencyType.Gem) >= CampCombatSeason.CampChangeGemCost;
        Join.Panel.Look = isOwn || !canPay ? Palette.Unusable : Palette.Of(hasPrice ? Meaning.Spend : Meaning.Go);
        LocalizedText.Write(Join.Caption!, isOwn ? "CampCombat/YourCamp" : "CampCombat/Join");
        Join.Note!.Object.Active = hasPrice;
        AmountLabel.Write(Join.Note, PurchaseButton.GetCostText(CurrencyType.Gem, CampCombatSeason.CampChangeGemCost));
    }

    internal static CampCard Add(Pane row, CampLook look)
    {
        var card = row.Panel(look.Name, look.Panel with { Radius = 36f, Glows = true, HasShadow = true });
        (card.Box.PreferredWidth, card.Box.FlexibleWidth) = (400f, 1f);
        Kit.Icon(card.Object, "Lantern", look.Icon, 210f);
        Kit.Label(card.Object, "Name", look.NameTerm, Letters.Title, Palette.Cream, outline: 4.5f);
        Kit.Label(card.Object, "Motto", look.MottoTerm, Letters.Centered, Palette.Cream, outline: 3f).Box.MinHeight = 66f;
        // The empty note matters: Show uses Join.Note without a null check.
        var join = card.Button("Join", "CampCombat/Join", Meaning.Go, note: "").Sized(height: 126f).Flexible(width: 1f);
        return card.Object.Add(new CampCard { CampKey = look.Key, Join = join });
    }
}
