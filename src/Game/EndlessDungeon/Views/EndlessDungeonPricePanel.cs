using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The season's first-clear chests, four at a time, with the way to the last of them.</summary>
public sealed class EndlessDungeonPricePanel : Component
{
    private const int MaxVisibleChests = 4;
    private const float HalfChest = 0.5f;

    private string _season = "";

    public required Label CurrentFloorText { get; init; }
    public required Bar Bar { get; init; }
    public required List<EndlessDungeonPriceChest> Chests { get; init; }

    /// <summary>The first page with a chest that is not claimed, or else the last.</summary>
    public static int GetVisiblePageStartIndex(List<EndlessDungeonFirstClearRewardSheetData> rows, EndlessDungeonProgressSaveData save)
    {
        var open = rows.FindIndex(row => !save.IsFirstClearRewardClaimed(row.ClearStageLevel));
        return Math.Max(0, open < 0 ? rows.Count - 1 : open) / MaxVisibleChests * MaxVisibleChests;
    }

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += FollowSeason;
        Refresh();
    }

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= FollowSeason;

    internal static void Add(Pane parent)
    {
        var panel = parent.Panel("FirstClears", Palette.Hollow);
        var head = panel.Row("Head");
        head.Heading("Leaderboard/FirstClear_Title").Flexible(width: 1f);
        var best = head.Text("", "CurrentFloor", Letters.Text with { Weight = 900, Wrap = false });
        var chests = panel.Row("Chests", spacing: 0f);
        chests.Object.AddChild("Start", new Box()).Flexible(width: HalfChest); // so each stands where the bar reaches its floor
        var way = panel.Row("Way", spacing: 0f);
        panel.Object.Add(new EndlessDungeonPricePanel
        {
            CurrentFloorText = best,
            Chests = [.. Enumerable.Range(0, MaxVisibleChests).Select(slot => EndlessDungeonPriceChest.Add(chests, $"Chest{slot}"))],
            Bar = way.Bar("Bar"),
        });
        way.Object.AddChild("End", new Box()).Flexible(width: HalfChest);
        panel.Text("Leaderboard/FirstClear_End", "End", Letters.Small with { Align = Letters.Centered.Align });
    }

    private void FollowSeason()
    {
        if (_season != LeaderboardConstants.GetCurrentSeasonId())
            Refresh();
    }

    private void Refresh()
    {
        var save = EndlessDungeonProgressSaveData.GetCurrentSeasonSave();
        _season = save.SeasonId;
        var boardId = LeaderboardConstants.GetCurrentEndlessDungeonBoardId();
        var rows = EndlessDungeonFirstClearRewardSheetData.GetRewards(boardId);
        Log.Info($"[EndlessDungeonPricePanel] Refresh boardId={boardId}, rewardsCount={rows.Count}, highestCleared={save.HighestClearedRunLevel}");
        CurrentFloorText.Text = Translate.T("Leaderboard/FirstClear_Best", save.HighestClearedRunLevel);

        var start = GetVisiblePageStartIndex(rows, save);
        var levelBeforePage = start == 0 ? 0 : rows[start - 1].ClearStageLevel;
        var lastLevelOfPage = rows.Take(start + MaxVisibleChests).LastOrDefault()?.ClearStageLevel ?? 0;
        UpdateBarFill(save.HighestClearedRunLevel, levelBeforePage, lastLevelOfPage);
        Bar.Flexible(width: Math.Min(rows.Count - start, MaxVisibleChests)); // to the last chest
        for (var slot = 0; slot < Chests.Count; slot++)
        {
            var index = start + slot;
            Chests[slot].Object.Active = index < rows.Count;
            if (index < rows.Count)
                BindSlot(slot, index, rows[index], save);
            else
                Log.Info($"[EndlessDungeonPricePanel] Slot {slot} hidden. rewardIndex={index}, rewardsCount={rows.Count}");
        }
    }

    private void BindSlot(int slot, int rewardIndex, EndlessDungeonFirstClearRewardSheetData row, EndlessDungeonProgressSaveData save)
    {
        var isClaimed = save.IsFirstClearRewardClaimed(row.ClearStageLevel);
        var isClaimable = save.CanClaimFirstClearReward(row.ClearStageLevel);
        Log.Info($"[EndlessDungeonPricePanel] Binding slot {slot}. rewardIndex={rewardIndex}, key={row.Key}, "
            + $"clearStage={row.ClearStageLevel}, claimed={isClaimed}, claimable={isClaimable}, rewardItems={row.RewardItems}");
        Chests[slot].Bind(row, isClaimable, isClaimed, () => HandleClaimClicked(row));
    }

    private void UpdateBarFill(int cleared, int from, int to)
    {
        Bar.Value = to > from ? (float)(cleared - from) / (to - from) : 0f;
        Bar.Caption.Text = $"{Math.Clamp(cleared, from, to) - from}/{to - from}"; // as full as the bar
    }

    private void HandleClaimClicked(EndlessDungeonFirstClearRewardSheetData row)
    {
        var (save, level) = (EndlessDungeonProgressSaveData.GetCurrentSeasonSave(), row.ClearStageLevel);
        Log.Info($"[EndlessDungeonPricePanel] Claim clicked. key={row.Key}, clearStage={level}, rewardItems={row.RewardItems}");
        if (save.IsFirstClearRewardClaimed(level))
            HintViewManager.PlayMessage("RewardClaimed");
        else if (!save.CanClaimFirstClearReward(level))
            HintViewManager.PlayMessage("FloorNotCleared", level);
        else if (GetItemsData.FetchGetItemList(row.RewardItems) is { Count: > 0 } rewards && save.MarkFirstClearRewardClaimed(level))
            GetItemHandler.GetItemsFromCode(rewards, GetItemHandler.QuickView);
        Refresh();
    }
}
