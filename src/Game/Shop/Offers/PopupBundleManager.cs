using Velmoor.Engine.Logging;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;
using Velmoor.Game.Clock;
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Shop.Offers.Rules;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Offers;

/// <summary>
/// Brings offers at fitting moments, and knows which are active: those have a button, and can be opened again until their
/// time is up or they are taken.
/// </summary>
/// <remarks>
/// <see cref="OfferTriggers"/> hears the deeds, <see cref="ContextualRequests"/> picks an offer for a situation, and
/// <see cref="ProactivePopups"/> decides whether and when its popup opens.
/// </remarks>
[HookOrder(-1)] // before the HUD: an offer that has waited comes before a lesson begins, not between its steps
public sealed class PopupBundleManager : Component
{
    [ThreadStatic] private static PopupBundleManager? _instance;

    private readonly List<PopupBundleData> _activeBundles = [];
    private bool _isNotifying;
    private bool _isNotificationPending;

    [field: ThreadStatic]
    public static event Action? OnActiveBundlesChanged;

    /// <summary>Hears the key of an offer whose content was granted.</summary>
    [field: ThreadStatic]
    public static event Action<string>? OnBundlePurchasedSuccess;

    public static PopupBundleManager? Instance => _instance.OrNull();

    /// <summary>Where several fit, the first wins.</summary>
    public IReadOnlyList<PopupBundleData> BundleDatas { get; set; } = PopupBundleData.Shipped;

    /// <summary>For players who take no part in the experiment.</summary>
    public PopupBundleFrequencyProfile UsualLimits { get; set; } = PopupBundleFrequencyConfig.ResolveProfile(0);

    public bool EnableDebugLogs { get; set; } = true;

    internal ProactivePopups Popups { get; }
    internal ContextualRequests Requests { get; }
    internal ChapterOffers Chapters { get; }
    internal OfferTelemetry Telemetry { get; }

    /// <summary>In Unix milliseconds.</summary>
    internal static long Now => GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.LocalTimeTick : GameTimeUtlity.ToTimeStamp(Time.UtcNow);

    private OfferTriggers Triggers => Get<OfferTriggers>();

    public PopupBundleManager()
    {
        Popups = new ProactivePopups(this);
        Requests = new ContextualRequests(this);
        Chapters = new ChapterOffers(this);
        Telemetry = new OfferTelemetry(this);
    }

    protected override void OnCreated() => _instance = this;

    protected override void OnActivated()
    {
        GameManager.OnAllSaveLoadedCompleted += Restore;
        GameManager.OnAccountReloaded += Restore;
        GameManager.OnGameStart += BeginOffering;
        MainMissionSaveData.OnMainMissionProgressChanged += RestoreActiveBundles;
        RoutineManager.OnWeekPassed += OfferForWeek;
        Checkout.OnOfferTaken += EndOffer;
    }

    protected override void OnFrameUpdate()
    {
        Popups.Retry();
        Requests.Retry();
    }

    protected override void OnLateFrameUpdate()
    {
        if (!_isNotificationPending)
            return;

        _isNotificationPending = false;
        Notify("DeferredListenerChange");
    }

    protected override void OnDeactivated()
    {
        GameManager.OnAllSaveLoadedCompleted -= Restore;
        GameManager.OnAccountReloaded -= Restore;
        GameManager.OnGameStart -= BeginOffering;
        MainMissionSaveData.OnMainMissionProgressChanged -= RestoreActiveBundles;
        RoutineManager.OnWeekPassed -= OfferForWeek;
        Checkout.OnOfferTaken -= EndOffer;
    }

    public static PopupBundleSaveData? ResolveSaveData(PopupBundleData data) =>
        SaveHandler.GetWithKey<PopupBundleSaveData>(data.Key)
        ?? data.LegacySaveKeys.Select(SaveHandler.GetWithKey<PopupBundleSaveData>).FirstOrDefault(static save => save is not null);

