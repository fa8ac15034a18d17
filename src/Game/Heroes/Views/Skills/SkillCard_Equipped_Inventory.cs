/*
 * Builds and drives one slot card that adds a lock text to the equipped card. A refresh runs the
 * base refresh first and then writes the requirement. A press runs the base handler, then opens
 * the skill's details or, on a locked slot, goes to the lock handler.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>A slot on the skill screen. Filled, it leads to its skill; locked, it says what opens it.</summary>
public sealed class SkillCard_Equipped_Inventory : SkillCard_Equipped
{
    public required Label MissionLockText { get; init; }

    public override void RefreshView()
    {
        base.RefreshView();
        MissionLockText.Text = GetLockRequirementLabel();
    }

    /// <summary>
    /// A level wins over a mission: UnlockLevel 5 with UnlockMission 12 gives "Lv.5", 0 with 12
    /// gives "Q12", and 0 with 0 gives an empty text.
    /// </summary>
    public string GetLockRequirementLabel() => UnlockLevel >= 1 ? $"Lv.{UnlockLevel}" : UnlockMission >= 1 ? $"Q{UnlockMission}" : "";

    public override void BaseButtonPress()
    {
        base.BaseButtonPress();
        // An unlocked slot whose SkillData is null opens nothing, because ShowDetailView then
        // returns false.
        if (IsCurrentSlotUnlocked())
            SkillInventoryView.ShowDetailView(this);
        else
            OnLockPanelButtonPress();
    }

    internal static SkillCard_Equipped_Inventory Add(SceneObject parent, string name)
    {
        var card = Card.Add(parent, name, 168f);
        var cover = card.Object.AddChild("Locked", new Panel { Look = Palette.Chip with { Radius = 27f }, CatchesPointer = false }).Object;
        Kit.Icon(cover, "Lock", "Lock", 66f).At(Spot.Top, 0f, -27f).Color = Palette.Cream.WithAlpha(0.7f);
        return card.Object.Add(new SkillCard_Equipped_Inventory
        {
            Card = card,
            LockPanel = cover,
            MissionLockText = Kit.Label(cover, "Text", "", Letters.Caption with { Size = 36f }, Palette.Gold).Between(0f, 0.08f, 1f, 0.42f),
            EquipmentNotMatchWarning = AddWarning(card),
        });
    }
}
