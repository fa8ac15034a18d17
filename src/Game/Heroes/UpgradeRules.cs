using QV.GameActors;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes;

/// <summary>Why the next level of a gold upgrade can't be bought.</summary>
public enum UpgradeRefusal
{
    None,
    AtMaxLevel,

    /// <summary>The player level has not reached the upgrade yet.</summary>
    Locked,

    /// <summary>All levels that the player level allows are bought.</summary>
    AllowanceUsedUp,

    NotEnoughGold,
}

/// <summary>Sells the levels of gold upgrades, as many as the player level allows. Cards and badges ask the same rules.</summary>
public static class UpgradeRules
{
    /// <summary>A maximum of 0 is none.</summary>
    public static bool HasReachedMaxLevel(int maxLevel, int currentLevel) => maxLevel > 0 && currentLevel >= maxLevel;

    /// <summary>How many levels may be bought so far.</summary>
    public static int LevelAllowance(UpgradeData upgrade, int playerLevel) =>
        upgrade.RankAllowancePerPlayerLevel * (1 + IntervalsPassed(upgrade, playerLevel));

    /// <summary>The player level at which the allowance grows next.</summary>
    public static int NextBigUnlockLevel(UpgradeData upgrade, int playerLevel) =>
        upgrade.PlayerLevelInterval * (IntervalsPassed(upgrade, playerLevel) + 1);

    public static UpgradeRefusal FindRefusal(UpgradeData upgrade) =>
        FindRefusal(upgrade, UpgradeSaveData.GetLevel(upgrade.ID), PartySaveData.PlayerLevel, Wallet.Amount(CurrencyType.Gold));

    public static UpgradeRefusal FindRefusal(UpgradeData upgrade, int level, int playerLevel, long gold)
    {
        if (HasReachedMaxLevel(upgrade.MaxLevel, level))
            return UpgradeRefusal.AtMaxLevel;
        if (playerLevel < upgrade.PlayerLevelUnlock)
            return UpgradeRefusal.Locked;
        if (level >= LevelAllowance(upgrade, playerLevel))
            return UpgradeRefusal.AllowanceUsedUp;

        var cost = upgrade.GetUpgradeCost(level);
        return cost < 0 || gold < cost ? UpgradeRefusal.NotEnoughGold : UpgradeRefusal.None; // below 0 the price has overflowed
    }

    /// <summary>Pays for the next level and lets the leader feel it, or tells the player why not.</summary>
    public static bool TryBuy(UpgradeData upgrade)
    {
        var refusal = FindRefusal(upgrade);
        if (refusal != UpgradeRefusal.None)
        {
            PlayHint(upgrade, refusal);
            return false;
        }

        var bought = UpgradeSaveData.Find(upgrade.ID);
        Wallet.Take(CurrencyType.Gold, upgrade.GetUpgradeCost(bought?.Level ?? 0));
        if (bought is null)
        {
            UpgradeSaveData.CreateNewSave(upgrade.ID);
        }
        else
        {
            Log.Info($"LEVEL UP UPGRADE: {upgrade.Key} Current Level: {bought.Level}");
            bought.LevelUp();
        }

        PartyManager.Instance?.LeaderHeroPlayer?.InvokeRefreshUpgrades();
        return true;
    }

    /// <summary>Adds what the bought levels give to a hero's stats. Whoever calls takes the modifiers off again.</summary>
    public static List<StatModifier> Attach(IEnumerable<UpgradeSaveData> records, CombatUnit? stats)
    {
        var modifiers = new List<StatModifier>();
        foreach (var record in records)
        {
            if (GameDataManager.Instance.GetGameDataWithID<UpgradeData>(record.ID) is not { Available: true } row)
                continue;

            modifiers.Add(new StatModifier());
            modifiers[^1].AttachToCombatUnit(stats, row.StatTag, row.GetValuePerLevel(record.Level), row.GetCalculationType());
        }

        return modifiers;
    }

    public static void PlayHint(UpgradeData upgrade, UpgradeRefusal refusal)
    {
        if (refusal == UpgradeRefusal.AtMaxLevel)
            HintViewManager.PlayMessage("AtMaxLevel");
        else if (refusal == UpgradeRefusal.Locked)
            HintViewManager.PlayMessage("UnlockAtPlayerLevel", upgrade.PlayerLevelUnlock);
        else if (refusal == UpgradeRefusal.AllowanceUsedUp)
            HintViewManager.PlayMessage("UnlockAtPlayerLevel", NextBigUnlockLevel(upgrade, PartySaveData.PlayerLevel));
        else if (refusal == UpgradeRefusal.NotEnoughGold)
            HintViewManager.PlayNotEnoughCurrency(CurrencyType.Gold);
    }

    private static int IntervalsPassed(UpgradeData upgrade, int playerLevel) =>
        upgrade.PlayerLevelInterval == 0 ? 0 : playerLevel / upgrade.PlayerLevelInterval;
}
