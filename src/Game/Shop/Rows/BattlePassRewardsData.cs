using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Shop.Rows;

/// <summary>What one tier of a battle pass gives on its three tracks.</summary>
[Table("BattlePassRewardsData")]
public sealed class BattlePassRewardsData : IGameData
{
    [KeyOf(typeof(BattlePassDefinitionData))] public const string MainPass = "MainBattlePass";

    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Without one the row belongs to the main pass, and its ID is its tier.</summary>
    [KeyOf(typeof(BattlePassDefinitionData))]
    public string PassKey { get; init; } = "";

    public int Tier { get; init; }

    // Each track: the reward row, the kind of thing that is shown, and the card that shows it
    [KeyOf(typeof(GetItemsData))]
    public string FreeReward { get; init; } = "";

    [ItemKind]
    public string FreeRewardItemType { get; init; } = "";

    [MadeFrom]
    public string FreeItemPrefabPath { get; init; } = "";

    [KeyOf(typeof(GetItemsData))]
    public string PremiumReward { get; init; } = "";

    [ItemKind]
    public string PremiumRewardItemType { get; init; } = "";

    [MadeFrom]
    public string PremiumItemPrefabPath { get; init; } = "";

    [KeyOf(typeof(GetItemsData))]
    public string SuperReward { get; init; } = "";

    [ItemKind]
    public string SuperRewardItemType { get; init; } = "";

    [MadeFrom]
    public string SuperItemPrefabPath { get; init; } = "";

    public int GetTier() => string.IsNullOrWhiteSpace(PassKey) ? ID : Tier;

    public bool IsForPass(string passKey) =>
        (string.IsNullOrWhiteSpace(PassKey) ? MainPass : PassKey).Equals(passKey, StringComparison.OrdinalIgnoreCase);

    public bool HasSuperReward() => !string.IsNullOrWhiteSpace(SuperReward) || !string.IsNullOrWhiteSpace(SuperItemPrefabPath);
    public ItemType GetFreeRewardItemType() => GetItemsData.ParseItemType(FreeRewardItemType);
    public ItemType GetPremiumRewardItemType() => GetItemsData.ParseItemType(PremiumRewardItemType);
    public ItemType GetSuperRewardItemType() => GetItemsData.ParseItemType(SuperRewardItemType);
}
