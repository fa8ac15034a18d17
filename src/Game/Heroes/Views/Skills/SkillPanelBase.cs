/*
 * Keeps a row of slot cards in step with the leader's equipped skills. Events about saves,
 * equipment and heroes lead to RefreshView, which deals the slots out to the cards in display
 * order and binds each to its skill. Mission and party events go through RefreshLocks, which does
 * that work only if the count of unlocked slots differs from the one last shown. Derived panels
 * supply other cards through AddCards and may add triggers.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>The leader's eight skill slots: the filled ones first, then the empty, then the locked.</summary>
public class SkillPanelBase : Component
{
    /// <summary>
    /// Written by RefreshView and compared by RefreshLocks.
    /// </summary>
    private int _shownUnlockedCount;

    public required List<SkillCard_Equipped> Cards { get; init; }

    protected override void OnActivated()
    {
        SkillSaveData.OnSaveDataChanged += RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshLocks;
        PartySaveData.OnPartySaveChanged += RefreshLocks;
        UniqueEquipmentSaveData.OnEquipPositionChanged += RefreshView;
        HeroPlayer.OnEquipmentRefreshed += RefreshView;
        PartyManager.OnHeroBuilt += RefreshView;
        RefreshView();
    }

    /// <summary>
    /// Must mirror OnActivated line by line. The events are static, so a handler left behind would
    /// keep the panel alive and refreshing.
    /// </summary>
    protected override void OnDeactivated()
    {
        SkillSaveData.OnSaveDataChanged -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshLocks;
        PartySaveData.OnPartySaveChanged -= RefreshLocks;
        UniqueEquipmentSaveData.OnEquipPositionChanged -= RefreshView;
        HeroPlayer.OnEquipmentRefreshed -= RefreshView;
        PartyManager.OnHeroBuilt -= RefreshView;
    }

    public virtual void RefreshView()
    {
        var hero = PartyManager.Instance?.LeaderHeroPlayer;
        var equipped = HeroSaveData.Find(PartySaveData.LeaderID)?.EquippedSkills ?? [];
        _shownUnlockedCount = SkillSlots.GetUnlockedSkillSlotCount();
        // A card is not tied to one slot: the third card shows whichever slot comes third in the
        // display order. Zip stops at the shorter of the two lists.
        foreach (var (card, slot) in Cards.Zip(SkillSlots.GetSkillSlotDisplayOrder(equipped)))
        {
            // Set before the lock is asked about, since that question concerns the slot the card
            // stands for now.
            card.SetCardIndex(slot);
            // A locked slot is bound to null even if the save holds a skill for it.
            var entry = card.IsCurrentSlotUnlocked() ? equipped.Find(entry => entry.SlotIndex == slot) : null;
            card.Bind(entry is null ? null : FindRow(entry.SkillID));
            (card as SkillCard_Equipped_Gameplay)?.BindWithSkillController(entry is null ? null : hero?.GetSkillControllerBySkillID(entry.SkillID));
        }
    }

    protected static List<SkillCard_Equipped> AddCards(SceneObject parent, Func<SceneObject, string, SkillCard_Equipped> add) =>
        [.. Enumerable.Range(0, SkillSlots.MaxSkillSlotCount).Select(place => add(parent, $"Slot{place}"))];

    internal static SkillPanelBase AddToScreen(SceneObject parent)
    {
        var layout = new GridLayout { CellSize = new Vector2(198f), Spacing = new Vector2(30f), Alignment = Spot.Top };
        var grid = parent.AddChild("Slots", layout).Object;
        return grid.Add(new SkillPanelBase { Cards = AddCards(grid, SkillCard_Equipped_Inventory.Add) });
    }

    /// <summary>Comes with every kill, and few of those open a slot.</summary>
    private void RefreshLocks()
    {
        if (SkillSlots.GetUnlockedSkillSlotCount() != _shownUnlockedCount)
            RefreshView();
    }

    /// <summary>
    /// An ID without a row is logged and gives null, so the card is bound as if empty and the
    /// others still refresh.
    /// </summary>
    private static SkillData? FindRow(int id)
    {
        var row = GameDataManager.Instance.GetGameDataWithID<SkillData>(id);
        if (row is null)
            Log.Warning("SkillPanelBase.RefreshView: No SkillData found for ID " + id);
        return row;
    }
}
