using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>The card of a piece that heroes wear: framed by its tier, with its rank and its level.</summary>
public class UniqueEquipmentCardBase : EquipmentCardBase
{
    /// <summary>Null on an empty card.</summary>
    public UniqueEquipmentSaveData? UniqueEquipmentSaveData => Face.Piece;
    public EquipmentData? UniqueEquipmentData => Face.Row;

    public UniqueEquipmentCardBase(Card card) : base(card)
    {
        card.Stars.Style = Letters.Caption with { Size = 38f, Align = TextAlign.Left, Wrap = false };
        (card.Stars.Color, card.Stars.Outline) = (Palette.Gold, 3f);
        card.Stars.Between(0f, 1f, 0.6f, 1f, new Margins(15f, 6f, 0f, -54f));
    }

    public override void Bind(in CardFace face, int heroID)
    {
        base.Bind(face, heroID);
        Card.Panel.Look = EquipmentColorManager.GetUISetting(face.Piece.Tier).InventoryCardFrameColor;
        (Card.Foot.Text, Card.Stars.Text) = (face.Level, face.Rank);
    }

    /// <summary>For a card that is a fixed slot. It can be tapped only while it holds a piece.</summary>
    /// <param name="piece">Null empties it.</param>
    /// <param name="popsOnChange">Draws the eye to a piece that was not there before.</param>
    public void ShowInSlot(UniqueEquipmentSaveData? piece, int heroID, bool popsOnChange = true)
    {
        Card.Enabled = piece is not null;
        if (piece is null)
        {
            ShowEmpty();
            return;
        }

        if (popsOnChange && piece != UniqueEquipmentSaveData)
        {
            Tween.CompleteAll(Transform);
            Transform.PunchScale(new Vector3(0.22f, 0.22f, 0f), 0.4f, swings: 5).Unscaled();
        }

        Bind(CardFace.Of(piece), heroID);
    }
}