    /// <summary>It has come, its time is not up, and it is still to be had.</summary>
    public static bool IsBundleActive(PopupBundleData data) =>
        ResolveSaveData(data) is { } save && (data.UnlimitedTime || data.Timer?.HasPassed(save.LastEventTime) == false) && data.IsOnSale();

    public static bool IsMainMissionRequirementMet(PopupBundleData data) =>
        data.IsChapterUnlocked()
        && (data.RequiredMainMissionId < 1 || (GameManager.HasCompletedSaveLoad && data.RequiredMainMissionId < MainMissionSaveData.CurrentMissionId));

    /// <summary>Whether the shop may show the row of this offer.</summary>
    public static bool IsBundleAvailableInShop(PopupBundleData data) =>
        ResolveSaveData(data) is { } save
            ? data.UnlimitedTime || data.TimerGameDataKey.Length == 0 || data.Timer?.HasPassed(save.LastEventTime) == false
            : data.ContextualPopupAvailableWithoutActivation && IsMainMissionRequirementMet(data);

    /// <param name="from">Where its content flies from, if anywhere.</param>
    public static void GrantPurchaseContent(PopupBundleData data, Transform? from)
    {
        if (data.GetResolvedIAPData() is { } row)
            IAPHandler.GrantPurchaseRewards(row, from);
        else
            GetItemHandler.GetItemsFromCodeSilently(data.GetRewards());
    }

    public List<PopupBundleData> GetActiveBundles() => [.. _activeBundles];

    public PopupBundleData? GetBundleByKey(string? key) => BundleDatas.FirstOrDefault(data => data.MatchesKey(key));

    public PopupBundleData? GetBundleByIAPDataKey(string? key) =>
        string.IsNullOrWhiteSpace(key) ? null : BundleDatas.FirstOrDefault(data => data.IAPDataKey.Equals(key, StringComparison.OrdinalIgnoreCase));

    public PopupBundleFrequencyProfileType GetPopupBundleFrequencyProfile() => GetPopupBundleFrequencyProfileDefinition().Type;

    public PopupBundleFrequencyProfile GetPopupBundleFrequencyProfileDefinition() => Telemetry.AssignedProfile ?? UsualLimits;

    public void RequestContextualBundle(PopupBundleContextualCondition condition, string detail) => Requests.Request(condition, detail, currency: null);

    public void RequestContextualCurrencyBundle(CurrencyType currencyType) =>
        Requests.Request(PopupBundleContextualCondition.CurrencyShortage, $"{currencyType}", currencyType);

    /// <summary>Opens the popup because the player asks for it. That activates nothing and counts towards no limit.</summary>
    public bool OpenBundlePopupForButton(string key) => GetBundleByKey(key) is { } data && OpenBundlePopup(data);

    /// <param name="force">Opens it even if it is open already.</param>
    public bool OpenBundlePopup(PopupBundleData data, bool force = false)
    {
        if (!force && PopupBundleView.IsOpenFor(data))
        {
            Trace($"OpenBundlePopup skipped because popup is already open. bundleKey={data.Key}");
            return false;
        }

        if (UIController.PopupUI(Template.Named(PopupBundleView.ResolvePopupViewPath(data)), data.PopupViewLayer, data.FadeOtherUIs) is not { } popup)
            return false;

        Popups.Drop(data.Equals);
        popup.Find<PopupBundleView>()?.OpenForBundle(data.Key);
        Trace($"OpenBundlePopup opened PopupBundleView. bundleKey={data.Key}, view={popup.Name}");
        return true;
    }

    /// <summary>The player has closed an offer's popup without taking it.</summary>
    public void TrackContextualPopupDismissed(string bundleKey)
    {
        Get<MainMission3PopupBundleTelemetry>().MarkClosed(bundleKey);
        if (GetBundleByKey(bundleKey) is { } data)
            Telemetry.TrackDismissed(data);
    }

    public void RefreshChapterBundlePopups() => Chapters.RefreshChapterBundlePopups();

    public void NotifyActiveBundlesChanged() => Notify("<none>");

