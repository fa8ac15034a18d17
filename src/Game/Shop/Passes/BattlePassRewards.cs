using Velmoor.Engine.Sound;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Passes;

/// <summary>Claims the rewards of a pass and opens its next tier for gems, or tells the player why not.</summary>
public static class BattlePassRewards
{
    public const int TierUnlockGems = 80;

    [field: ThreadStatic]
    public static event Action? OnBattlepassRewardClaimed;

    [field: ThreadStatic]
    public static event Action? OnBattlepassTierUnlocked;

    public static GetItemsData? GetReward(BattlePassRewardsData tier, BattlePassRewardTierType track) =>
        GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(track switch
        {
            BattlePassRewardTierType.Freepass => tier.FreeReward,
            BattlePassRewardTierType.PremiumPass => tier.PremiumReward,
            _ => tier.SuperReward,
        });

    /// <param name="from">Where the reward flies from.</param>
    public static void ClaimReward(string passKey, BattlePassRewardsData row, BattlePassRewardTierType track, Transform from)
    {
        if (!BattlePassFeatureGate.IsEnabledForPass(passKey))
            HintViewManager.PlayMessage("ProductNotAvailable");
        else if (row.GetTier() > BattlePassSaveData.GetBattlePassSaveData(passKey).BattlePassTier()
            || BattlePassRewardSaveData.CreateNewSave(row.GetTier(), passKey) is not { } record)
            HintViewManager.PlayMessage("TierNotReached");
        else if (record.Claimed(track))
            HintViewManager.PlayMessage("RewardClaimed");
        else if (GetReward(row, track) is { } reward)
            Grant(reward, record, track, from);
        else
            Log.Warning($"GET ITEMS DATA OF {row.Key}, {track}");
    }

    /// <summary>Lifts the player to the very start of the next tier.</summary>
    public static void UnlockTier(string passKey)
    {
        if (!BattlePassFeatureGate.IsEnabledForPass(passKey))
        {
            HintViewManager.PlayMessage("ProductNotAvailable");
            return;
        }

        if (!Wallet.CheckPrice(CurrencyType.Gem, TierUnlockGems))
            return;

        var pass = BattlePassSaveData.GetBattlePassSaveData(passKey);
        pass.AddBattlePassExperience(BattlePassSaveData.GetBattlepassExperienceNeedPerTier(passKey) - pass.GetCurrentBattlepassRankProgress());
        OnBattlepassTierUnlocked?.Invoke();
        Wallet.Take(CurrencyType.Gem, TierUnlockGems);
        Audio.Play("interface/Upgrade");
    }

    private static void Grant(GetItemsData reward, BattlePassRewardSaveData record, BattlePassRewardTierType track, Transform from)
    {
        var items = GetItemsData.FetchGetItemList(reward.GetItems);
        if (InventoryControllerBase.UniqueInventoryIsFull() && items.Exists(IsRandomPiece))
            return;

        record.Claimed(track) = true; // before the grant, whose listeners may look at the pass
        CoinBurstController.Instance?.PlayRewardBurst(items, from);
        GetItemHandler.GetItemsFromDataSource(reward);
        SaveHandler.Set(record);
        OnBattlepassRewardClaimed?.Invoke();
    }

    private static bool IsRandomPiece(GetItem item) =>
        item.itemType is ItemType.LowUniqueEquipment or ItemType.HighUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon;
}
