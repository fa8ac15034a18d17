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
    private const string IdKey = "LocalTimerNotification.Android.";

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
            if (SaveHandler.GetWithKey<GameTimerSaveData>(key) is { } timer)
                Sync(timer);
            else
                Cancel(key);
        }
    }

    /// <summary>Announces the end of a countdown, or nothing when there is none.</summary>
    public static void Sync(GameTimerSaveData timer)
    {
        Cancel(timer.KEY);
        if (!Definitions.TryGetValue(timer.KEY, out var item) || timer.CountRemain > 0 || !GameDataManager.IsInitialized)
            return;

        var remaining = GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(timer.KEY)?.GetRemainingTime(timer.SavedTime) ?? 0;
        if (remaining == 0)
            return;

        var device = HostedServices.Notifications;
        device.RegisterChannel(Channel);
        if (!device.IsAllowed)
            device.RequestPermission();
        var title = Translate.T("Notifications/TimerReadyTitle", Translate.T(item));
        var at = new DateTimeOffset(Time.UtcNow).AddSeconds(remaining);
        Preferences.SetInt(IdKey + timer.KEY, device.Schedule(Channel.Id, title, Translate.T("Notifications/TimerReadyBody"), at, timer.KEY));
        Preferences.Save();
    }

    public static void Cancel(string key)
    {
        if (Preferences.GetInt(IdKey + key) is not (> 0 and var id))
            return;

        HostedServices.Notifications.CancelScheduled(id);
        HostedServices.Notifications.CancelShown(id);
        Preferences.Delete(IdKey + key);
        Preferences.Save();
    }
}
