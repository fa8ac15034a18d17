using Velmoor.Engine.Ui;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>A card of the bag or of a slot. It also tells that the piece is new, and that its next level can be paid.</summary>
public sealed class UniqueEquipmentCard_Inventory : UniqueEquipmentCardBase
{
    /// <summary>A hammer, for an arrow would say that the piece is better. It does not watch the wallet: its screen calls <see cref="RefreshUpgradeNotification"/>.</summary>
    public SceneObject UpgradeNotification { get; }

    public EventList<UniqueEquipmentCardBase> OnCardPressed { get; } = new();

    public UniqueEquipmentCard_Inventory(Card card) : base(card)
    {
        UpgradeNotification = AddMark("Upgrade", "Hammer", Palette.Cream, Spot.Right);
        card.OnClick.Wire(CardPress);
    }

    public override void Bind(in CardFace face, int heroID)
    {
        base.Bind(face, heroID);
        Object.Name = face.Row?.Key ?? "Unknown"; // lessons and tests find it by that
        Card.New.Active = face.Piece.isNew;
        RefreshUpgradeNotification();
    }

    public override void ShowEmpty()
    {
        base.ShowEmpty();
        Object.Name = "Empty";
        UpgradeNotification.Active = false;
    }

    public void RefreshUpgradeNotification() => UpgradeNotification.Active =
        UniqueEquipmentSaveData is { } piece && Notification_HaveNewUnique.CanUpgradeEquipment(piece);

    private void CardPress() => OnCardPressed.Invoke(this);
}
