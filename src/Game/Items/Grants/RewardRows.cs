using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Passes;

namespace Velmoor.Game.Items.Grants;

/// <summary>The rows that an entry of a reward names, or draws from.</summary>
public static class RewardRows
{
    /// <summary>In place of a row: what the leader holds, or his best. So whichever weapon a player loves finds its food.</summary>
    public const string WeaponInHand = "WeaponInHand";

    private static GameDataManager Tables => GameDataManager.Instance;

    public static SkillData? Skill(GetItem item) =>
        item.itemID > 0 ? Tables.GetGameDataWithID<SkillData>(item.itemID) : Tables.GetGameDataWithKey<SkillData>(item.itemKey);

    public static EquipmentData? Equipment(GetItem item) => item.itemKey == WeaponInHand
        ? (HeroSaveData.Find(PartySaveData.LeaderID)?.FindWeapon()
            ?? EquipmentActions.FindBestWeapon(static piece => EquipmentActions.CanWear(piece, PartySaveData.LeaderID)))?.Row
        : GetItemsData.ResolveRewardData<EquipmentData>(item)
        ?? All<EquipmentData>()
            .FirstOrDefault(row => row.PrefabPath.Length > 0 && row.PrefabPath.Equals(item.itemKey, StringComparison.OrdinalIgnoreCase));

    public static EquipmentData? MonthlyEquipment() => BattlePassManager.GetMonthlyUniqueEquipmentData();

    public static RawItemData? Material(GetItem item) =>
        (item.itemID > 0 ? Tables.GetGameDataWithID<RawItemData>(item.itemID) : null) ?? RawItemData.Find(item.itemKey);

    public static int? HeroID(GetItem item) =>
        (item.itemID > 0 ? item.itemID : Tables.GetGameDataWithKey<CharacterData>(item.itemKey)?.ID) is > 0 and var id ? id : null;

    public static List<EquipmentData> EquipmentPool(ItemType kind) =>
    [
        .. All<EquipmentData>().Where(row => RandomUniqueEquipmentChestPool.IsEligible(
            row.Available, row.GetEquipmentGroup(), includeWeapon: kind != ItemType.LowUniqueEquipmentWithoutWeapon)),
    ];

    public static List<SkillData> SkillPool(ItemType kind) =>
    [
        .. All<SkillData>().Where(row => row.Available && kind switch
        {
            ItemType.LowRaritySkill => row.Rarity < 2,
            ItemType.HighRaritySkill => row.Rarity > 0,
            _ => true,
        }),
    ];

    private static IReadOnlyList<T> All<T>() where T : class, IGameData => Tables.GetAllGameData<T>() ?? [];
}
