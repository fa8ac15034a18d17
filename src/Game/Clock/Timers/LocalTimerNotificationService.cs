/*
 * Keeps the device's pending notifications in step with the records of the tracked timers.
 * SyncTrackedTimers goes through the definitions and passes each timer to Sync or Cancel; Sync
 * cancels first and schedules again only if there is still time to wait. What links these calls,
 * also from one run of the game to the next, is the notification id: Schedule stores it in the
 * preferences under the timer's key, and Cancel reads it back and deletes it.
 */
using Velmoor.Engine.Storage;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Notifications;

namespace Velmoor.Game.Clock.Timers;

/// <summary>Has the device tell the player when one of the shop's free things is ready again.</summary>
public static class LocalTimerNotificationService
{
    private const string AndroidScheduleIdKeyPrefix = "LocalTimerNotification.Android.";
    private const string NotificationTitleTerm = "Notifications/TimerReadyTitle";
    private const string NotificationBodyTerm = "Notifications/TimerReadyBody";

    private static readonly NotificationChannel Channel = new("game-timer-ready", "Game Timers", "Notifications for ready game timers", Importance: 3);

    /// <summary>By timer, the term of what comes back.</summary>
    [SharedByAllGames]
    private static readonly Dictionary<string, string> Definitions = new()
    {
        ["CommonChest"] = "ShopRelated/ShopView_ChestCheap_Title",
        ["EpicChest"] = "ShopRelated/ShopView_ChestGreat_Title",
        ["CommonSkillBook"] = "ShopRelated/ShopView_CommonSkillBook_Title",
        ["MagicSkillBook"] = "ShopRelated/ShopView_MagicSkillBook_Title",
    };

    /// <summary>Once the account is loaded: other devices may have changed its timers.</summary>
    public static void SyncTrackedTimers()
    {
        foreach (var key in Definitions.Keys)
        {
            // No record means that the timer is full, so whatever was announced for it is out of
            // date.
            if (SaveHandler.GetWithKey<GameTimerSaveData>(key) is { } timer)
                Sync(timer);
            else
                Cancel(key);
        }
    }

    /// <summary>Announces the end of a countdown, or nothing when there is none.</summary>
    public static void Sync(GameTimerSaveData timer)
    {
        // Has to come first: Schedule overwrites the stored id, and the earlier notification could
        // then no longer be cancelled and would appear as well.
        Cancel(timer.KEY);
        if (Definitions.TryGetValue(timer.KEY, out var itemNameTerm) && TryGetRemainingSeconds(timer, out var seconds))
            Schedule(timer.KEY, itemNameTerm, seconds);
    }

    public static void Cancel(string key)
    {
        var id = Preferences.GetInt(AndroidScheduleIdKeyPrefix + key);
        if (id == 0) // the device counts from 1
            return;

        HostedServices.Notifications.CancelScheduled(id);
        HostedServices.Notifications.CancelShown(id);
        Preferences.Delete(AndroidScheduleIdKeyPrefix + key);
        Preferences.Save();
    }

    /// <returns>False while a use is ready: then there is nothing to announce.</returns>
    private static bool TryGetRemainingSeconds(GameTimerSaveData timer, out long remainingSeconds)
    {
        remainingSeconds = 0;
        // The result stays 0 if a use is left, the tables are not loaded, the row is missing or
        // the cycle is already over.
        if (timer.CountRemain <= 0 && GameDataManager.IsInitialized)
            remainingSeconds = GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(timer.KEY)?.GetRemainingTime(timer.SavedTime) ?? 0;
        return remainingSeconds > 0;
    }

    private static void Schedule(string key, string itemNameTerm, long remainingSeconds)
    {
        // Android shows nothing for a channel it doesn't know, so the channel is registered before
        // a notification names it.
        InitializePlatform();
        // Translated now and handed over as finished text, so a change of language reaches the
        // notification only with the next Sync.
        var title = Translate.T(NotificationTitleTerm, Translate.T(itemNameTerm));
        var at = new DateTimeOffset(Time.UtcNow).AddSeconds(remainingSeconds);
        var id = HostedServices.Notifications.Schedule(Channel.Id, title, Translate.T(NotificationBodyTerm), at, key);
        Preferences.SetInt(AndroidScheduleIdKeyPrefix + key, id);
        Preferences.Save();
    }

    private static void InitializePlatform()
    {
        var device = HostedServices.Notifications;
        device.RegisterChannel(Channel);
        if (!device.IsAllowed)
            device.RequestPermission();
    }
}
