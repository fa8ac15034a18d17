using Velmoor.Game.Shop.Offers.Records;

namespace Velmoor.Game.Shop.Offers;

public enum PopupBundleFrequencyProfileType
{
    ControlCurrent = 0,
    ReducedFrequency = 1,
    AggressiveFrequency = 2,
}

/// <summary>How often offers may pop up unasked.</summary>
public sealed record PopupBundleFrequencyProfile(
    PopupBundleFrequencyProfileType Type, string VariantId, int SessionLimit, int DailyLimit, int GlobalCooldownHours, int PerBundleCooldownHours)
{
    /// <summary>Why an offer may not pop up now; null when it may.</summary>
    public string? GetProactivePopupBlockReason(PopupBundleThrottleSaveData save, string bundleKey, long timestamp, int sessionPopupCount)
    {
        var day = PopupBundleThrottleSaveData.GetUtcDayKey(timestamp);
        var lastOfThis = save.GetLastBundlePopupTime(bundleKey);
        if (timestamp < 1)
            return "invalid timestamp";
        if (sessionPopupCount >= Math.Max(1, SessionLimit))
            return "session limit reached";
        if (day < save.DailyUtcDayKey || timestamp < save.LastGlobalPopupTime || timestamp < lastOfThis)
            return "clock is earlier than saved throttle state";
        if (!HasCooldownElapsed(timestamp, save.LastGlobalPopupTime, GlobalCooldownHours))
            return "global cooldown active";
        if (save.CountOn(day) >= Math.Max(1, DailyLimit))
            return "daily limit reached";
        return HasCooldownElapsed(timestamp, lastOfThis, PerBundleCooldownHours) ? null : "bundle cooldown active";
    }

    private static bool HasCooldownElapsed(long timestamp, long previous, int hours) =>
        previous < 1 || timestamp - previous >= hours * TimeSpan.MillisecondsPerHour;
}

/// <summary>The profiles among which the experiment on offers chooses, and what it measures.</summary>
public static class PopupBundleFrequencyConfig
{
    public const string MetricEligible = "contextual_bundle_eligible";
    public const string MetricQueued = "contextual_bundle_queued";
    public const string MetricBlocked = "contextual_bundle_blocked";
    public const string MetricShown = "contextual_bundle_shown";
    public const string MetricDismissed = "contextual_bundle_dismissed";

    private static readonly IReadOnlyList<PopupBundleFrequencyProfile> Profiles =
    [
        new(PopupBundleFrequencyProfileType.ControlCurrent, "control_current", 1, 2, 6, 24),
        new(PopupBundleFrequencyProfileType.ReducedFrequency, "reduced_frequency", 1, 1, 12, 48),
        new(PopupBundleFrequencyProfileType.AggressiveFrequency, "aggressive_frequency", 2, 3, 3, 12),
    ];

    public static int ProfileCount => Profiles.Count;

    public static bool IsValidProfileValue(int value) => value >= 0 && value < ProfileCount;

    public static PopupBundleFrequencyProfile ResolveProfile(int value) => Profiles[IsValidProfileValue(value) ? value : 0];
}
