using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Offers.Records;

/// <summary>When offers have popped up unasked, so that they stay rare. Times are Unix milliseconds.</summary>
[SavedIn("PopupBundleThrottle")]
public sealed class PopupBundleThrottleSaveData : ISaveDataInstance
{
    public const string GlobalKey = "Global";

    private const long MillisecondsPerDay = 86_400_000;

    [Moment] public long LastGlobalPopupTime;
    [Moment(MomentUnit.Days)] public long DailyUtcDayKey = -1;
    public int DailyPopupCount;

    // The last popup, counted or not
    public string LastContextualBundleKey = "";
    public string LastContextualCondition = "";
    public string LastContextualSource = "";
    [Moment] public long LastContextualPopupTime;

    public List<PopupBundleThrottleHistoryEntry> BundleHistory = [];

    /// <summary>The chapters' offers that have popped up, or were passed by.</summary>
    public List<string> HandledChapterPopupKeys = [];

    public string KEY { get; set; } = GlobalKey;

    /// <summary>The account's record, or a new one that is not stored yet.</summary>
    public static PopupBundleThrottleSaveData GetSave() => SaveHandler.GetWithKey<PopupBundleThrottleSaveData>(GlobalKey) ?? new();

    public static long GetUtcDayKey(long timestamp) => timestamp / MillisecondsPerDay;

    public long GetLastBundlePopupTime(string bundleKey) => FindEntry(bundleKey)?.LastPopupTime ?? 0;

    public int CountOn(long day) => day == DailyUtcDayKey ? DailyPopupCount : 0;

    public void RecordPopup(string bundleKey, long popupTime, PopupBundleContextualCondition condition, string source)
    {
        var day = GetUtcDayKey(popupTime);
        (DailyPopupCount, DailyUtcDayKey) = (CountOn(day) + 1, day);
        LastGlobalPopupTime = popupTime;
        if (FindEntry(bundleKey) is not { } entry)
            BundleHistory.Add(entry = new PopupBundleThrottleHistoryEntry { BundleKey = bundleKey });
        entry.LastPopupTime = popupTime;
        RecordContextualAttribution(bundleKey, popupTime, condition, source);
    }

    public void RecordContextualAttribution(string bundleKey, long popupTime, PopupBundleContextualCondition condition, string source)
    {
        LastContextualBundleKey = bundleKey;
        LastContextualCondition = condition == PopupBundleContextualCondition.None ? "" : $"{condition}";
        LastContextualSource = source;
        LastContextualPopupTime = popupTime;
    }

    /// <summary>Forgets all but the chapters.</summary>
    public void ResetThrottleState()
    {
        (LastGlobalPopupTime, DailyUtcDayKey, DailyPopupCount) = (0, -1, 0);
        RecordContextualAttribution("", 0, PopupBundleContextualCondition.None, "");
        BundleHistory.Clear();
    }

    private PopupBundleThrottleHistoryEntry? FindEntry(string bundleKey) =>
        BundleHistory.Find(entry => entry.BundleKey.Equals(bundleKey, StringComparison.OrdinalIgnoreCase));
}

public sealed class PopupBundleThrottleHistoryEntry
{
    public string BundleKey = "";
    [Moment] public long LastPopupTime;
}
