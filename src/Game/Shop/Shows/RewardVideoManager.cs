/*
 * Plays rewarded shows through the ad service, one at a time, and answers whoever asked. A request
 * is answered at once, started, or parked until the service reports that it is ready. Once started
 * it sits in _current, and the service's events only set flags on it or lead to
 * CompleteCurrentAdRequest, which clears _current, lifts cover and pause and runs the callback.
 * Waiting routines carry their own request along, so one that outlives its show changes nothing.
 * Attach must come before Initialize, and Detach undoes it on failure and teardown.
 */
using Velmoor.Game.Analytics;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Ads;
using Velmoor.Services.Reports;

namespace Velmoor.Game.Shop.Shows;

/// <summary>
/// The one way to play a show for a reward. Every request hears exactly one of its two callbacks, after cover and pause are
/// lifted, and perhaps before the call returns.
/// </summary>
public sealed class RewardVideoManager : Component
{
    private const float LateRewardSeconds = 0.4f; // the reward may be told shortly after the close
    private const float OpenTimeoutSeconds = 10f;

    /// <summary>
    /// Each thread has its own slot. Only the thread that ran OnCreated sees the manager; on
    /// another one Instance is null and Show fails.
    /// </summary>
    [ThreadStatic] private static RewardVideoManager? _instance;

    private IRewardedAds? _ads; // null until it was asked to start, and after that has failed
    /// <summary>
    /// Set by the service's event, not by the return of Initialize. Requests made in between are
    /// parked.
    /// </summary>
    private bool _isInitialized;
    /// <summary>
    /// Kept after a request ends, so events that come late are reported under the last placement.
    /// </summary>
    private string _currentAdPlacement = "Unknown";
    /// <summary>
    /// Both the busy mark and the token that CompleteCurrentAdRequest compares with.
    /// </summary>
    private Request? _current;
    private Request? _parked; // waits for the service to start
    private Routine? _timeout;

    public static RewardVideoManager? Instance => _instance.OrNull();

    public bool IsShowingAd => _current is { IsShowing: true };

    /// <summary>Blank takes the key from the service's own settings.</summary>
    public string AppKey { get; set; } = "";
    public float SdkInitializationTimeoutSeconds { get; set; } = 10f;

    protected override void OnCreated()
    {
        if (Instance is null)
            _instance = this;
        else
            Log.Error("RewardVideoHandler is already initialized.");
    }

    protected override void OnStarted() => EnsureSdkInitialized();

    protected override void OnAppPause(bool paused) => Try(() => _ads?.SetAppPaused(paused));

    protected override void OnTeardown()
    {
        // A second manager never took the slot, so its teardown must not empty it.
        if (_instance == this)
            _instance = null;
        // The slot is already empty and the service let go before the callbacks run: one that
        // calls Show again fails at once instead of starting something on a dying manager.
        Detach();
        FailPendingRewardRequest();
        FailCurrentAdRequest();
    }

    /// <summary>Asks for a show wherever one is: without a manager it fails.</summary>
    public static void Show(string placement, Action onReward, Action onFailed)
    {
        if (Instance is { } manager)
            manager.ShowRewardVideo(placement, onReward, onFailed);
        else
            onFailed();
    }

    public void ShowRewardVideo(string placement, Action? onReward, Action? onFailed)
    {
        var request = new Request(placement, onReward, onFailed);
        // The order decides: a running show refuses the newcomer even with a golden ticket, and
        // the ticket pays without touching the service.
        if (_current is not null)
            onFailed?.Invoke();
        else if (Checkout.HasGoldenTicket)
            onReward?.Invoke();
        else if (_isInitialized)
            StartShowRewardVideo(request);
        else
            Park(request);
    }

    public void FailCurrentAdRequest() => CompleteCurrentAdRequest(_current, grantReward: false);

    private void Park(Request request)
    {
        // Only one request can wait. The newest takes the place, and the older one fails at the
        // end, when the fields are settled.
        var replaced = _parked;
        _parked = request;
        Log.Warning("[RewardVideoManager] SDK not initialized yet. Reward video will start as soon as initialization is complete.");
        EnsureSdkInitialized();
        // EnsureSdkInitialized may already have started or failed the request, and then no timeout
        // is needed. A running timeout is kept: with 10 seconds, a request that replaces another
        // after 7 has 3 left.
        if (_parked is not null)
            _timeout ??= Start(IESdkInitializationTimeout());
        replaced?.OnFailed?.Invoke();
    }

