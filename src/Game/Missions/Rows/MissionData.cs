using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Objective = Velmoor.Game.Missions.MissionObjective; // the column has the same name

namespace Velmoor.Game.Missions.Rows;

/// <summary>A task and what it pays.</summary>
[Table("MissionData")]
public class MissionData : IGameData, ICheckedRow
{
    private const string LegacyOpenChestObjective = "OpenChest";

    public int ID { get; init; }
    public string Key { get; init; } = "";

    [Icon]
    public string IconPath { get; init; } = "";

    public bool Available { get; init; }

    [OneOf(typeof(MissionObjective), OldName = LegacyOpenChestObjective)]
    public string MissionObjective { get; init; } = "";

    /// <summary>A text of the mission's own in place of the usual one for its objective. Its {0} is the target.</summary>
    [Term]
    public string ObjectiveTitleTermKey { get; init; } = "";

    [Within(0)]
    public int TargetValue { get; init; }

    /// <summary>
    /// What the objective is about: an area, a foe, a stat upgrade, a gate's number, a person. A mission for any foes counts
    /// them everywhere when it names no area here.
    /// </summary>
    public string DataID { get; init; } = "";

    // Where the guide arrow leads
    [KeyOf(typeof(AreaData))]
    public string AreaKey { get; init; } = "";

    public int GPSPoint { get; init; }
    public bool ShowArrowAtDestination { get; init; }

    /// <summary>The one difficulty in which the mission is played. A mission without one counts what happens in any of them.</summary>
    [OneOf(typeof(ChapterDifficulty))]
    public string Difficulty { get; init; } = "";

    /// <summary>A single reward such as "Single_Gems_50", or the key of a reward row.</summary>
    [RewardKey]
    public string GetItemsData { get; init; } = "";

    [OneOf(typeof(MissionType))]
    public string MissionType { get; init; } = "";

    public Sprite? GetIcon() => Icons.Find("DailyMissionIcons/" + IconPath);
    public MissionType GetMissionType() => Names.Parse<MissionType>(MissionType);

    public MissionObjective GetMissionObjective() => MissionObjective.Equals(LegacyOpenChestObjective, StringComparison.OrdinalIgnoreCase)
        ? Objective.OpenAnyChest
        : Names.Parse<MissionObjective>(MissionObjective);

    /// <summary>The tier of its difficulty; null for a mission that names none.</summary>
    public int? GetTier() => Difficulty.Length > 0 ? (int)Names.Parse<ChapterDifficulty>(Difficulty) : null;

    /// <summary>Whether what happens in a tier counts.</summary>
    public bool CountsIn(int tier) => (GetTier() ?? tier) == tier;

    /// <summary>Any foe will do, wherever it is.</summary>
    public bool CountsInAnyArea => DataID.Length == 0 && GetMissionObjective() is Objective.DefeatEnemy or Objective.CollectGold or Objective.CollectRaw;

    public bool CountsInCurrentTier() => CountsIn(DifficultySystem.CurrentTier);

