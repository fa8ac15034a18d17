using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>The day's ladder of gems: the first step is free, each further one takes a show. Its record counts the steps left.</summary>
public sealed class DailyAdsGemBundleController : Component, IShopClaimableReward
{
    [KeyOf(typeof(GameTimerData))] public const string TimerSaveKey = "ShopFreeGems";
    public const int DefaultTotalSteps = 4;

    private const string RewardKeyPrefix = "AdsGemBundle_";
    private const string RewardedPlacementKey = "ShopDailyAdsGemBundle";
    private const float ClickCooldownSeconds = 0.6f;

    private bool _isClaimInProgress;
    private float _nextClickAt;

    public required KitButton PurchaseButton { get; init; }
    public required SceneObject RewardAdsIcon { get; init; }
    public required List<StepView> StepViews { get; init; }
    public EventList OnRewardClaim { get; } = new();

    /// <summary>Whether the day's free step still waits.</summary>
    public static bool HasFreeStep => IsReady && ClaimedToday == 0;

    public bool HasClaimableReward => HasStepLeft;

    public static bool HasStepLeft => IsReady && ClaimedToday < DefaultTotalSteps && RewardOf(ClaimedToday) is not null;

    private static GameTimerData? Timer => GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(TimerSaveKey);
    private static GameTimerSaveData? Record => SaveHandler.GetWithKey<GameTimerSaveData>(TimerSaveKey);

    private static bool IsReady => SaveHandler.IsInitialized && GameTimerManager.LocalTimeTick > 0 && HasValidTimer;

    private static bool HasValidTimer =>
        Timer is { } row && IsTimerConfigurationValid(row.MaxCount, row.RefillCountToMax, row.RefreshRoutine, DefaultTotalSteps);

