using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.EndlessDungeon.Rows;

/// <summary>The chest for reaching a depth of the endless dungeon for the first time.</summary>
[Table("EndlessDungeonFirstClearRewardSheetData")]
public sealed class EndlessDungeonFirstClearRewardSheetData : IGameData
{
    private const int RewardIntervalLevels = 5;

    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Without one it counts for every board that has no rows of its own.</summary>
    public string BoardId { get; init; } = "";

    /// <summary>The step, counted from 1.</summary>
    public int RewardTier { get; init; }

    [Reward]
    public string RewardItems { get; init; } = "";

    public int RewardViewID { get; init; }

    /// <summary>0 sorts by step.</summary>
    public int DisplayOrder { get; init; }

    public string ClaimButtonLabel { get; init; } = "";

    /// <summary>The level that must be cleared.</summary>
    public int ClearStageLevel => Math.Max(1, RewardTier) * RewardIntervalLevels;

    public bool MatchesBoard(string board) => string.IsNullOrWhiteSpace(BoardId) || IsOwnOf(board);

    public int GetSortOrder() => DisplayOrder != 0 ? DisplayOrder : RewardTier;

    /// <summary>A board's own chests, or those for every board, in the order in which they are shown.</summary>
    public static List<EndlessDungeonFirstClearRewardSheetData> GetRewards(string board)
    {
        if (!GameDataManager.IsInitialized)
        {
            Log.Warning("[EndlessDungeonFirstClearRewardSheetData] GameDataManager.instance is null while fetching endless dungeon rewards.");
            return [];
        }

        if (GameDataManager.Instance.GetAllGameData<EndlessDungeonFirstClearRewardSheetData>() is not { Count: > 0 } all)
        {
            Log.Warning("[EndlessDungeonFirstClearRewardSheetData] Reward sheet data is not loaded yet or empty when fetching endless dungeon rewards.");
            return [];
        }

        var rows = all.Where(row => row.RewardTier > 0 && !string.IsNullOrWhiteSpace(row.RewardItems)).ToList();
        var own = rows.Where(row => row.IsOwnOf(board)).ToList();
        return [.. (own.Count > 0 ? own : rows.Where(row => row.MatchesBoard(board))).OrderBy(row => row.GetSortOrder()).ThenBy(row => row.ID)];
    }

    private bool IsOwnOf(string board) => BoardId.Equals(board, StringComparison.OrdinalIgnoreCase);
}
