using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Missions;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>What the test player spends its gold on: what brings most for its price, even if it has to save up for that.</summary>
internal sealed class Budget
{
    private const float Tolerance = 1.5f; // so much worse than the best buy is still good enough

    /// <summary>What the gate in its way still asks.</summary>
    public long Toll { get; set; }

    /// <summary>A mission that is done in a screen gets all the gold.</summary>
    public long SpareGold => Objective switch
    {
        MissionObjective.UpgradeSpecificStat or MissionObjective.CraftAnyItem or MissionObjective.OpenAnyChest => 0,
        _ => Gold - Toll,
    };

    private static string WeaponStat => GearChoice.Weapon.Row!.GetEquipmentType() == EquipmentType.Staff ? "MATK" : "Attack";

    private static IEnumerable<Buy<UpgradeData>> Upgrades =>
        from row in GameDataManager.Instance.GetAllGameData<UpgradeData>()!
        where row.Available && UpgradeRules.FindRefusal(row) is UpgradeRefusal.None or UpgradeRefusal.NotEnoughGold
        select new Buy<UpgradeData>(row, row.GetUpgradeCost(UpgradeSaveData.GetLevel(row.ID)), WorthOf(row));

    private static IEnumerable<Buy<UniqueEquipmentSaveData>> PieceLevels =>
        from piece in GearChoice.FindPiecesToLevel()
        let needs = EquipmentLevels.GetUpgradeNeeds(piece.Row!.GetEquipmentGroup(), piece.Level + 1)
        where needs.HasMaterial
        select new Buy<UniqueEquipmentSaveData>(piece, needs.Gold, piece.Row!.GetEquipmentGroup() == EquipmentGroup.Weapon ? 5f : 1f);

    private static IEnumerable<Buy<SkillSaveData>> SkillLevels =>
        from skill in HeroRecord.GetEquippedSkills()
        where skill.Level < SkillData.MaxLevel && skill.Amount >= skill.Row!.GetLevelCardNeed(skill.Level)
        select new Buy<SkillSaveData>(skill, SkillData.GetLevelUpGoldNeed(skill.Level), Worth: 2f);

    /// <summary>What the mission asks for comes first.</summary>
    public UpgradeData? FindUpgrade() => Objective == MissionObjective.UpgradeSpecificStat
        ? Upgrades.FirstOrDefault(buy => buy.Thing.Key == Mission!.DataID && buy.Price <= Gold)?.Thing
        : Choose(Upgrades);

    public UniqueEquipmentSaveData? FindPieceToLevel() => Choose(PieceLevels);

    public SkillSaveData? FindSkillToLevel() => Choose(SkillLevels);

    /// <summary>Whether a new piece is worth its price. It is worth more while the weapon can't rise without one.</summary>
    public bool WouldPayForPiece(long price) =>
        price <= SpareGold && price <= BestPricePerWorth() * (GearChoice.NeedsBetterWeapon() ? 2f : 0.5f);

    private static float WorthOf(UpgradeData upgrade) => upgrade.Key switch
    {
        "Health" => 2f,
        "Attack" or "MATK" => upgrade.Key == WeaponStat ? 2f : 0.5f,
        "Armor" or "HealthRecovery" => 1f,
        _ => 0.6f,
    };

    private static float BestPricePerWorth() => Enumerable.Concat<IBuy>(Upgrades, PieceLevels).Concat(SkillLevels)
        .Select(buy => buy.PricePerWorth).DefaultIfEmpty(float.PositiveInfinity).Min();

    private T? Choose<T>(IEnumerable<Buy<T>> buys) where T : class
    {
        var spare = SpareGold;
        var best = buys.Where(buy => buy.Price <= spare).MinBy(buy => buy.PricePerWorth);
        return best?.PricePerWorth <= BestPricePerWorth() * Tolerance ? best.Thing : null;
    }

    private interface IBuy
    {
        float PricePerWorth { get; }
    }

    private sealed record Buy<T>(T Thing, long Price, float Worth) : IBuy
    {
        public float PricePerWorth => Price / Worth;
    }
}