    private static int ClaimedToday =>
        Record is { } record && !GameTimerManager.DayHasPassed(record.SavedTime) ? GetClaimedStepCount(record, DefaultTotalSteps) : 0;

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshView;
        GameTimerManager.OnApplicationResumed += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= RefreshView;
        GameTimerManager.OnApplicationResumed -= RefreshView;
    }

    public static int GetClaimedStepCount(GameTimerSaveData? record, int totalSteps)
    {
        var steps = Math.Max(1, totalSteps);
        return record is null ? 0 : steps - Math.Clamp(record.CountRemain, 0, steps);
    }

    public static bool IsTimerConfigurationValid(int maxCount, bool refillCountToMax, string refreshRoutine, int totalSteps) =>
        totalSteps > 1 && maxCount == totalSteps - 1 && refillCountToMax && refreshRoutine == "Daily";

    public void HandlePurchaseClicked()
    {
        if (_isClaimInProgress || Time.UnscaledNow < _nextClickAt)
            return;
        if (!IsReady)
        {
            Log.Warning(DescribeWhyNotReady());
            return;
        }

        _nextClickAt = Time.UnscaledNow + ClickCooldownSeconds;
        var step = ClaimedToday;
        if (step >= DefaultTotalSteps)
            HintViewManager.PlayMessage("DailyRewardClaimed");
        else if (RewardOf(step) is not { } reward)
            Log.Warning($"[DailyAdsGemBundle] Missing GetItemsData '{RewardKeyPrefix}{step + 1}'.");
        else if (step == 0)
            CompleteClaim(step, reward);
        else
            ClaimAfterShow(step, reward);
    }

    internal static void Add(Pane section)
    {
        var panel = section.Panel("DailyGems", padding: 18f);
        var ladder = panel.Grid("Steps", DefaultTotalSteps);
        var steps = Enumerable.Range(0, DefaultTotalSteps).Select(step => StepView.Add(ladder, step)).ToList();
        var button = panel.Button("Claim", "ShopRelated/ShopView_Free", Meaning.Go, "Ad");
        var icon = button.Object.GetInChildren<Image>(includeInactive: true).Object;
        var gems = panel.Object.Add(new DailyAdsGemBundleController { PurchaseButton = button, RewardAdsIcon = icon, StepViews = steps });
        button.OnClick.Wire(gems.HandlePurchaseClicked);
    }

    private static GetItemsData? RewardOf(int step) =>
        GameDataManager.Instance.GetGameDataWithKey<GetItemsData>($"{RewardKeyPrefix}{step + 1}");

    private static void BeginDay() => new GameTimerSaveData { KEY = TimerSaveKey, CountRemain = Timer!.MaxCount, RoutineType = RoutineType.Daily }
        .SetTime(GameTimerManager.LocalTimeTick);

    private static string DescribeWhyNotReady()
    {
        if (Timer is null)
            return $"[DailyAdsGemBundle] Missing GameTimerData '{TimerSaveKey}'.";
        if (HasValidTimer)
            return "[DailyAdsGemBundle] Save or timer services are not ready.";
        return $"[DailyAdsGemBundle] GameTimerData '{TimerSaveKey}' must be Daily, refill to max, "
            + $"and have MaxCount {DefaultTotalSteps - 1} for {DefaultTotalSteps} reward steps.";
    }

    private void ClaimAfterShow(int step, GetItemsData reward)
    {
        if (RewardVideoManager.Instance is not { } shows)
        {
            Log.Warning("[DailyAdsGemBundle] RewardVideoManager is not ready.");
        }
        else if (shows.IsShowingAd)
        {
            Log.Warning("[DailyAdsGemBundle] Another rewarded video is already showing.");
        }
        else
        {
            _isClaimInProgress = true;
            shows.ShowRewardVideo(RewardedPlacementKey, () => CompleteClaim(step, reward), FailClaim);
        }
    }

    private void FailClaim()
    {
        _isClaimInProgress = false;
        ShopKit.TellShowFailed();
    }

    private void CompleteClaim(int step, GetItemsData reward)
    {
        _isClaimInProgress = false;
        if (step == 0)
            BeginDay();
        else if (ClaimedToday == step) // else midnight has passed during the show, and the step was yesterday's
            Record!.ChangeCountAmount(-1);
        if (this.Exists())
            CoinBurstController.Instance?.PlayRewardBurst(GetItemsData.FetchGetItemList(reward.GetItems), StepViews[step].Background.Transform);
        GetItemHandler.GetItemsFromDataSource(reward);
        OnRewardClaim.Invoke();
        if (this.Exists())
            RefreshView();
    }

    private void RefreshView()
    {
        var claimed = ClaimedToday;
        if (claimed == 0)
            Record?.RemoveTimer(); // yesterday's
        for (var step = 0; step < StepViews.Count; step++)
            StepViews[step].Show(step - claimed, GetItemsData.FetchGetItemList(RewardOf(step)?.GetItems));

        var hasSteps = claimed < DefaultTotalSteps;
        PurchaseButton.Panel.Look = hasSteps && IsReady ? Palette.Of(Meaning.Go) : Palette.Unusable;
        var caption = claimed == 0 ? "ShopRelated/ShopView_Free" : hasSteps ? "Shop/Watch" : "ShopRelated/SoldOut";
        LocalizedText.Write(PurchaseButton.Caption!, caption);
        RewardAdsIcon.Active = hasSteps && claimed > 0;
    }

    /// <summary>One step of the ladder.</summary>
    public sealed record StepView(Panel Background, Label AmountText, SceneObject CurrentPanel, SceneObject ClaimedPanel)
    {
        /// <param name="stepsAhead">0 for the one that is next, less for a claimed one.</param>
        internal void Show(int stepsAhead, List<GetItem> reward)
        {
            Background.Look = stepsAhead < 0 ? Palette.EmptyCard : Palette.Cards[stepsAhead == 0 ? 4 : 2];
            (CurrentPanel.Active, ClaimedPanel.Active) = (stepsAhead == 0, stepsAhead < 0);
            var gems = reward.Where(static item => item.itemType == ItemType.Gems).Sum(GetItemsData.ResolveRewardAmount);
            AmountText.Text = gems > 0 ? "x" + gems.ToString("N0") : "";
        }

        internal static StepView Add(Pane ladder, int step)
        {
            var tile = ladder.Panel($"Step{step + 1}", Palette.Cards[2], padding: 15f);
            Kit.Icon(tile.Object.AddChild("Picture", new Box()).Sized(height: 132f).Object, "Gem", "Gem", 90f + 14f * step);
            return new StepView(
                tile.Object.Get<Panel>(),
                Kit.Label(tile.Object, "Amount", "", Letters.Caption, Palette.Cream, outline: 3.5f),
                Badge.Add(tile.Object, "Current"),
                Kit.Icon(tile.Object, "Claimed", "Check", 72f, isOnPaper: true).At(Spot.TopRight, -6f, -6f).Object);
        }
    }
}