    private IEnumerator<Wait> IESdkInitializationTimeout()
    {
        yield return Wait.RealSeconds(SdkInitializationTimeoutSeconds);
        Log.Warning("[RewardVideoManager] Rewarded video SDK initialization timed out.");
        // Forgotten first, so that Unpark doesn't stop the routine it is called from. The service
        // stays attached and may still become ready for later requests.
        _timeout = null;
        FailPendingRewardRequest();
    }

    private void FailPendingRewardRequest() => Unpark()?.OnFailed?.Invoke();

    /// <summary>
    /// Empties the fields before the caller runs any callback, so a request made from there can
    /// park afresh.
    /// </summary>
    private Request? Unpark()
    {
        var parked = _parked;
        _timeout?.Stop();
        (_parked, _timeout) = (null, null);
        return parked;
    }

    private void EnsureSdkInitialized()
    {
        // Already started or starting. After a failure Detach has set this to null again, so the
        // next parked request makes another attempt.
        if (_ads is not null)
            return;

        var ads = HostedServices.Ads;
        var key = string.IsNullOrWhiteSpace(AppKey) ? ads.AppKey : AppKey;
        if (string.IsNullOrWhiteSpace(key))
        {
            Log.Error("[RewardVideoManager] The rewarded video service cannot be initialized: the app key is missing.");
            FailPendingRewardRequest();
            return;
        }

        Log.Info("[RewardVideoManager] Initializing rewarded video SDK...");
        // Listening comes first, or an event raised inside Initialize would be missed.
        Attach(ads);
        if (Try(() => ads.Initialize(key)))
            return;
        Detach();
        FailPendingRewardRequest();
    }

    private void Attach(IRewardedAds ads)
    {
        _ads = ads;
        ads.OnInitialized += SdkInitializationCompletedEvent;
        ads.OnAvailable += RewardedVideoOnAdAvailable;
        ads.OnOpened += RewardedVideoOnAdOpenedEvent;
        ads.OnClicked += RewardedVideoOnAdClickedEvent;
        ads.OnRewarded += RewardedVideoOnAdRewardedEvent;
        ads.OnShowFailed += RewardedVideoOnAdShowFailedEvent;
        ads.OnClosed += RewardedVideoOnAdClosedEvent;
    }

    /// <summary>
    /// Must mirror Attach line for line, or the service would go on calling a manager that is gone.
    /// </summary>
    private void Detach()
    {
        if (_ads is not { } ads)
            return;

        ads.OnInitialized -= SdkInitializationCompletedEvent;
        ads.OnAvailable -= RewardedVideoOnAdAvailable;
        ads.OnOpened -= RewardedVideoOnAdOpenedEvent;
        ads.OnClicked -= RewardedVideoOnAdClickedEvent;
        ads.OnRewarded -= RewardedVideoOnAdRewardedEvent;
        ads.OnShowFailed -= RewardedVideoOnAdShowFailedEvent;
        ads.OnClosed -= RewardedVideoOnAdClosedEvent;
        Try(() => ads.PausesGame = false);
        _ads = null;
    }

    private void SdkInitializationCompletedEvent()
    {
        Log.Info("[RewardVideoManager] SDK initialization completed.");
        // From here on nothing is parked any more, and before it nothing could be shown, so the
        // parked request finds no other running.
        _isInitialized = true;
        _ads!.TestIntegration();
        if (Unpark() is { } request)
            StartShowRewardVideo(request);
    }

    private void StartShowRewardVideo(Request request)
    {
        (_current, _currentAdPlacement) = (request, request.Placement);
        Report(AdAction.Request);
        // Stays false when the service throws, which then counts as having no show.
        var isAvailable = false;
        Try(() => isAvailable = _ads!.IsAvailable);
        Log.Info($"ShowRewardVideo isRewardedVideoAvailable={isAvailable}");
        if (!isAvailable || !Try(() => Present(request)))
            CompleteCurrentAdRequest(request, grantReward: false);
    }

