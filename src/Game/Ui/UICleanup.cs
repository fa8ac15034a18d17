using Velmoor.Engine.Assets;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>
/// Gives memory back at moments when nobody minds: some time after the player's last touch, behind the black screen, or
/// just before the next popup. Requests that come close together are served as one.
/// </summary>
public sealed class UICleanup : Singleton
{
    private const float HeavyDelay = 0.1f;
    private const float LightDelay = 1f;
    private const float DelayAfterUnload = 0.2f;
    private const float LeastInterval = 0.75f;
    private const float IdleSeconds = 1.5f;

    private UICleanupPolicy _afterClose; // left by closed screens, not asked for yet
    private UICleanupPolicy _queued;
    private float _delay;
    private Routine? _work;
    private Task? _unload;
    private bool _isAreaChanging;
    private float _lastInteraction;
    private float _lastEnd = float.NegativeInfinity;

    private static UICleanup? Instance => Newest<UICleanup>();

    public static void RequestCleanup(UICleanupPolicy policy)
    {
        if (policy == UICleanupPolicy.Light)
            RequestGarbageCollection();
        else if (policy == UICleanupPolicy.Heavy)
            RequestHeavyCleanup();
    }

    public static void RequestGarbageCollection() => Request(UICleanupPolicy.Light, LightDelay);

    public static void RequestHeavyCleanup() => Request(UICleanupPolicy.Heavy, HeavyDelay);

    /// <summary>Without the delay that lets several requests become one.</summary>
    public static void RequestCleanupDuringClose(UICleanupPolicy policy)
    {
        if (policy is UICleanupPolicy.Light or UICleanupPolicy.Heavy)
            Request(policy, delay: 0f);
    }

    /// <summary>In this very call.</summary>
    public static void RequestCleanupBeforeClose(UICleanupPolicy policy)
    {
        if (policy != UICleanupPolicy.Heavy || Instance is { _isAreaChanging: true })
            return;
        var unload = Assets.UnloadUnusedAsync();
        CollectGarbage();
        if (Instance is not { } cleanup)
            return;
        cleanup._unload = unload;
        cleanup._lastEnd = Time.UnscaledNow;
    }

    /// <summary>Remembers what a closed screen leaves behind until the player rests.</summary>
    public static void MarkCloseCleanupPending(UICleanupPolicy policy)
    {
        if (policy is UICleanupPolicy.None or UICleanupPolicy.Auto)
            return;
        if (Instance is not { } cleanup)
        {
            RequestCleanup(policy);
            return;
        }

        cleanup._afterClose = (UICleanupPolicy)Math.Max((int)cleanup._afterClose, (int)policy);
        StampInteraction();
    }

    public static void FlushPendingCloseCleanup()
    {
        if (Instance is not { } cleanup)
            return;
        var policy = cleanup._afterClose;
        cleanup._afterClose = UICleanupPolicy.None;
        RequestCleanup(policy);
    }

    public static void ClearPendingCloseCleanup() => Instance?._afterClose = UICleanupPolicy.None;

    /// <summary>An area change cleans up by itself: nothing else does until it has ended.</summary>
    /// <returns>What is being unloaded at this moment, to be waited for.</returns>
    public static Task? BeginControlledAreaTransitionCleanup()
    {
        if (Instance is not { } cleanup)
            return null;
        cleanup._isAreaChanging = true;
        cleanup._afterClose = cleanup._queued = UICleanupPolicy.None;
        cleanup._work?.Stop();
        var unload = cleanup._unload;
        cleanup._unload = null;
        return unload;
    }

    public static void EndControlledAreaTransitionCleanup()
    {
        if (Instance is not { } cleanup)
            return;
        cleanup._isAreaChanging = false;
        cleanup._lastEnd = Time.UnscaledNow;
    }

    internal static void StampInteraction() => Instance?._lastInteraction = Time.UnscaledNow;

    internal static void FlushBeforePopup()
    {
        if (Instance is not { _afterClose: UICleanupPolicy.Heavy })
            return;
        Log.Info("Flushing pending heavy cleanup before opening another popup.");
        FlushPendingCloseCleanup();
    }

    /// <summary>What a screen should leave behind, by the number and weight of its parts.</summary>
    public static UICleanupPolicy GetAutoCleanupPolicy(SceneObject screen)
    {
        var things = screen.FindAllInChildren<Box>(includeInactive: true).Count;
        var graphics = screen.FindAllInChildren<Graphic>(includeInactive: true).Count;
        var pictures = screen.FindAllInChildren<Image>(includeInactive: true).Count(static image => image.Sprite is CameraSprite);
        var groups = screen.FindAllInChildren<LayoutGroup>(includeInactive: true).Count;
        var scrolls = screen.FindAllInChildren<ScrollView>(includeInactive: true).Count;
        return GetAutoCleanupPolicy(things, graphics, pictures, groups, scrolls);
    }

    public static UICleanupPolicy GetAutoCleanupPolicy(int things, int graphics, int pictures, int groups, int scrolls)
    {
        var score = things + graphics + 4 * pictures + 3 * groups + 12 * scrolls;
        if (pictures > 5 || things > 219 || score > 259 || (scrolls > 0 && (graphics > 79 || things > 139)))
            return UICleanupPolicy.Heavy;
        return pictures > 1 || things > 89 || score > 119 || (scrolls > 0 && (graphics > 29 || things > 59))
            ? UICleanupPolicy.Light
            : UICleanupPolicy.None;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        StampInteraction();
    }

    protected override void OnFrameUpdate()
    {
        if (Controls.TouchCount > 0 || Controls.Mouse.IsHeld(1) || Controls.Mouse.IsHeld(2))
            StampInteraction();
        if (_afterClose == UICleanupPolicy.Heavy
            && Time.UnscaledNow - _lastInteraction >= IdleSeconds
            && _work is not { IsRunning: true }
            && TimeScale.Current > 0f
            && !UIController.HasOpenPopup()
            && !UIController.IsScreenCovered)
        {
            FlushPendingCloseCleanup();
        }
    }

    private static void Request(UICleanupPolicy policy, float delay)
    {
        if (Instance is { } cleanup)
            cleanup.Queue(policy, delay);
        else
            CleanUpAtOnce(policy);
    }

    private static void CleanUpAtOnce(UICleanupPolicy policy)
    {
        if (policy == UICleanupPolicy.Heavy)
            Assets.UnloadUnusedAsync().Forget();
        CollectGarbage();
    }

    private static void CollectGarbage() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);

    private void Queue(UICleanupPolicy policy, float delay)
    {
        if (_isAreaChanging)
            return;
        _delay = _queued == UICleanupPolicy.None ? delay : MathF.Min(delay, _delay);
        _queued = (UICleanupPolicy)Math.Max((int)_queued, (int)policy);
        if (_work is not { IsRunning: true })
            _work = Start(Work());
    }

    private IEnumerator<Wait> Work()
    {
        while (_queued != UICleanupPolicy.None)
        {
            var rest = _lastEnd + LeastInterval - Time.UnscaledNow;
            if (rest > 0f)
                yield return Wait.RealSeconds(rest);
            if (_delay > 0f)
                yield return Wait.RealSeconds(_delay);

            var policy = _queued; // with what has joined meanwhile
            _queued = UICleanupPolicy.None;
            if (policy == UICleanupPolicy.Heavy)
            {
                _unload = Assets.UnloadUnusedAsync();
                yield return Wait.For(_unload);
                _unload = null;
                yield return Wait.RealSeconds(DelayAfterUnload);
            }

            CollectGarbage();
            _lastEnd = Time.UnscaledNow;
        }
    }
}
