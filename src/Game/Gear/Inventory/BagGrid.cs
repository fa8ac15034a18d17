/*
 * Shows a list of pieces through a card grid that asks for cards by index. RefreshBagCards turns
 * the pieces into faces once, and the grid then calls BindCard to put a face on a card. SetUpCard
 * must have run on a card before it is bound or emptied, because it adds the component that both
 * look up.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>The pieces that nobody wears. However many they are, only the cards in sight exist.</summary>
public sealed class BagGrid : Component
{
    private List<CardFace> _faces = [];
    private int _heroID;

    public required CardGrid Cards { get; init; }

    public EventList<UniqueEquipmentCardBase> OnCardPressed { get; } = new();

    public IEnumerable<UniqueEquipmentSaveData> Pieces => _faces.Select(face => face.Piece);

    /// <summary>Null while it is out of sight.</summary>
    public Button? FirstCard => _faces.Count > 0 ? Cards.Grid.CardAt<Card>(0) : null;

    public void RefreshBagCards(List<UniqueEquipmentSaveData> pieces, int heroID, string emptyTerm)
    {
        (_faces, _heroID) = (pieces.ConvertAll(CardFace.Of), heroID);
        // The faces are replaced before this call, as BindCard reads them by index.
        Cards.Fill(_faces.Count, BindCard, emptyTerm);
    }

    /// <summary>
    /// A position of 1 is the top. Inactive parents are searched too, so it also works while the
    /// screen is hidden.
    /// </summary>
    public void ScrollToTop() => Cards.Grid.Object.FindInParents<ScrollView>(includeInactive: true)!.VerticalPosition = 1f;

    private void BindCard(Card card, int index) => card.Get<UniqueEquipmentCard_Inventory>().Bind(_faces[index], _heroID);

    private void SetUpCard(Card card) => card.Object.Add(new UniqueEquipmentCard_Inventory(card)).OnCardPressed.Add(OnCardPressed.Invoke);

    private void EmptyCard(Card card) => card.Get<UniqueEquipmentCard_Inventory>().ShowEmpty();

    internal static BagGrid Add(Pane parent)
    {
        var cards = parent.Cards("Bag");
        var bag = cards.Object.Add(new BagGrid { Cards = cards });
        // Wired before the bag is handed out, so that no Fill can make cards without their
        // component.
        cards.OnCardMade.Wire(bag.SetUpCard);
        cards.OnCardEmptied.Wire(bag.EmptyCard);
        return bag;
    }
}
