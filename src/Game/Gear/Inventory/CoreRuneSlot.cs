using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>The hero's core rune on the equipment screen. It is hidden while runes are switched off, and locked until Old Velmoor.</summary>
public sealed class CoreRuneSlot : Component
{
    private const string UnlockAreaKey = "Velmoor_Inside";
    private const ChapterDifficulty UnlockDifficulty = ChapterDifficulty.Nightmare;

    public required SceneObject Lock { get; init; }
    public required Image Icon { get; init; }

    public int HeroID { get; private set; }

    private static bool IsUnlocked => CoreRuneFeature.IsEnabled && DifficultySystem.HasEnteredArea(UnlockDifficulty, UnlockAreaKey);

    public void RefreshCoreRuneSlot(int heroID)
    {
        HeroID = heroID;
        Object.Active = CoreRuneFeature.IsEnabled;
        Lock.Active = !IsUnlocked;
        // TODO(CoreRuneSaveData): while IsUnlocked, show Icon with the icon of the hero's GetEquippedCoreRune(); and let InventoryController_Unique refresh on the rune's OnEquipChanged and OnSaveDataChanged
        Icon.Object.Active = false;
    }

    private void ShowCoreRuneDetail()
    {
        if (!IsUnlocked)
        {
            var difficulty = Translate.T("Difficulty_" + DifficultySystem.GetDisplayName((int)UnlockDifficulty));
            HintViewManager.PlayMessage("ReachToUnlock", difficulty, Translate.T("AreaNames/AreaName_" + UnlockAreaKey));
            return;
        }

        // TODO(CoreRuneDetailView): when the hero wears a rune, open "CoreRuneDetailView" on UILayers.Details, read-only, for it and HeroID in place of this toast
        HintViewManager.PlayMessage("CoreRuneSlotEmpty");
    }

    internal static CoreRuneSlot Add(SceneObject parent)
    {
        var card = Card.Add(parent, "EquipmentSlot (CoreRune)", EquipmentSlot.Side);
        var slot = card.Object.Add(new CoreRuneSlot
        {
            Icon = Kit.Icon(card.Object, "GhostItemSprite", null, 90f).At(Spot.Center),
            Lock = Kit.Icon(card.Object, "Lock", "Lock", 66f, isOnPaper: true).At(Spot.Center).Object,
        });
        card.OnClick.Wire(slot.ShowCoreRuneDetail);
        return slot;
    }
}
