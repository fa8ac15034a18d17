using Velmoor.Game.Clock;
using Velmoor.Services.Database;

namespace Velmoor.Game.Shop.Passes;

/// <summary>
/// The operators' switches of the passes: one for all, and one for each pass and month. What is missing or can't be read
/// leaves a switch as it was last confirmed, also over a restart. Until then everything is on.
/// </summary>
public static class BattlePassFeatureGate
{
    private const string FeatureFlagsNodeName = "FeatureFlags";

    [ThreadStatic] private static PassSwitches? _switches;
    [ThreadStatic] private static IDisposable? _listener;
    [ThreadStatic] private static int _monitoringGeneration;
    [ThreadStatic] private static int _lastObservedMonth;

    /// <summary>A pass was switched on or off, by the operators or by a new month. Hears whether any is on.</summary>
    [field: ThreadStatic]
    public static event Action<bool>? OnAvailabilityChanged;

    public static bool IsEnabled => Switches.IsOn;

    private static PassSwitches Switches => _switches ??= new PassSwitches();

    public static bool IsEnabledForPass(string? passKey) => IsEnabledForPass(passKey, BattlePassManager.GetTargetMonth());

    public static bool IsEnabledForPass(string? passKey, int month) =>
        IsEnabled && Switches.IsOnFor(BattlePassManager.NormalizePassKey(passKey).Trim(), month);

    public static bool IsAnyPassEnabled() => PassSwitches.SupportedPassKeys.Any(IsEnabledForPass);

    public static void StartMonitoring(DatabaseReference serverSettingsRoot)
    {
        StopMonitoring();
        var generation = _monitoringGeneration;
        _listener = GameHost.Current.Own(serverSettingsRoot.Child(FeatureFlagsNodeName).Listen(
            flags => MainThreadQueue.Post(() => ApplyConfirmedValues(flags, generation)),
            static error => Log.Warning($"[BattlePassFeatureGate] Firebase listener error. Keeping the last confirmed value. {error.Message}")));
        _lastObservedMonth = BattlePassManager.GetTargetMonth();
        GameTimerManager.OnTicked += FollowMonth;
    }

    public static void StopMonitoring()
    {
        _monitoringGeneration++; // what is on its way still is dropped
        _listener?.Dispose();
        _listener = null;
        GameTimerManager.OnTicked -= FollowMonth;
    }

    private static void ApplyConfirmedValues(DatabaseSnapshot flags, int generation)
    {
        if (generation != _monitoringGeneration)
            return;

        var before = CaptureEffectivePassValues(BattlePassManager.GetTargetMonth());
        Switches.Confirm(flags);
        NotifyIfPassAvailabilityChanged(before);
    }

    private static void FollowMonth()
    {
        if (BattlePassManager.GetTargetMonth() == _lastObservedMonth)
            return;

        var before = CaptureEffectivePassValues(_lastObservedMonth);
        _lastObservedMonth = BattlePassManager.GetTargetMonth();
        NotifyIfPassAvailabilityChanged(before);
    }

    private static bool[] CaptureEffectivePassValues(int month) => [.. PassSwitches.SupportedPassKeys.Select(key => IsEnabledForPass(key, month))];

    private static void NotifyIfPassAvailabilityChanged(bool[] before)
    {
        var month = BattlePassManager.GetTargetMonth();
        if (before.SequenceEqual(CaptureEffectivePassValues(month)))
            return;

        Log.Info($"[BattlePassFeatureGate] One or more Battle Pass availability values changed for month {month:D2}.");
        OnAvailabilityChanged?.Invoke(IsAnyPassEnabled());
    }
}