    /// <summary>The number of the gate that is to be opened.</summary>
    public bool TryGetGateID(out int gate)
    {
        gate = 0;
        return GetMissionObjective() == Objective.UnlockGate && int.TryParse(DataID, out gate);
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

    /// <summary>The short title of the objective.</summary>
    public string GetMissionObjectiveText() =>
        GetOwnText(TargetValue) ?? Translate.T("Missions/DailyMissionTitle_" + GetMissionObjective());

    public static string GetMissionCompletedString() => Translate.T("Missions/MissionPanel_Completed");

    /// <summary>How far the player is: "3/10".</summary>
    public string GetMissionProgressText(long currentValue, int targetValue) => GetMissionObjective() == Objective.ReachArea
        ? DataID
        : $"{currentValue}".ColorChange(TextColors.Value).SizeChange(40) + $"/{targetValue}".SizeChange(25);

    /// <summary>What is to be done, for the panels of missions.</summary>
    public string GetMissionObjectiveDesc(long currentValue, int targetValue)
    {
        if (GetOwnText(targetValue) is { } ownText)
            return ownText;

        var progress = GetMissionProgressText(currentValue, targetValue);
        return GetMissionObjective() switch
        {
            Objective.DefeatEnemy => Panel("DefeatEnemies", progress),
            Objective.FindNPC => Panel("FindNPC", GetDisplayNpcName()),
            Objective.ReachArea => Panel("ReachArea", AreaData.GetTranslatedAreaName(DataID)),
            Objective.DefeatSpecificEnemy => Panel("DefeatSpecificEnemies", progress, GetEnemyName()),
            Objective.UpgradeSpecificStat => Panel("UpgradeSpecificStat", GetUpgradeName(), targetValue),
            Objective.CollectGold or Objective.CollectRaw => Panel(GetMissionObjective().ToString(), progress),
            Objective.None or Objective.ReachPoint or Objective.PlayerDie => "",
            var objective => Panel(objective.ToString()),
        };

        static string Panel(string term, params ReadOnlySpan<object?> arguments) => Translate.T("Missions/MissionPanel_" + term, arguments);
    }

    /// <summary>The title over the panel of the main mission.</summary>
    public string GetMainMissionObjectiveDesc(long currentValue, int targetValue)
    {
        if (GetOwnText(targetValue) is { } ownText)
            return ownText;
        return GetMissionObjective() switch
        {
            Objective.DefeatEnemy or Objective.CollectGold or Objective.CollectRaw
                or Objective.LoginGame => GetMissionObjectiveText(),
            Objective.DefeatSpecificEnemy => Title("DefeatSpecificEnemies", GetEnemyName()),
            Objective.UpgradeSpecificStat => Title("UpgradeSpecificStat", GetUpgradeName()),
            Objective.OpenAnyChest => Title("OpenAnyChest"),
            Objective.CraftAnyItem => Title("CraftAnyItem"),
            _ => GetMissionObjectiveDesc(currentValue, targetValue),
        };

        static string Title(string term, params ReadOnlySpan<object?> arguments) => Translate.T("Missions/MainMissionTitle_" + term, arguments);
    }

    /// <summary>Who is to be found. People are known under a second name once their own task is done.</summary>
    public string GetDisplayNpcName()
    {
        var name = DataID.Replace("_Completed", "", StringComparison.OrdinalIgnoreCase);
        return Terms.Find($"Dialogue/{name}_Name") is { Length: > 0 } translated ? translated : name.Replace('_', ' ');
    }

    public string? FindMistake()
    {
        var tables = GameDataManager.Instance;
        var (isRight, expected) = GetMissionObjective() switch
        {
            Objective.ReachArea => (tables.GetGameDataWithKey<AreaData>(DataID) is not null, "a key of AreaData"),
            Objective.DefeatSpecificEnemy => (tables.GetGameDataWithKey<CharacterData>(DataID) is not null, "a key of CharacterData"),
            Objective.UpgradeSpecificStat => (tables.GetGameDataWithKey<UpgradeData>(DataID) is not null, "a key of UpgradeData"),
            Objective.UnlockGate => (
                TryGetGateID(out var number) && tables.GetAllGameData<GateData>()!.Any(gate => gate.AreaKey == AreaKey && gate.GateID == number),
                $"the GateID of a row of GateData for {AreaKey}"),
            Objective.FindNPC => (Terms.Find($"Dialogue/{DataID}_Name") is not null, $"somebody with the text Dialogue/{DataID}_Name"),
            _ => (true, ""),
        };
        return isRight ? null : $"DataID: found \"{DataID}\", expected {expected}";
    }

    /// <summary>The number comes from the count, so that the two can't differ.</summary>
    private string? GetOwnText(int targetValue) => ObjectiveTitleTermKey.Length > 0
        ? Translate.T(ObjectiveTitleTermKey, PlayerCulture.Write($"{targetValue:N0}"))
        : null;

    private string GetEnemyName() => Terms.Find("CharacterNames/" + DataID) ?? DataID;
    private string? GetUpgradeName() => Terms.Find($"Upgrades/UpgradeView_{DataID}_Name");

    private GetItemsData? FindRewardRow() => string.IsNullOrWhiteSpace(GetItemsData) || !GameDataManager.IsInitialized
        ? null
        : GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(GetItemsData);
}
