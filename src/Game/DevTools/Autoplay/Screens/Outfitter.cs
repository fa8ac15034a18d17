/*
 * Merges, wears and levels pieces through the equipment screen. GearChoice and the budget choose
 * the pieces, and Hands does the tapping. The loops for wearing and levelling ask for the next
 * piece after each success and check the piece's own save data, so they end when nothing is left
 * to do or when a tap has changed nothing.
 */
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player's errands in the equipment screen.</summary>
internal sealed class Outfitter(Hands hands, Budget budget)
{
    private const string Screen = "Bar/Equipment";

    public static bool CanMerge() => GearChoice.FindMergeByHand() is not null || !EquipmentMergeAllService.BuildCurrentPlan().IsEmpty;

    public async Task MergeAsync()
    {
        if (!await hands.OpenAsync(Screen) || !await hands.OpenAsync("Merge"))
            return;

        // A visit does one merge by hand or one merge of all; what is left over waits until
        // CanMerge is asked again.
        if (GearChoice.FindMergeByHand() is { } pieces)
            await MergeByHandAsync(pieces);
        else
            _ = await hands.TapAsync("MergeAll") && await hands.TapAsync("Confirm");
    }

    public async Task WearAsync()
    {
        var isOpen = await hands.OpenAsync(Screen);
        while (isOpen && GearChoice.FindBetterPiece() is { } piece)
        {
            // A new ring takes the first ring's place, unless the second is free.
            if (GearChoice.FindRival(piece) is { } rival && rival.EquipmentPosition != piece.FindPositionOn(HeroRecord))
                isOpen = await TapPieceAsync(rival) && await hands.TapAsync("UnEquip");
            // FindBetterPiece would offer the same piece again if it had not been put on, so
            // IsWorn must confirm it.
            isOpen = isOpen && await TapPieceAsync(piece) && await hands.TapAsync("Equip") && piece.IsWorn;
        }
    }

    public async Task LevelPiecesAsync()
    {
        var isOpen = await hands.OpenAsync(Screen);
        while (isOpen && budget.FindPieceToLevel() is { } piece && await TapPieceAsync(piece))
        {
            // The budget may turn to another piece after any level; then this piece's view is
            // closed, so that the next can be tapped.
            while (isOpen && budget.FindPieceToLevel() == piece)
            {
                var level = piece.Level;
                isOpen = await hands.TapAsync("LevelUp") && piece.Level > level;
            }

            await hands.CloseScreenAsync();
        }
    }

    private static EquipmentSlot? FindSlot(UniqueEquipmentSaveData piece) =>
        Scene.InPlay<EquipmentSlot>().FirstOrDefault(slot => slot.EquipmentPosition == piece.EquipmentPosition);

    private async Task MergeByHandAsync(List<UniqueEquipmentSaveData> pieces)
    {
        if (See<UniqueEquipmentMergeView>() is not { } view)
            return;

        // The target comes first and its foods follow, in the order in which FindMergeByHand lists
        // them.
        foreach (var piece in pieces)
            await hands.TapCardAsync(() => view.OrNull()?.Cards, () => view.Selection.ListForDisplay().IndexOf(piece));
        await hands.TapAsync(() => view.MergeButton.Object);
    }

    /// <summary>
    /// A worn piece is found by its slot, one in the bag by its index, where -1 makes TapCardAsync
    /// keep looking until its time runs out.
    /// </summary>
    private Task<bool> TapPieceAsync(UniqueEquipmentSaveData piece) => piece.IsWorn
        ? hands.TapAsync(() => FindSlot(piece)?.Card.Object)
        : hands.TapCardAsync(() => See<BagGrid>()?.Cards, () => See<BagGrid>()!.Pieces.ToList().IndexOf(piece));
}
