/*
 * Adds three overlays to the base card: a dimming cover, a tick and a mark for worn pieces. The
 * constructor makes them once, and later calls just switch them on and off. Bind sets the worn
 * mark but leaves cover and tick as they were, so on a reused card SetState has to follow it.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Merging;

/// <summary>A card of the merge screen: dimmed while it can't be picked, ticked once it is, and marked when somebody wears it.</summary>
public sealed class UniqueEquipmentCard_MergeCard : UniqueEquipmentCardBase
{
    private readonly SceneObject _unavailableBlock;
    private readonly SceneObject _tick;
    private readonly SceneObject _equippedHint;

    public PanelLook EmptyLook { get; init; } = Palette.EmptyCard;

    public UniqueEquipmentCard_MergeCard(Card card) : base(card)
    {
        // Lets the pointer through, so a dimmed card can still be tapped and the screen can tell
        // why it is refused.
        var cover = new Image { Sprite = new PanelSprite(27f), Color = Palette.Dim.WithAlpha(0.55f), CatchesPointer = false };
        _unavailableBlock = card.Object.AddChild("UnavailableBlock", cover).Filling().Object;
        var tick = Kit.Icon(card.Object, "Tick", "Check", 96f).At(Spot.Center, 0f, 9f);
        tick.Color = GoodColor;
        _tick = tick.Object;
        _equippedHint = AddMark("Equipped", "Hero", Palette.Cream, Spot.TopRight);
        SetState(isSelectable: true, isStaged: false);
    }

    public override void Bind(in CardFace face, int heroID)
    {
        base.Bind(face, heroID);
        _equippedHint.Active = face.Piece.IsWorn;
    }

    public override void ShowEmpty()
    {
        base.ShowEmpty();
        // Comes after the base call, so that this look is the one that stays.
        Card.Panel.Look = EmptyLook;
        _equippedHint.Active = false;
        SetState(isSelectable: true, isStaged: false);
    }

    public void SetState(bool isSelectable, bool isStaged)
    {
        // A staged piece is dimmed even if it is selectable, so that the tick stands out on it.
        _unavailableBlock.Active = !isSelectable || isStaged;
        _tick.Active = Card.IsChosen = isStaged;
    }
}
