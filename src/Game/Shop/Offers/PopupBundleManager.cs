using System.Collections.Immutable;
using Velmoor.Game.Clock;
using Velmoor.Game.Items;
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
/// <see cref="OfferTriggers"/> listens to the game, <see cref="ContextualRequests"/> picks an offer for a situation,
/// <see cref="ProactivePopups"/> decides whether and when its popup opens, and <see cref="ActiveOffers"/> keeps those that came.
/// </remarks>
public sealed class PopupBundleManager : Singleton
{
    private bool _isNotifying;
    private bool _isNotificationPending;

    [field: ThreadStatic]
    public static event Action? OnActiveBundlesChanged;

    /// <summary>Hears the key of an offer whose content was granted.</summary>
    [field: ThreadStatic]
    public static event Action<string>? OnBundlePurchasedSuccess;

    public static PopupBundleManager? Instance => Newest<PopupBundleManager>();

    /// <summary>Where several fit, the first wins.</summary>
    public ImmutableArray<PopupBundleData> BundleDatas { get; set; } = PopupBundleData.Shipped;

    /// <summary>For players who take no part in the experiment.</summary>
    public PopupBundleFrequencyProfile UsualLimits { get; set; } = PopupBundleFrequencyConfig.ResolveProfile(0);

    public bool EnableDebugLogs { get; set; } = true;

    internal ActiveOffers Active { get; }
    internal ProactivePopups Popups { get; }
    internal ContextualRequests Requests { get; }
    internal ChapterOffers Chapters { get; }
    internal OfferTelemetry Telemetry { get; }
    internal MainMission3PopupBundleTelemetry Mission3Funnel => Get<MainMission3PopupBundleTelemetry>();

    /// <summary>For the trace: the missions that bring an offer, as in "3:WelcomeBasket".</summary>
    internal string CompletedTriggers => string.Join(", ", BundleDatas
        .Where(static data => data.CompletedMainMissionId > 0)
        .Select(static data => $"{data.CompletedMainMissionId}:{data.Key}")
        .DefaultIfEmpty("<none>"));

    private OfferTriggers Triggers => Get<OfferTriggers>();

    public PopupBundleManager()
    {
        Active = new ActiveOffers(this);
        Popups = new ProactivePopups(this);
        Requests = new ContextualRequests(this);
        Chapters = new ChapterOffers(this);
        Telemetry = new OfferTelemetry(this);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Trace($"Created. bundleDatas={BundleDatas.Length}, completedTriggers={CompletedTriggers}");
    }

    protected override void OnActivated()
    {
        GameManager.OnAllSaveLoadedCompleted += OnSaveLoaded;
        GameManager.OnGameStart += BeginOffering;
        MainMissionSaveData.OnMainMissionProgressChanged += Active.RestoreActiveBundles;
        RoutineManager.OnWeekPassed += HandleWeekPassed;
        Checkout.OnOfferTaken += EndOffer;
    }

    protected override void OnLateFrameUpdate()
    {
        if (!_isNotificationPending)
            return;

        _isNotificationPending = false;
        NotifyActiveBundlesChangedSafely("DeferredListenerChange");
    }

    protected override void OnDeactivated()
    {
        GameManager.OnAllSaveLoadedCompleted -= OnSaveLoaded;
        GameManager.OnGameStart -= BeginOffering;
        MainMissionSaveData.OnMainMissionProgressChanged -= Active.RestoreActiveBundles;
        RoutineManager.OnWeekPassed -= HandleWeekPassed;
        Checkout.OnOfferTaken -= EndOffer;
    }

    public static PopupBundleSaveData? ResolveSaveData(PopupBundleData data) =>
        SaveHandler.GetWithKey<PopupBundleSaveData>(data.Key)
        ?? data.LegacySaveKeys.Select(SaveHandler.GetWithKey<PopupBundleSaveData>).FirstOrDefault(static save => save is not null);

    /// <summary>It has come, its time is not up, and it is still to be had.</summary>
    public static bool IsBundleActive(PopupBundleData data) =>
        ResolveSaveData(data) is { } save && data.IsRunningSince(save.LastEventTime) && data.IsOnSale();

    /// <summary>Why a trigger should pass it by; null when it should not.</summary>
    public static string? GetBundleSkipReason(PopupBundleData data) => IsBundleActive(data) ? "bundle already active" : null;

    public static bool IsMainMissionRequirementMet(PopupBundleData data) =>
        data.IsChapterUnlocked()
        && (data.RequiredMainMissionId < 1
            || (GameManager.HasCompletedSaveLoad && data.RequiredMainMissionId < MainMissionSaveData.CurrentMissionId));

