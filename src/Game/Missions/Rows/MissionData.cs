using System.Globalization;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Missions.Rows;

/// <summary>A task and what it pays.</summary>
[Table("MissionData")]
public class MissionData : IGameData
{
    private const string LegacyOpenChestObjective = "OpenChest";

    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string IconPath { get; init; } = "";
    public bool Available { get; init; }
    public string MissionObjective { get; init; } = "";

    /// <summary>A text of the mission's own in place of the usual one for its objective.</summary>
    public string ObjectiveTitleTermKey { get; init; } = "";

    public int TargetValue { get; init; }

    /// <summary>What the objective is about: an area, a foe, a stat upgrade, a gate's number, a person.</summary>
    public string DataID { get; init; } = "";

    // Where the guide arrow leads
    public string AreaKey { get; init; } = "";
    public int GPSPoint { get; init; }
    public bool ShowArrowAtDestination { get; init; }

    /// <summary>A single reward such as "Single_Gems_50", or the key of a reward row.</summary>
    public string GetItemsData { get; init; } = "";

    public string MissionType { get; init; } = "";

    public Sprite? GetIcon() => Icons.Find("DailyMissionIcons/" + IconPath);
    public MissionType GetMissionType() => Names.Parse<MissionType>(MissionType);

    public MissionObjective GetMissionObjective() => MissionObjective.Equals(LegacyOpenChestObjective, StringComparison.OrdinalIgnoreCase)
        ? Missions.MissionObjective.OpenAnyChest
        : Names.Parse<MissionObjective>(MissionObjective);

    /// <summary>The number of the gate that is to be opened.</summary>
    public bool TryGetGateID(out int gate)
    {
        gate = 0;
        return GetMissionObjective() == Missions.MissionObjective.UnlockGate && int.TryParse(DataID, CultureInfo.InvariantCulture, out gate);
    }

    public bool TryResolveSingleReward(out GetItem reward)
    {
        var isReward = IAPData.TryParseSingleRewardKey(GetItemsData, out var type, out var amount) && type != ItemType.None && amount > 0;
        reward = new GetItem { itemType = type, value = amount };
        return isReward;
    }

    public List<GetItem> ResolveRewardItems() =>
        TryResolveSingleReward(out var reward) ? [reward] : Items.Rows.GetItemsData.FetchGetItemList(FindRewardRow()?.GetItems);

    /// <summary>How the reward is shown.</summary>
    public int GetRewardViewID() => TryResolveSingleReward(out _) ? 0 : FindRewardRow()?.GetItemViewID ?? 0;

    private GetItemsData? FindRewardRow() => string.IsNullOrWhiteSpace(GetItemsData) || !GameDataManager.IsInitialized
        ? null
        : GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(GetItemsData);
}
