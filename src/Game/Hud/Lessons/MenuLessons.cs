using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Hud.Lessons;

/// <summary>
/// The four lessons that begin at the menu bar: upgrades, the shop, a first skill and a first piece of equipment. Missions that are
/// done in the shop or at the workbench get the same hand, and so does the map while the way leads over it.
/// </summary>
internal sealed class MenuLessons
{
    private const float SkillEquipAfterShopCloseDelaySeconds = 0.5f;

    private readonly MenuLesson _upgrade;
    private readonly MenuLesson _shop;
    private readonly MenuLesson _skillEquip;
    private readonly MenuLesson _equipmentEquip;
    private readonly MenuLesson _chest;
    private readonly MenuLesson _craft;
    private readonly MenuLesson _merge;
    private readonly MenuLesson _travel;
    private readonly MenuLesson[] _all;
    private int _observedMissionId = -1;
    private bool _attackUpgradeMenuButtonPressed;

    public MenuLessons(MenuButtonsManager menu)
    {
        _upgrade = new MenuLesson(menu.StatsButton);
        _shop = new MenuLesson(menu.ShopButton);
        _skillEquip = new MenuLesson(menu.SkillsButton) { BlocksBackNavigation = true };
        _equipmentEquip = new MenuLesson(menu.EquipmentButton) { BlocksBackNavigation = true };
        _chest = new MenuLesson(menu.ShopButton) { BlocksGame = false };
        _craft = new MenuLesson(menu.CraftingButton) { BlocksGame = false };
        _merge = new MenuLesson(menu.EquipmentButton) { BlocksGame = false };
        _travel = new MenuLesson(menu.MapButton) { BlocksGame = false };
        _all = [_upgrade, _shop, _skillEquip, _equipmentEquip, _chest, _craft, _merge, _travel];
        menu.StatsButton.OnClick.Add(() => _attackUpgradeMenuButtonPressed = IsAttackUpgradeMission);
    }

    /// <summary>The first upgrade is taught once, with the game held. Later ones only get the hand.</summary>
    private bool IsAttackUpgradeMission => _observedMissionId == UpgradeAttackTutorialGate.AttackUpgradeMissionId;

    /// <summary>Finds out which are due.</summary>
    public void Refresh()
    {
        var mission = MainMissionSaveData.GetSave();
        if (MainMissionSaveData.CurrentMissionId != _observedMissionId)
        {
            (_observedMissionId, _attackUpgradeMenuButtonPressed) = (MainMissionSaveData.CurrentMissionId, false);
            _upgrade.Stop();
            _upgrade.BlocksGame = IsAttackUpgradeMission;
        }

        var task = mission is { ObjectiveReached: false } ? mission.GetMissionData()?.GetMissionObjective() : null;
        _upgrade.IsDue = task == MissionObjective.UpgradeSpecificStat && !_attackUpgradeMenuButtonPressed;
        _shop.IsDue = ShopTour.IsAnyDue(_observedMissionId);
        _chest.IsDue = task == MissionObjective.OpenAnyChest && !_shop.IsDue;
        _merge.IsDue = task == MissionObjective.CraftAnyItem && !KnownRecipes.Craftable.Any() && Notification_HaveMergeables.HaveUniqueMergeables();
        _craft.IsDue = task == MissionObjective.CraftAnyItem && !_merge.IsDue;
        _skillEquip.IsDue = Skill102EquipTutorialGate.IsPending() && SkillSlots.GetFreeSlotIndex() >= 0; // or its screen has no hand
        _equipmentEquip.IsDue = EquipmentEquipTutorialGate.IsPending();
        _travel.IsDue = TravelStep.ToMission() is { IsOnFoot: false };
    }

    /// <summary>For every frame: hides what no longer fits.</summary>
    public void Update()
    {
        foreach (var lesson in _all)
        {
            if (lesson.IsShown && !(IsFitting(lesson) && QuietMoment.IsScreenFree))
                lesson.Hide();
        }
    }

    /// <param name="blocksGame">One that holds the game; otherwise one with a hand that only points.</param>
    public MenuLesson? FindNext(bool blocksGame)
    {
        foreach (var lesson in _all)
        {
            if (lesson.BlocksGame == blocksGame && !lesson.IsShown && IsFitting(lesson))
                return lesson;
        }

        return null;
    }

    /// <summary>Lets the player see the shop go before the next step begins.</summary>
    public void DelaySkillEquip() => _skillEquip.EarliestStartTime = Time.UnscaledNow + SkillEquipAfterShopCloseDelaySeconds;

    public void Stop() => Array.ForEach(_all, static lesson => lesson.Stop());

    private bool IsFitting(MenuLesson lesson) => lesson.IsFitting && (lesson != _travel || GpsManager.Instance?.GuidancePoint is null);
}