    /// <summary>Whether the shop may show the row of this offer.</summary>
    public static bool IsBundleAvailableInShop(PopupBundleData data) =>
        ResolveSaveData(data) is { } save
            ? data.TimerGameDataKey.Length == 0 || data.IsRunningSince(save.LastEventTime)
            : data.ContextualPopupAvailableWithoutActivation && IsMainMissionRequirementMet(data);

    /// <param name="from">Where its content flies from, if anywhere.</param>
    public static void GrantPurchaseContent(PopupBundleData data, Transform? from) => IAPHandler.GrantPurchaseRewards(data.Product, from);

    /// <summary>What a login brings comes before an offer that has waited for it.</summary>
    public static bool HasOffer() =>
        Instance is { Triggers.Enabled: true } manager && (manager.Requests.IsHolding || manager.Popups.HasWaiting);

    public static void ShowNextOffer()
    {
        Instance!.Requests.Release();
        Instance.Popups.ShowNext();
    }

    public List<PopupBundleData> GetActiveBundles() => [.. Active.Bundles];

    public PopupBundleData? GetBundleByKey(string? key) => BundleDatas.FirstOrDefault(data => data.MatchesKey(key));

    public PopupBundleData? GetBundleByIAPDataKey(string? key) =>
        BundleDatas.FirstOrDefault(data => data.ProductKey.Equals(key, StringComparison.OrdinalIgnoreCase));

    public PopupBundleFrequencyProfileType GetPopupBundleFrequencyProfile() => GetPopupBundleFrequencyProfileDefinition().Type;

    public PopupBundleFrequencyProfile GetPopupBundleFrequencyProfileDefinition() => Telemetry.AssignedProfile ?? UsualLimits;

    public void RequestContextualBundle(PopupBundleContextualCondition condition, string detail) =>
        Requests.Request(condition, detail, currency: null);

    public void RequestContextualCurrencyBundle(CurrencyType currencyType) =>
        Requests.Request(PopupBundleContextualCondition.CurrencyShortage, $"{currencyType}", currencyType);

    /// <summary>Opens the popup because the player asks for it. That activates nothing and counts towards no limit.</summary>
    public bool OpenBundlePopupForButton(string key) => GetBundleByKey(key) is { } data && OpenBundlePopup(data);

    /// <param name="force">Opens it even if it is open already.</param>
    public bool OpenBundlePopup(PopupBundleData data, bool force = false)
    {
        Trace($"OpenBundlePopup start. bundleKey={data.Key}, popupViewPath={data.PopupViewPath}, "
            + $"registeredButton={Active.FindButton(data) is not null}");
        if (!force && PopupBundleView.IsOpenFor(data))
        {
            Trace($"OpenBundlePopup skipped because popup is already open. bundleKey={data.Key}");
            return false;
        }

        var path = PopupBundleView.ResolvePopupViewPath(data);
        if (InstantiatePopup(data, path, force) is not { } popup)
        {
            Trace($"OpenBundlePopup opened nothing. bundleKey={data.Key}, popupViewPath={path}");
            return false;
        }

        Popups.Drop(queued => queued.MatchesKey(data.Key));
        var view = popup.Find<PopupBundleView>();
        view?.OpenForBundle(data.Key);
        Trace(view is null
            ? $"OpenBundlePopup opened object without PopupBundleView. bundleKey={data.Key}, objectName={popup.Name}"
            : $"OpenBundlePopup opened PopupBundleView. bundleKey={data.Key}, view={popup.Name}");
        return true;
    }

    /// <summary>The player has closed an offer's popup without taking it.</summary>
    public void TrackContextualPopupDismissed(string bundleKey)
    {
        Mission3Funnel.MarkClosed(bundleKey);
        if (GetBundleByKey(bundleKey) is { } data)
            Telemetry.TrackDismissed(data);
    }

    public void OfferForAbsence() => Triggers.OfferForAbsence();

    public void RefreshChapterBundlePopups() => Chapters.RefreshChapterBundlePopups();

    public void NotifyActiveBundlesChanged() => NotifyActiveBundlesChangedSafely("<none>");

    /// <summary>Now, in Unix milliseconds: by the game clock, or by the device's until that runs.</summary>
    internal static long ResolveProactivePopupTimestamp() =>
        GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.LocalTimeTick : GameTimeUtlity.ToTimeStamp(Time.UtcNow);

