/*
 * Finds the tier rewards of a pass that are due, hands them to the player, and sells the next tier
 * for gems. ClaimAll takes its list from FindDue, while ClaimReward checks a single row itself;
 * both end in Grant, which marks the records, gives the items, stores the records and raises the
 * claimed event. Progress is read from BattlePassSaveData and the claimed flags from
 * BattlePassRewardSaveData, so the class holds no state but the subscribers of its two events.
 */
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

    /// <summary>
    /// The subscriber list is kept per thread, so a handler runs only if it was added on the thread
    /// that claims.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnBattlepassRewardClaimed;

    /// <summary>
    /// Kept per thread as well. It is raised once the added experience is stored, so a handler that
    /// redraws reads the new tier.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnBattlepassTierUnlocked;

    /// <summary>
    /// The tier's row holds one key per track, and the item row is looked up by it. ClaimAll skips
    /// a null result and ClaimReward logs it.
    /// </summary>
    public static GetItemsData? GetReward(BattlePassRewardsData tier, BattlePassRewardTierType track) =>
        GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(track switch
        {
            BattlePassRewardTierType.Freepass => tier.FreeReward,
            BattlePassRewardTierType.PremiumPass => tier.PremiumReward,
            _ => tier.SuperReward,
        });

    /// <summary>Every reward that waits, on all tracks.</summary>
    public static List<(BattlePassRewardsData Row, BattlePassRewardTierType Track)> FindDue(string passKey)
    {
        // -1 lies below tier 0, so a pass that is switched off has nothing due. With 50 experience
        // per tier, 120 experience reaches tier 2, and tiers 0 to 2 are searched. A tier without a
        // record counts as unclaimed.
        var reached = BattlePassFeatureGate.IsEnabledForPass(passKey) ? BattlePassSaveData.GetBattlePassSaveData(passKey).BattlePassTier() : -1;
        return
        [
            .. from row in BattlePassManager.GetRewardData(passKey)
               where row.GetTier() <= reached
               from track in Enum.GetValues<BattlePassRewardTierType>()
               where track != BattlePassRewardTierType.SuperPass || row.HasSuperReward()
               where BattlePassRewardSaveData.GetCurrentSave(row.GetTier(), passKey) is not { } record || !record.Claimed(track)
               select (row, track),
        ];
    }

    /// <summary>Gives all that waits in one go.</summary>
    public static void ClaimAll(string passKey, Transform from)
    {
        // Collected first and granted together, so that Grant accepts or refuses them as a whole.
        var claims = new List<Claim>();
        foreach (var (row, track) in FindDue(passKey))
        {
            if (BattlePassRewardSaveData.CreateNewSave(row.GetTier(), passKey) is { } record && GetReward(row, track) is { } reward)
                claims.Add(new Claim(record, track, reward));
        }

        Grant(claims, from, GetItemHandler.QuickView);
    }

    /// <param name="from">Where the reward flies from.</param>
    public static void ClaimReward(string passKey, BattlePassRewardsData row, BattlePassRewardTierType track, Transform from)
    {
        // The order matters: CreateNewSave may store a new record, so it is asked only after the
        // tier is known to be reached. It gives null for a tier outside the season, which gets the
        // same message as one not reached.
        if (!BattlePassFeatureGate.IsEnabledForPass(passKey))
            HintViewManager.PlayMessage("ProductNotAvailable");
        else if (row.GetTier() > BattlePassSaveData.GetBattlePassSaveData(passKey).BattlePassTier()
            || BattlePassRewardSaveData.CreateNewSave(row.GetTier(), passKey) is not { } record)
            HintViewManager.PlayMessage("TierNotReached");
        else if (record.Claimed(track))
            HintViewManager.PlayMessage("RewardClaimed");
        else if (GetReward(row, track) is { } reward)
            Grant([new Claim(record, track, reward)], from, reward.GetItemViewID);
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
        // Adds only what the current tier still lacks. At 120 experience and 50 per tier the
        // progress is 20, so 30 are added and 150 begins tier 3.
        pass.AddBattlePassExperience(BattlePassSaveData.GetBattlepassExperienceNeedPerTier(passKey) - pass.GetCurrentBattlepassRankProgress());
        OnBattlepassTierUnlocked?.Invoke();
        Wallet.Take(CurrencyType.Gem, TierUnlockGems);
        Audio.Play("interface/Upgrade");
    }

    private static void Grant(List<Claim> claims, Transform from, int viewID)
    {
        var items = JoinAlike(claims.SelectMany(static claim => GetItemsData.FetchGetItemList(claim.Reward.GetItems)));
        // A full inventory stops the whole claim if it holds a random piece. This comes before any
        // flag is set, so the rewards stay due.
        if (InventoryControllerBase.UniqueInventoryIsFull() && items.Exists(IsRandomPiece))
            return;

        // Claimed returns a reference to the flag's field, so the assignment changes the record
        // itself.
        foreach (var (record, track, _) in claims)
            record.Claimed(track) = true; // before the grant, whose listeners may look at the pass
        CoinBurstController.Instance?.PlayRewardBurst(items, from);
        GetItemHandler.GetItemsFromCodeAutoView(items, viewID);
        foreach (var claim in claims)
            SaveHandler.Set(claim.Record);
        // Raised last, when the flags are set and stored, because the pass page redraws from them.
        OnBattlepassRewardClaimed?.Invoke();
    }

    /// <summary>Gems of five tiers are one card.</summary>
    private static List<GetItem> JoinAlike(IEnumerable<GetItem> items)
    {
        var joined = new List<GetItem>();
        foreach (var item in items)
        {
            // Only raw items and currencies are added up, and only when type, ID and key all
            // match: five entries of 20 gems become one of 100. Anything else keeps its own entry.
            var isCounted = item.itemType == ItemType.RawItem || GetItemsData.TryGetCurrencyType(item.itemType, out _);
            if (isCounted && joined.Find(other => (other.itemType, other.itemID, other.itemKey) == (item.itemType, item.itemID, item.itemKey)) is { } alike)
                alike.value += item.value;
            else
                joined.Add(item);
        }

        return joined;
    }

    private static bool IsRandomPiece(GetItem item) =>
        item.itemType is ItemType.LowUniqueEquipment or ItemType.HighUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon;

    /// <summary>
    /// Record and reward are checked for null before a claim is made, so Grant can use both without
    /// asking.
    /// </summary>
    private readonly record struct Claim(BattlePassRewardSaveData Record, BattlePassRewardTierType Track, GetItemsData Reward);
}
