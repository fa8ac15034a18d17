/*
 * Sends analytics events for entering, dying and reviving in boss areas, with the area key and,
 * for entries and deaths, a number in the event name. No counter is kept here: SendNext offers the
 * numbered names in order and lets the analytics handler's record of sent names decide which is
 * next. Revival has a single unnumbered name and skips that search.
 */
using Velmoor.Game.Analytics;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>Tells analytics of an account's first entries, deaths and revival in each area that has a boss.</summary>
public static class BossRoomTelemetry
{
    public const int MaxTrackedEnterCount = 3;
    public const int MaxTrackedGameOverCount = 3;
    private const string EnterEventPrefix = "BossRoomEnter";
    private const string GameOverEventPrefix = "BossRoomGameOver";
    private const string FirstReviveEventPrefix = "FirstBossRoomRevive";

    /// <summary>
    /// The boss key only decides whether an area is tracked; it never becomes part of an event
    /// name.
    /// </summary>
    public static bool ShouldTrack(string areaKey, string bossKey) =>
        !string.IsNullOrWhiteSpace(areaKey) && !string.IsNullOrWhiteSpace(bossKey);

    public static void TrackEntered(string areaKey, string bossKey) => SendNext(areaKey, bossKey, MaxTrackedEnterCount, GetEnterEventName);

    public static void TrackGameOver(string areaKey, string bossKey) =>
        SendNext(areaKey, bossKey, MaxTrackedGameOverCount, GetGameOverEventName);

    public static void TrackRevived(string areaKey, string bossKey)
    {
        // This check also keeps a blank area key from reaching Name, which would throw.
        if (ShouldTrack(areaKey, bossKey))
            GameAnalyticEventHandler.SendDesignEvent(GetFirstReviveEventName(areaKey));
    }

    /// <summary>
    /// Counts run from 1 to the maximum; area "X" with count 2 gives BossRoomEnter:X:2.
    /// </summary>
    public static string GetEnterEventName(string areaKey, int enterCount) => enterCount is < 1 or > MaxTrackedEnterCount
        ? throw new ArgumentOutOfRangeException(nameof(enterCount))
        : $"{Name(EnterEventPrefix, areaKey)}:{enterCount}";

    public static string GetGameOverEventName(string areaKey, int gameOverCount) => gameOverCount is < 1 or > MaxTrackedGameOverCount
        ? throw new ArgumentOutOfRangeException(nameof(gameOverCount))
        : $"{Name(GameOverEventPrefix, areaKey)}:{gameOverCount}";

    public static string GetFirstReviveEventName(string areaKey) => Name(FirstReviveEventPrefix, areaKey);

    private static string Name(string prefix, string areaKey) =>
        string.IsNullOrWhiteSpace(areaKey) ? throw new ArgumentException("Area key cannot be empty.", nameof(areaKey)) : $"{prefix}:{areaKey}";

    /// <summary>Each name is sent once for an account, so the first one that is new is this visit's number.</summary>
    private static void SendNext(string areaKey, string bossKey, int most, Func<string, int, string> nameOf)
    {
        if (!ShouldTrack(areaKey, bossKey))
            return;

        for (var count = 1; count <= most; count++)
        {
            // On a third entry, names 1 and 2 come back as already recorded and 3 is sent. Any
            // other result, even one that is not a success, ends the search, so no later number is
            // used in its place. Once all are recorded, the loop runs out and nothing is sent.
            if (GameAnalyticEventHandler.TrySendDesignEvent(nameOf(areaKey, count)) != DesignEventSendResult.AlreadyRecorded)
                return;
        }
    }
}
