/*
 * Equips and levels skills and buys upgrades through their screens. WorthOf ranks skills by the
 * weapon now worn, both to choose a new one and to choose which has to go for it.
 * UseSkillCardAsync carries out the taps on skills, and BuyUpgradesAsync repeats as long as the
 * levels in the save rise.
 */
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Save;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player's errands in the screens of upgrades and skills.</summary>
internal sealed class Trainer(Hands hands, Budget budget)
{
    /// <summary>The rarest that hurts: for a free slot, or in place of a plainer one.</summary>
    public static SkillSaveData? FindSkillToEquip()
    {
        var equipped = HeroRecord.GetEquippedSkills();
        // With a free slot any castable skill will do, even one worth 0; with none, it must beat
        // the weakest equipped, and a tie changes nothing.
        return SaveHandler.GetAll<SkillSaveData>().Except(equipped)
            .Where(CanCast)
            .Where(skill => SkillSlots.GetFreeSlotIndex() >= 0 || WorthOf(skill) > equipped.Min(WorthOf))
            .MaxBy(WorthOf);
    }

    public async Task EquipSkillAsync()
    {
        if (FindSkillToEquip() is not { } skill || !await hands.OpenAsync("Bar/Skills"))
            return;

        // With all slots taken the weakest has to go first; if that fails, Equip is not tried.
        if (SkillSlots.GetFreeSlotIndex() >= 0 || await UseSkillCardAsync(HeroRecord.GetEquippedSkills().MinBy(WorthOf)!, "Unequip"))
            await UseSkillCardAsync(skill, "Equip");
    }

    public async Task LevelSkillAsync() =>
        _ = budget.FindSkillToLevel() is { } skill && await hands.OpenAsync("Bar/Skills") && await UseSkillCardAsync(skill, "LevelUp");

    public async Task BuyUpgradesAsync()
    {
        // A lesson may already have opened the upgrades, and then the HUD button is not needed.
        var isOpen = See<UpgradeView>() is not null || await hands.OpenAsync("Bar/Upgrades");
        while (isOpen && budget.FindUpgrade() is { } row)
        {
            var level = UpgradeSaveData.GetLevel(row.ID);
            await hands.TapAsync(() => FindCard(row)?.PurchaseButton.Object);
            isOpen = UpgradeSaveData.GetLevel(row.ID) > level;
        }
    }

    private static UpgradeCard_Currency? FindCard(UpgradeData row) =>
        Scene.InPlay<UpgradeCard_Currency>().FirstOrDefault(card => card.SourceID == row.ID);

    private static bool CanCast(SkillSaveData skill) => skill.Row!.EquipmentTypeCanCastThisSkill(GearChoice.Weapon.Row);

    /// <summary>
    /// With Rarity 3 a skill that has attack data is worth 4, one without it 0, and one the weapon
    /// cannot cast -1, so the last is the first to be replaced.
    /// </summary>
    private static int WorthOf(SkillSaveData skill) => !CanCast(skill) ? -1 : skill.Row!.AttackData.Length > 0 ? 1 + skill.Row.Rarity : 0;

    private async Task<bool> UseSkillCardAsync(SkillSaveData skill, string button) =>
        await hands.TapAsync(() => Scene.InPlay<SkillCard_Inventory>().FirstOrDefault(card => card.SkillData?.ID == skill.ID)?.Card.Object)
        && await hands.TapAsync(button);
}