    internal void NotifyActiveBundlesChangedSafely(string source)
    {
        if (_isNotifying) // a listener has changed them again: the others hear of it after the frame
        {
            _isNotificationPending = true;
            return;
        }

        if (OnActiveBundlesChanged is null)
            Trace($"OnActiveBundlesChanged has no listeners. source={source}");
        _isNotifying = true;
        OnActiveBundlesChanged.InvokeEach(static listener => listener(), (listener, failure) =>
            WarnOfListener($"OnActiveBundlesChanged listener failed. source={source}", listener, failure));
        _isNotifying = false;
    }

    internal void Trace(string line)
    {
        if (EnableDebugLogs)
            Log.Info("[PopupBundleManager] " + line);
    }

    private static void WarnOfListener(string what, Delegate listener, Exception failure) => Log.Warning(
        $"[PopupBundleManager] {what}, listener={listener.Method.DeclaringType?.Name}.{listener.Method.Name}, error={failure.Message}");

    /// <summary>For a step whose failure must not stop the steps after it.</summary>
    private static void TryStep(Action step, string warning)
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            Log.Warning(warning + failure.Message);
        }
    }

    /// <summary>An offer with a popup of its own opens it through its button, once it has one.</summary>
    private SceneObject? InstantiatePopup(PopupBundleData data, string path, bool force)
    {
        if (!force && path == data.PopupViewPath && Active.FindButton(data) is { } button)
        {
            Trace($"OpenBundlePopup using registered button. bundleKey={data.Key}");
            return button.OpenPopUpViewAndReturn();
        }

        Trace($"OpenBundlePopup loaded {path}. layer={data.PopupViewLayer}, fadeOtherUIs={data.FadeOtherUIs}");
        var popup = UIController.PopupUI(Template.Named(path), data.PopupViewLayer, data.FadeOtherUIs);
        Trace($"OpenBundlePopup UIController returned {popup?.Name ?? "null"}. bundleKey={data.Key}");
        return popup;
    }

    /// <summary>Wherever its row was taken, in its popup or in the shop.</summary>
    private void EndOffer(IAPData row)
    {
        if (GetBundleByIAPDataKey(row.Key) is not { } data)
            return;

        OnBundlePurchasedSuccess.InvokeEach(listener => listener(data.Key), (listener, failure) =>
            WarnOfListener($"OnBundlePurchasedSuccess listener failed. bundleKey={data.Key}", listener, failure));
        if (!data.IsOnSale() && ResolveSaveData(data) is { } save)
        {
            save.LastEventTime = 0; // or the week's offer, taken on a Sunday, would keep out the next one
            SaveHandler.Set(save);
        }

        Active.RestoreActiveBundles();
    }

    private void OnSaveLoaded()
    {
        Popups.Drop(static _ => true);
        Trace($"OnSaveLoaded. bundleDatas={BundleDatas.Length}, completedTriggers={CompletedTriggers}");
        Active.BackfillMenuButtonStartTimes();
        Mission3Funnel.Restore();
        Active.RestoreActiveBundles();
        Triggers.NoteLogin();
    }

    // The manager listens itself: a week that passed while nobody played is announced before the triggers are on.
    private void HandleWeekPassed() =>
        TryStep(Triggers.OfferForWeek, "[PopupBundleManager] Failed to refresh weekly bundles. error=");

    // Not at the load: the experiment keeps its assignment in the party, which a new save has only now.
    private void BeginOffering() => BeginOfferingAsync().Forget();

    private async Task BeginOfferingAsync()
    {
        await Telemetry.InitializePopupBundleFrequencyProfileAsync();
        if (!this.Exists())
            return;

        Triggers.Enabled = true;
        RefreshChapterBundlePopups();
        TryStep(Triggers.OfferForLogin, "[PopupBundleManager] Failed to evaluate login bundles after save load. error=");
        TryStep(Triggers.BackfillCompletedMainMissionBundles,
            "[PopupBundleManager] Failed to backfill completed main-mission bundles after save load. error=");
        Triggers.TryEvaluateMissionNearComplete();
    }

    [Template(nameof(PopupBundleManager))]
    private static void Build(SceneObject root)
    {
        var manager = root.Add(new PopupBundleManager { EnableDebugLogs = Log.IsVerbose });
        root.Add(new OfferTriggers { Manager = manager, Enabled = false });
        root.Add(new MainMission3PopupBundleTelemetry { Manager = manager });
        root.Add<DailyRounds>();
    }
}
