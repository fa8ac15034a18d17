/*
 * Builds and refreshes one cell of the skill list: a card with a bar for its cards below it. A
 * refresh runs the base first and then switches three marks: the shadow and the new mark follow
 * the skill's save, and the check mark follows the leader's slots.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>A skill in the list of all. One that has not been found yet lies in shadow.</summary>
public sealed class SkillCard_Inventory : SkillCardBase
{
    public required SceneObject NotFoundPanel { get; init; }
    public required SceneObject EquippedMarker { get; init; }

    public override void RefreshView()
    {
        base.RefreshView();
        NotFoundPanel.Active = SkillSaveData is null;
        // The pattern fails on null too, so a skill without a save shows no new mark.
        Card.New.Active = SkillSaveData is { isNew: true };
        // SkillData is tested first because IsEquipped needs its ID; a card with no skill bound
        // shows no check mark.
        EquippedMarker.Active = SkillData is not null && SkillInventoryView.IsEquipped(SkillData.ID);
    }

    internal static SkillCard_Inventory Add(SceneObject parent, string name)
    {
        var cell = Kit.In(parent).Column(name, spacing: 6f);
        var card = cell.Card("Card", 159f);
        var dark = Palette.Chip with { Radius = 27f, HasShine = false };
        var shadow = new Panel { Look = dark, Color = Color.White.WithAlpha(0.66f), CatchesPointer = false };
        var marker = card.Object.AddChild("Equipped", new Panel { Look = Palette.TrackOn with { Radius = 24f }, CatchesPointer = false })
            .Sized(48f, 48f);
        Kit.Icon(marker.At(Spot.TopLeft, -9f, 9f).Object, "Check", "Check", 33f);
        var cards = CardProgressBar.Add(cell).Sized(159f, 45f);
        cards.Bar.Caption.Style = cards.Bar.Caption.Style with { Size = 28f };
        return cell.Object.Add(new SkillCard_Inventory
        {
            Card = card,
            CardProgressBar = cards,
            NotFoundPanel = card.Object.AddChild("NotFound", shadow).Object,
            EquippedMarker = marker.Object,
        });
    }
}
