using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>One place on a hero's body: the card of what is worn there, or a faint shape of what would fit.</summary>
public sealed class EquipmentSlot : Component
{
    public const float Side = 120f;

    private bool _wasShown;

    public required EquipmentPosition EquipmentPosition { get; init; }
    public required UniqueEquipmentCard_Inventory Card { get; init; }
    public required Image GhostIcon { get; init; }

    /// <summary>A ring that lies over the card while the slot can be chosen.</summary>
    public required Button HighlightButton { get; init; }

    /// <summary>Says that the bag holds something for it.</summary>
    public required SceneObject Notification { get; init; }

    /// <param name="piece">Null empties it.</param>
    public void Show(UniqueEquipmentSaveData? piece, int heroID)
    {
        Card.ShowInSlot(piece, heroID, popsOnChange: _wasShown);
        _wasShown = true;
        if (piece is null)
            ShowGhostIcon(CardFace.IconOf(EquipmentPosition.GetEquipmentGroupForSlot()));
        else
            HideGhostIcon();
    }

    /// <summary>Lights the slot up and reports taps on it, also while it is empty.</summary>
    public void Subscribe(Action<EquipmentSlot> onChosen)
    {
        HighlightButton.OnClick.Add(() => onChosen(this));
        HighlightButton.Object.Active = true;
    }

    public void UnSubscribe()
    {
        HighlightButton.OnClick.RemoveAllListeners();
        HighlightButton.Object.Active = false;
    }

    /// <summary>Shows the faint shape of one piece in place of that of its group.</summary>
    public void SetSpriteIcon(EquipmentDataBase row) => ShowGhostIcon(row.GetIcon());

    public void HideGhostIcon() => GhostIcon.Object.Active = false;

    public void SetEquipHintNotification(bool visible) => Notification.Active = visible;

    public static EquipmentSlot Add(Pane parent, EquipmentPosition position)
    {
        var slot = parent.Object.AddChild(position.ToString(), new Box()).Sized(Side, Side).Object;
        var card = Ui.Widgets.Card.Add(slot, "Card", Side).At(Spot.Center);
        var ghost = Kit.Icon(slot, "GhostItemSprite", CardFace.IconOf(position.GetEquipmentGroupForSlot()), 78f).At(Spot.Center);
        (ghost.Color, ghost.Shadow) = (Palette.FadedInk.WithAlpha(0.45f), Color.Clear);
        var ring = slot.AddChild("Highlight", new Image { Sprite = new PanelSprite(27f, Line: 8f), Color = Palette.Gold }).Filling();
        ring.Object.Active = false;
        var hint = Badge.Add(slot, "Notification");
        hint.Active = false;
        return slot.Add(new EquipmentSlot
        {
            EquipmentPosition = position,
            Card = card.Object.Add(new UniqueEquipmentCard_Inventory(card)),
            GhostIcon = ghost,
            HighlightButton = ring.Object.Add(new TapButton { TargetGraphic = ring }),
            Notification = hint,
        });
    }

    private void ShowGhostIcon(Sprite? icon)
    {
        GhostIcon.Sprite = icon ?? Sprite.None;
        GhostIcon.Object.Active = true;
    }
}
