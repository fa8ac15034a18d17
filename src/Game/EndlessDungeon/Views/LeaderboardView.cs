using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Loadouts;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The season's best runs, with the player's own below them. A tap on a row shows its hero.</summary>
public sealed class LeaderboardView : PopUpView
{
    private const string PrefabResourcePath = nameof(LeaderboardView);
    private const float PatienceSeconds = 8f;

    private LeaderboardService? _leaderboardService;
    private int _refreshVersion;
    private string _season = "";
    private LeaderboardEntry? _own;

    public required SceneObject PanelRoot { get; init; }
    public required Label PrizesText { get; init; }
    public required Label StatusText { get; init; }
    public required SceneObject StatusPicture { get; init; }
    public required KitButton RetryButton { get; init; }
    public required RankPanel YourRankPanel { get; init; }

    /// <summary>One that is open already is refreshed.</summary>
    public static void Show(LeaderboardService service) => Open()?.Initialize(service);

    protected override void OnActivated()
    {
        base.OnActivated();
        GameTimerManager.OnApplicationResumed += RequestRefresh;
        GameTimerManager.OnTicked += FollowSeason;
        PrizesText.Text = Translate.T("Leaderboard/Prizes", DescribePrize(rank: 1), DescribePrize(rank: 2), DescribePrize(rank: 3));
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameTimerManager.OnApplicationResumed -= RequestRefresh;
        GameTimerManager.OnTicked -= FollowSeason;
    }

    internal static LeaderboardView? Open()
    {
        var popup = UIController.GetShowingUI(PrefabResourcePath)
            ?? UIController.PopupUI(Template.Named(PrefabResourcePath), UILayers.Screens, fadeOtherUIs: true);
        return popup?.Get<LeaderboardView>();
    }

    /// <param name="status">The term that says why there are no rows.</param>
    internal void ShowBoard(IReadOnlyList<LeaderboardEntry> top, LeaderboardEntry? own, string status = "")
    {
        PanelRoot.DestroyChildren();
        foreach (var entry in top)
            RankPanel.Add(Kit.In(PanelRoot), $"RankPanel_{entry.Rank}").Bind(entry, isCurrentPlayer: entry == own, OpenLoadoutView);
        YourRankPanel.Bind(_own = own, isCurrentPlayer: true, OpenLoadoutView);
        LocalizedText.Write(StatusText, top.Count > 0 ? "" : status);
        StatusPicture.Active = top.Count == 0;
        RetryButton.Object.Active = false;
    }

    private static string DescribePrize(int rank)
    {
        var tier = LeaderboardRewardTierData.GetRewardTiers(LeaderboardConstants.GetCurrentEndlessDungeonBoardId()).Find(tier => tier.MatchesRank(rank));
        return string.Join(' ', GetItemsData.FetchGetItemList(tier?.RewardItems).Select(WantedList.FormatRewardItem));
    }

    private static void OpenLoadoutView(LeaderboardEntry entry)
    {
        if (EnsureEntryHasDisplayableLoadout(entry))
            LeaderboardPlayerDetailsView.Show(entry);
        else
            LeaderboardUnavailableLoadoutView.Show(entry);
    }

    /// <summary>The player's own entry gets the hero of this moment where it has none.</summary>
    private static bool EnsureEntryHasDisplayableLoadout(LeaderboardEntry entry)
    {
        if (entry.LoadoutSnapshot is { HasDisplayableContent: true })
            return true;
        if (entry.PlayerGuid != SaveHandler.UserGuid)
            return false;

        if (LeaderboardLoadoutSnapshot.CaptureCurrent() is not { HasDisplayableContent: true } current)
        {
            Log.Error($"[LeaderboardView] Failed to open current player loadout for '{entry.DisplayName}'. "
                + "Local loadout snapshot could not be captured.");
            return false;
        }

        entry.LoadoutSnapshot = current;
        return true;
    }

    private void Initialize(LeaderboardService service)
    {
        _leaderboardService = service;
        try
        {
            RequestRefresh();
        }
        catch (Exception failure)
        {
            Log.Error($"[LeaderboardView] Initialize failed: {failure}");
            ShowFailure("Leaderboard/Status_OpenFailed");
        }
    }

    private void FollowSeason()
    {
        if (_leaderboardService is { } service && service.RunningSeasonId != _season)
            RequestRefresh();
    }

    private void RequestRefresh()
    {
        if (_leaderboardService is not { } service)
            return;

        if (service.RunningSeasonId != _season)
            (_season, _own) = (service.RunningSeasonId, null);
        ShowBoard([], _own, "Leaderboard/Status_Loading");
        service.InvalidateCurrentPlayerEntryCache();
        RefreshAsync(service, ++_refreshVersion).Forget();
    }

    private async Task RefreshAsync(LeaderboardService service, int requestVersion)
    {
        try
        {
            var read = service.GetTopEntriesAsync(LeaderboardConstants.DefaultTopLimit);
            if (!await read.EndsWithin(PatienceSeconds) && CanApplyRefresh(requestVersion))
                ShowFailure("Leaderboard/Status_LoadFailed"); // until the answer comes, if it does
            if (await read is { } top)
            {
                await ShowWithOwnEntryAsync(service, top, requestVersion);
                return;
            }
        }
        catch (Exception failure)
        {
            Log.Error($"[LeaderboardView] RefreshAsync failed: {failure}");
        }

        if (CanApplyRefresh(requestVersion))
            ShowFailure("Leaderboard/Status_LoadFailed");
    }

    private async Task ShowWithOwnEntryAsync(LeaderboardService service, IReadOnlyList<LeaderboardEntry> top, int requestVersion)
    {
        if (!CanApplyRefresh(requestVersion))
            return;

        var own = top.FirstOrDefault(entry => entry.PlayerGuid == SaveHandler.UserGuid) ?? await service.GetCurrentPlayerEntryAsync();
        if (!CanApplyRefresh(requestVersion))
            return;

        ShowBoard(top, own, "Leaderboard/Status_Empty");
        service.ClearAsync(top).Forget();
    }

    private void ShowFailure(string status)
    {
        PanelRoot.DestroyChildren();
        LocalizedText.Write(StatusText, status);
        StatusPicture.Active = true;
        RetryButton.Object.Active = true;
    }

    private bool CanApplyRefresh(int requestVersion) => this.Exists() && requestVersion == _refreshVersion;

    [Template(PrefabResourcePath)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Leaderboard/Title", isFull: true);
        SeasonTimeLeft.Add(window, "Leaderboard/RemainTime");
        var prizes = window.Text("", "Prizes", Letters.Centered with { Wrap = false });
        var board = window.Scroll("BoardScrollView");
        var retry = Kit.Button(board.View.Object, "Retry", "Leaderboard/Retry", Meaning.Go, icon: "Refresh");
        retry.Sized(420f, 108f).At(Spot.Center, 0f, -150f);
        retry.Object.Active = false;
        var view = window.AsPopup(new LeaderboardView
        {
            PanelRoot = board.Object,
            PrizesText = prizes,
            StatusText = board.Note,
            StatusPicture = board.AddNotePicture("Trophy"),
            RetryButton = retry,
            YourRankPanel = RankPanel.Add(window, "PlayerRank_PlayerRoot"),
        });
        window.Text("Leaderboard/Rules", "Rules", Letters.Small with { Align = TextAlign.Center }, Palette.FadedInk);
        retry.OnClick.Wire(view.RequestRefresh);
    }
}
