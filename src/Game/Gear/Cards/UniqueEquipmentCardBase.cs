using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>Shows a piece on a card of the kit: icon, rarity, rank, level, and whether it is a favourite or needs a reset.</summary>
public class UniqueEquipmentCardBase : Component
{
    internal static readonly Color FavouriteColor = Color.Hex(0xFF5C7A);

    private readonly SceneObject _favouriteIndicator;
    private readonly SceneObject _balanceUpdatedIcon;

    public Card Card { get; }

    /// <summary>Null on an empty card.</summary>
    public UniqueEquipmentSaveData? UniqueEquipmentSaveData => Face.Piece;
    public EquipmentData? UniqueEquipmentData => Face.Row;

    /// <summary>The hero for whom it is shown.</summary>
    public int HeroID { get; private set; }

    protected CardFace Face { get; private set; }

    /// <summary>Adds its marks to the card, on whose object it then belongs.</summary>
    public UniqueEquipmentCardBase(Card card)
    {
        Card = card;
        card.Stars.Style = Letters.Caption with { Size = 30f, Align = TextAlign.Left, Wrap = false };
        (card.Stars.Color, card.Stars.Outline) = (Palette.Gold, 3f);
        card.Stars.Between(0f, 1f, 0.6f, 1f, new Margins(13f, 6f, 0f, -45f));
        _favouriteIndicator = AddMark("Favourite", "Health", FavouriteColor, Spot.Left);
        _balanceUpdatedIcon = AddMark("BalanceUpdated", "Warning", Palette.Gold, Spot.Right);
    }

    public void Bind(UniqueEquipmentSaveData save, int heroID) => Bind(CardFace.Of(save), heroID);

    public virtual void Bind(in CardFace face, int heroID)
    {
        (Face, HeroID) = (face, heroID);
        Card.Panel.Look = EquipmentColorManager.GetItemFrameColor(face.Piece.GetItemRarity());
        Card.Icon.Sprite = face.Icon ?? Sprite.None;
        (Card.Foot.Text, Card.Stars.Text) = (face.Level, face.Rank);
        _favouriteIndicator.Active = face.Piece.Favourited;
        _balanceUpdatedIcon.Active = face.NeedsReset;
    }

    public virtual void ShowEmpty()
    {
        Face = default;
        Card.ShowEmpty();
        _favouriteIndicator.Active = _balanceUpdatedIcon.Active = false;
    }

    /// <summary>A small sign on a dark dot at the card's edge, hidden to begin with.</summary>
    protected SceneObject AddMark(string name, Sprite icon, Color color, Spot spot)
    {
        var (right, up) = (spot == Spot.Left ? -9f : 9f, spot == Spot.TopRight ? 9f : 0f);
        var dot = Card.Object.AddChild(name, new Panel { Look = Palette.Mark, CatchesPointer = false }).Sized(45f, 45f).At(spot, right, up);
        Kit.Icon(dot.Object, "Icon", icon, 30f).At(Spot.Center).Color = color;
        dot.Object.Active = false;
        return dot.Object;
    }
}