    /// <summary>Makes the active offers agree with the records.</summary>
    public void RestoreActiveBundles()
    {
        var active = BundleDatas.Where(static data => IsBundleActive(data) && IsMainMissionRequirementMet(data)).ToList();
        if (active.SequenceEqual(_activeBundles))
            return;

        _activeBundles.Clear();
        _activeBundles.AddRange(active);
        Notify(nameof(RestoreActiveBundles));
    }

    /// <summary>Gives an offer its button. One that is still active keeps its times.</summary>
    internal void Activate(PopupBundleData data, long timestamp, string source)
    {
        if (!IsBundleActive(data))
        {
            (ResolveSaveData(data) ?? new PopupBundleSaveData { KEY = data.Key }).MarkPopped(timestamp);
            Trace($"Bundle marked popped. bundleKey={data.Key}, timestamp={timestamp}");
        }

        if (!_activeBundles.Contains(data))
            _activeBundles.Add(data);
        Notify($"{source}:{data.Key}");
    }

    internal void Trace(string line)
    {
        if (EnableDebugLogs)
            Log.Info("[PopupBundleManager] " + line);
    }

    /// <summary>Tells every listener, whoever fails.</summary>
    private static void Tell<T>(T? listeners, Action<T> call, string warning) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                call(listener);
            }
            catch (Exception failure)
            {
                Log.Warning($"[PopupBundleManager] {warning}, listener={listener.Method.DeclaringType?.Name}.{listener.Method.Name}, error={failure.Message}");
            }
        }
    }

    private void Notify(string source)
    {
        if (_isNotifying) // a listener has changed them again: the others hear of it after the frame
        {
            _isNotificationPending = true;
            return;
        }

        _isNotifying = true;
        Tell(OnActiveBundlesChanged, static listener => listener(), $"OnActiveBundlesChanged listener failed. source={source}");
        _isNotifying = false;
    }

    /// <summary>Wherever its row was taken, in its popup or in the shop.</summary>
    private void EndOffer(IAPData row)
    {
        if (GetBundleByIAPDataKey(row.Key) is not { } data)
            return;

        Tell(OnBundlePurchasedSuccess, listener => listener(data.Key), $"OnBundlePurchasedSuccess listener failed. bundleKey={data.Key}");
        RestoreActiveBundles();
    }

    private void Restore()
    {
        Popups.Drop(static _ => true);
        BackfillMenuButtonStartTimes();
        Get<MainMission3PopupBundleTelemetry>().Restore(BundleDatas);
        RestoreActiveBundles();
    }

    private void BackfillMenuButtonStartTimes()
    {
        foreach (var data in BundleDatas.Where(static data => !string.IsNullOrWhiteSpace(data.MenuButtonTimerGameDataKey)))
        {
            if (ResolveSaveData(data) is not { MenuButtonStartTime: < 1 } save)
                continue;

            save.MenuButtonStartTime = Now;
            SaveHandler.Set(save);
            Trace($"Backfilled menu-button start time. bundleKey={data.Key}, timestamp={Now}");
        }
    }

    // Heard here, for a week that passed while nobody played is told before the triggers are on.
    private void OfferForWeek() => Triggers.OfferForWeek();

    // Not at the load: the experiment keeps its assignment in the party, which a new save has only now.
    private void BeginOffering() => BeginOfferingAsync().Forget();

    private async Task BeginOfferingAsync()
    {
        await Telemetry.ResolveProfileAsync();
        if (!this.Exists())
            return;

        Triggers.Enabled = true;
        RefreshChapterBundlePopups();
        Triggers.EvaluateObjective(MissionObjective.LoginGame);
        Triggers.BackfillCompletedMainMissionBundles();
        Triggers.TryEvaluateMissionNearComplete();
    }

    [Template(nameof(PopupBundleManager))]
    private static void Build(SceneObject root)
    {
        var manager = root.Add(new PopupBundleManager { EnableDebugLogs = false }); // every roll of the dice would be a line
        root.Add(new OfferTriggers { Manager = manager, Enabled = false });
        root.Add<MainMission3PopupBundleTelemetry>();
        root.Add<DailyRounds>();
    }
}