    private void Present(Request request)
    {
        // Set before cover and pause, so that an exception further down still has them lifted by
        // CompleteCurrentAdRequest.
        request.IsShowing = true;
        UIController.ShowGeneralBlackScreen(true);
        UIPauseManager.AcquirePause(this); // nobody fights under the cover, before and after the show either
        _ads!.PausesGame = true;
        _ads.Show(request.Placement);
        Start(FailUnlessOpened(request));
    }

    /// <summary>A service that takes the request and then says nothing would leave the game paused under its cover.</summary>
    private IEnumerator<Wait> FailUnlessOpened(Request request)
    {
        yield return Wait.RealSeconds(OpenTimeoutSeconds);
        // Only the opening is timed: a show that opens after 3 seconds may run for 30. If the
        // request has ended meanwhile, the call does nothing.
        if (!request.HasOpened)
            CompleteCurrentAdRequest(request, grantReward: false);
    }

    private void RewardedVideoOnAdOpenedEvent()
    {
        _current?.HasOpened = true;
        Report(AdAction.Show);
    }

    private void RewardedVideoOnAdRewardedEvent(string placement)
    {
        Log.Info("RewardedVideoOnAdRewardedEvent");
        // Only noted here; IEWaitAdClose pays.
        if (_current is { HasOpened: true } request && request.Placement == placement) // else it is a late one of an earlier show
            request.IsRewarded = true;
        Report(AdAction.RewardReceived);
    }

    private void RewardedVideoOnAdShowFailedEvent(string error)
    {
        Log.Error($"[RewardVideoManager] Rewarded ad show failed for placement '{_currentAdPlacement}': {error}");
        Report(AdAction.FailedShow);
        FailCurrentAdRequest();
    }

    private void RewardedVideoOnAdClosedEvent()
    {
        Log.Info("RewardedVideoOnAdClosedEvent");
        if (_current is { HasOpened: true } request)
            Start(IEWaitAdClose(request));
    }

    private IEnumerator<Wait> IEWaitAdClose(Request request)
    {
        Log.Info("IEWaitAdClose");
        // Cover and pause stay on meanwhile. IsRewarded is read after the wait, so a reward told
        // 0.3 seconds after the close still counts.
        yield return Wait.RealSeconds(LateRewardSeconds);
        Log.Info("IEWaitAdClose continue");
        CompleteCurrentAdRequest(request, request.IsRewarded);
    }

    private void CompleteCurrentAdRequest(Request? request, bool grantReward)
    {
        // Compared by identity, so only the first ending counts. A second close, or the open
        // timeout of an earlier request while another is running, stops here.
        if (request is null || request != _current)
            return;

        _current = null; // before the callback, which may ask for the next show
        // A request that found no show available never raised the cover or took the pause, and has
        // nothing to give back.
        if (request.IsShowing)
        {
            UIController.ShowGeneralBlackScreen(false);
            UIPauseManager.ReleasePause(this);
            Try(() => _ads?.PausesGame = false);
        }

        (grantReward ? request.OnReward : request.OnFailed)?.Invoke();
    }

    /// <summary>
    /// Can come before any request has started, and then goes out with the placement "Unknown".
    /// </summary>
    private void RewardedVideoOnAdAvailable() => Report(AdAction.Loaded);

    private void RewardedVideoOnAdClickedEvent(string placement) => Report(AdAction.Clicked);

    private void Report(AdAction action) =>
        GameAnalyticEventHandler.SendAdEvent(action, AdType.RewardedVideo, _ads!.NetworkName, _currentAdPlacement);

    /// <summary>Whatever the service throws, the caller still gets an answer.</summary>
    private bool Try(Action call)
    {
        try
        {
            call();
            return true;
        }
        catch (Exception failure)
        {
            Log.Exception(failure, this);
            return false;
        }
    }

    /// <summary>
    /// A class and not a record, so that two requests with equal contents still differ in the check
    /// of CompleteCurrentAdRequest.
    /// </summary>
    private sealed class Request(string placement, Action? onReward, Action? onFailed)
    {
        public string Placement => placement;
        public Action? OnReward => onReward;
        public Action? OnFailed => onFailed;
        public bool IsShowing { get; set; }
        public bool HasOpened { get; set; }
        public bool IsRewarded { get; set; }
    }
}
