using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>Shows a piece's icon on a card of the kit, with marks for a favourite and for one that needs a reset.</summary>
public abstract class EquipmentCardBase : Component
{
    internal static readonly Color FavouriteColor = Color.Hex(0xFF5C7A);
    private protected static readonly Color GoodColor = Color.Hex(0x9BE05A);

    private readonly SceneObject _favouriteIndicator;
    private readonly SceneObject _balanceUpdatedIcon;
    private readonly SceneObject _fitsNobodyIcon;

    public Card Card { get; }

    /// <summary>The hero for whom it is shown.</summary>
    public int HeroID { get; private set; }

    protected CardFace Face { get; private set; }

    /// <summary>Adds its marks to the card, on whose object it then belongs.</summary>
    protected EquipmentCardBase(Card card)
    {
        Card = card;
        _favouriteIndicator = AddMark("Favourite", "Health", FavouriteColor, Spot.Left);
        _balanceUpdatedIcon = AddMark("BalanceUpdated", "Warning", Palette.Gold, Spot.Right);
        _fitsNobodyIcon = AddMark("FitsNobody", "Lock", Palette.Cream, Spot.Right);
    }

    public virtual void Bind(in CardFace face, int heroID)
    {
        (Face, HeroID, Card.Item) = (face, heroID, face.Piece);
        Card.Icon.Sprite = face.Icon ?? Sprite.None;
        _favouriteIndicator.Active = face.Piece.Favourited;
        _balanceUpdatedIcon.Active = face.NeedsReset;
        _fitsNobodyIcon.Active = face is { FitsNobody: true, NeedsReset: false };
    }

    public virtual void ShowEmpty()
    {
        Face = default;
        Card.ShowEmpty();
        _favouriteIndicator.Active = _balanceUpdatedIcon.Active = _fitsNobodyIcon.Active = false;
    }

    protected SceneObject AddMark(string name, Sprite icon, Color color, Spot spot) => AddMark(Card, name, icon, color, spot);

    /// <summary>A small sign on a dark dot at the card's edge, hidden to begin with.</summary>
    internal static SceneObject AddMark(Card card, string name, Sprite icon, Color color, Spot spot)
    {
        var (right, up) = (spot == Spot.Left ? -9f : 9f, spot == Spot.TopRight ? 9f : 0f);
        var dot = card.Object.AddChild(name, new Panel { Look = Palette.Mark, CatchesPointer = false }).Sized(45f, 45f).At(spot, right, up);
        Kit.Icon(dot.Object, "Icon", icon, 30f).At(Spot.Center).Color = color;
        dot.Object.Active = false;
        return dot.Object;
    }
}
