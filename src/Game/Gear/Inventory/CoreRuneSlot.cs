/*
 * Shows one hero's core rune and answers a press on it. RefreshCoreRuneSlot stores the hero and
 * redraws the lock and icon, while a press reads the save again through WornRune. Whether the slot
 * is unlocked is worked out on each reading and not stored, so the picture may lag behind until
 * the next refresh, but the answer to a press does not.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Views;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>The hero's core rune on the equipment screen. It is hidden while runes are switched off, and locked until Old Velmoor.</summary>
public sealed class CoreRuneSlot : Component
{
    /// <summary>
    /// Serves both the unlock test and the hint, where it becomes the term
    /// AreaNames/AreaName_Velmoor_Inside.
    /// </summary>
    [KeyOf(typeof(AreaData))] private const string UnlockAreaKey = "Velmoor_Inside";
    private const ChapterDifficulty UnlockDifficulty = ChapterDifficulty.Nightmare;

    public required SceneObject Lock { get; init; }
    public required Image Icon { get; init; }

    public int HeroID { get; private set; }

    private static bool IsUnlocked => CoreRuneFeature.IsEnabled && DifficultySystem.HasEnteredArea(UnlockDifficulty, UnlockAreaKey);

    /// <summary>
    /// Null while locked, even if the hero's record holds a rune, and also when there is no such
    /// hero.
    /// </summary>
    private CoreRuneSaveData? WornRune => IsUnlocked ? HeroSaveData.Find(HeroID)?.GetEquippedCoreRune() : null;

    public void RefreshCoreRuneSlot(int heroID)
    {
        HeroID = heroID;
        // The slot goes by the feature switch alone; a locked one stays visible, so that a press
        // can tell how to unlock it.
        Object.Active = CoreRuneFeature.IsEnabled;
        Lock.Active = !IsUnlocked;
        Icon.Object.Active = WornRune is not null;
        Icon.Sprite = CoreRuneHandmadeUI.GetRuneIcon(WornRune)!;
        Icon.Color = WornRune?.Family.GetIconTint() ?? Color.White;
    }

    /// <summary>
    /// Locked gives the unlock hint, a worn rune opens its details for reading only, and an empty
    /// slot gives a hint of its own.
    /// </summary>
    private void ShowCoreRuneDetail()
    {
        if (!IsUnlocked)
        {
            var difficulty = Translate.T("Difficulty_" + DifficultySystem.GetDisplayName((int)UnlockDifficulty));
            HintViewManager.PlayMessage("ReachToUnlock", difficulty, Translate.T("AreaNames/AreaName_" + UnlockAreaKey));
            return;
        }

        if (WornRune is { } rune)
            CoreRuneScreen.Open<CoreRuneHandmadeDetailView>(CoreRuneHandmadeDetailView.TemplateName, Object, UILayers.Details)?.ShowReadOnly(rune);
        else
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
