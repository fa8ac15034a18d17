/*
 * Finds and carries out what strengthens the party leader: opening chests, merging, wearing and
 * levelling gear, and equipping or levelling skills. The static finders only read the save and say
 * whether there is something to do; the async methods then tap through the screens with Hands.
 * Methods that repeat a tap check the save or the wallet for its effect and stop when nothing has
 * changed, so a tap without result can't keep them going.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>The test player's errands that make its hero stronger: chests and books, better pieces and their levels, merges, skills.</summary>
internal sealed class Outfitter(Hands hands)
{
    /// <summary>
    /// The order is the preference: FindChest takes the first whose currency is held. CountKeys
    /// sums over the same list, so a chest added here is covered by both.
    /// </summary>
    private static readonly ChestCard[] Chests = [ChestCard.EpicChest, ChestCard.CommonChest, ChestCard.MagicSkillBook, ChestCard.CommonSkillBook];

    private static HeroSaveData Hero => HeroSaveData.Find(PartySaveData.GetPartySaveData().LeaderHeroID)!;

    public static ChestCard? FindChest() => Array.Find(Chests, chest => Wallet.Amount(chest.Currency) > 0);

    public static bool CanMerge() => !EquipmentMergeAllService.BuildCurrentPlan().IsEmpty;

    /// <summary>One from the bag that fits an empty place, or is of a higher tier than what is worn there.</summary>
    public static UniqueEquipmentSaveData? FindBetterPiece()
    {
        // Read once for the search; the filter below compares each candidate with what sits in the
        // place it would take.
        var worn = Hero.GetEquippedUniques();
        // An empty place takes a piece that fits. Against a worn tier 2 piece at level 3, tier 3
        // is enough; at level 4 and below its cap, it takes tier 4, as 4 > 2 + 1. MaxValue decides
        // only between a piece and its rival; the final choice goes by tier alone.
        return SaveHandler.GetAll<UniqueEquipmentSaveData>()
            .Where(piece => !piece.IsWorn && EquipmentActions.CanWear(piece, Hero.ID) && piece.FindPositionOn(Hero) != EquipmentPosition.Bag)
            .Where(piece => worn.Find(other => other.EquipmentPosition == piece.FindPositionOn(Hero)) is not { } rival || IsBetter(piece, rival))
            .MaxBy(piece => piece.Tier);

        // Levels stay with the old piece, so it is only given up when they have run out or are few. The weapon keeps its kind, for the skills.
        static bool IsBetter(UniqueEquipmentSaveData piece, UniqueEquipmentSaveData rival) =>
            (piece.Tier, piece.Row!.MaxValue).CompareTo((rival.Tier, rival.Row!.MaxValue)) > 0
            && (rival.Level < 4 || EquipmentLevels.IsAtCap(rival) || piece.Tier > rival.Tier + 1)
            && (rival.EquipmentPosition != EquipmentPosition.MainHand || piece.Row.EquipmentType == rival.Row.EquipmentType);
    }

    /// <summary>
    /// The weapon counts as -1 and so comes before pieces of any level from 0 up: a weapon at 12
    /// goes before boots at 3. When it can't be levelled or paid for, the lowest piece is next.
    /// </summary>
    public static UniqueEquipmentSaveData? FindPieceToLevel(long gold) =>
        Hero.GetEquippedUniques().Where(piece => CanLevel(piece, gold)).MinBy(piece => piece.EquipmentPosition == EquipmentPosition.MainHand ? -1 : piece.Level);

    public static SkillSaveData? FindSkillToLevel() => Hero.GetEquippedSkills().Find(skill => skill.FindLevelUpRefusal() is null);

    /// <summary>
    /// A negative index means no free slot. Comparing with true also drops skills without a row, so
    /// the Rarity lookup at the end can rely on one.
    /// </summary>
    public static SkillSaveData? FindSkillToEquip() => SkillSlots.GetFreeSlotIndex() < 0 ? null : SaveHandler.GetAll<SkillSaveData>()
        .Except(Hero.GetEquippedSkills())
        .Where(skill => skill.Row?.EquipmentTypeCanCastThisSkill(PartyManager.Instance!.LeaderHeroPlayer!.uniqueWeapon?.EquipmentData) == true)
        .MaxBy(skill => skill.Row!.Rarity);

    public async Task OpenChestsAsync()
    {
        // The page id serves as child index, so the tabs must stand in the order of ShopPageId.
        if (!await hands.TapAsync("Bar/Shop") || !await hands.TapAsync(() => Scene.Find<ShopView>()?.Tabs.Object.Children[(int)ShopView.ShopPageId.Chest]))
            return;
        // Starts at -1, which no count equals, so the first round runs. With 3 keys, keys becomes
        // 3; a count of 2 after the tap goes on, while a count still at 3 ends the loop.
        for (var keys = -1L; FindChest() is { } chest && keys != CountKeys();)
        {
            keys = CountKeys();
            await hands.TapAsync(() => Scene.Find<ShopView>()?.Object.FindByName("ChestCardBase_" + chest.Key)?.FindByName("Open"));
            await Hands.Pause(0.5f);
        }

        static long CountKeys() => Chests.Sum(chest => Wallet.Amount(chest.Currency));
    }

    /// <summary>
    /// Each tap waits for the one before to succeed, and a failed one ends the errand quietly.
    /// </summary>
    public async Task MergeAsync() =>
        _ = await hands.TapAsync("Bar/Equipment") && await hands.TapAsync("Merge") && await hands.TapAsync("MergeAll") && await hands.TapAsync("Confirm");

    public async Task WearAsync()
    {
        var isOpen = await hands.TapAsync("Bar/Equipment");
        // Looks for a better piece again after each change. The check of IsWorn stops it when the
        // piece wasn't put on, since the same one would be found again.
        while (isOpen && FindBetterPiece() is { } piece)
            isOpen = await hands.TapAsync(() => FindInBag(piece)) && await hands.TapAsync("Equip") && piece.IsWorn;
    }

    /// <summary>
    /// Takes a function rather than an amount, because each level costs gold and the rest must be
    /// read again before the next.
    /// </summary>
    public async Task LevelPieceAsync(Func<long> spareGold)
    {
        if (FindPieceToLevel(spareGold()) is not { } piece || !await hands.TapAsync("Bar/Equipment"))
            return;

        var isOpen = await hands.TapAsync(() => Scene.FindAll<EquipmentSlot>().Find(slot => slot.EquipmentPosition == piece.EquipmentPosition)?.Card.Object);
        // Stays with the piece chosen at the start. From -1 the first round passes; later ones
        // need a level higher than before the last tap, so a tap without effect ends it.
        for (var level = -1; isOpen && piece.Level > level && CanLevel(piece, spareGold());)
        {
            level = piece.Level;
            isOpen = await hands.TapAsync("LevelUp");
        }
    }

    /// <summary>
    /// The caller looks the skill up when the errand starts, so it may be null by then; nothing is
    /// tapped in that case.
    /// </summary>
    public async Task UseSkillCardAsync(SkillSaveData? skill, string button) =>
        _ = skill is not null && await hands.TapAsync("Bar/Skills")
            && await hands.TapAsync(() => Scene.FindAll<SkillCard_Inventory>().Find(card => card.SkillData?.ID == skill.ID)?.Card.Object)
            && await hands.TapAsync(button);

    /// <summary>
    /// Asks the price of the level after the current one; gold that matches it exactly is enough.
    /// </summary>
    private static bool CanLevel(UniqueEquipmentSaveData piece, long gold) =>
        piece.Row!.GetEquipmentGroup() is var group && EquipmentLevels.CanUpgradeEquipment(piece, group)
        && EquipmentLevels.GetUpgradeNeeds(group, piece.Level + 1).Gold <= gold;

    /// <summary>The bag has cards only for what is in sight, so it is leafed through.</summary>
    private static SceneObject? FindInBag(UniqueEquipmentSaveData piece)
    {
        // IndexOf gives -1 for a piece that isn't in the bag's list. Null makes TapAsync go on
        // searching until its time is up.
        if (Scene.Find<BagGrid>() is not { } bag || bag.Pieces.ToList().IndexOf(piece) is not (>= 0 and var index))
            return null;
        // The grid has no card for an index out of sight, and then the scrolling below is needed.
        if (bag.Cards.Grid.CardAt<Card>(index) is { } card)
            return card.Object;

        // Index 0 gives 1, and index 30 of 40 gives 0.25. Without the cast the division would be
        // whole and give 0 for each index. The null after it lets TapAsync ask again, when the
        // card may be there.
        bag.Cards.Grid.FindInParents<ScrollView>()!.VerticalPosition = 1f - index / (float)bag.Cards.Grid.Count;
        return null;
    }
}
