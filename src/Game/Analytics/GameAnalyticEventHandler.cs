using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Services.Reports;

namespace Velmoor.Game.Analytics;

/// <summary>What became of an event.</summary>
public enum DesignEventSendResult
{
    Sent,

    /// <summary>The account has sent it before.</summary>
    AlreadyRecorded,

    /// <summary>It could not be sent, and leaves no trace: try again later.</summary>
    Deferred,
}

/// <summary>Tells the makers how the game is played. Milestones are told once in the life of an account.</summary>
public static class GameAnalyticEventHandler
{
    [ThreadStatic] private static bool _hasLoggedSkip;

    /// <summary>Whether events can be sent. Until then they are dropped.</summary>
    public static bool EnsureInitialized()
    {
        var analytics = HostedServices.Analytics;
        if (!analytics.IsInitialized)
            analytics.Initialize();
        if (!analytics.IsInitialized && !_hasLoggedSkip)
        {
            Log.Warning("[GA] Events are skipped because analytics is not initialized yet.");
            _hasLoggedSkip = true;
        }

        return analytics.IsInitialized;
    }

    public static void SetExternalUserIdIfReady(string userId)
    {
        if (userId.Length > 0 && EnsureInitialized())
            HostedServices.Analytics.SetUserId(userId);
    }

    /// <param name="progression01">The place, from the large to the small, in up to three names.</param>
    public static void SendProgressionEvent(
        ProgressionStatus status, string progression01, string? progression02 = null, string? progression03 = null, int? score = null)
    {
        if (!EnsureInitialized())
            return;
        string[] place =
            progression02 is null ? [progression01]
            : progression03 is null ? [progression01, progression02]
            : [progression01, progression02, progression03];
        HostedServices.Analytics.SendProgression(status, score, place);
    }

    public static void SendErrorEvent(ErrorSeverity severity, string message)
    {
        if (EnsureInitialized())
            HostedServices.Analytics.SendError(severity, message);
    }

    public static void SendAdEvent(AdAction adAction, AdType adType, string sdkName, string placement)
    {
        if (EnsureInitialized())
            HostedServices.Analytics.SendAd(adAction, adType, sdkName, placement);
    }

    /// <summary>Sends an event once for each account, or each time.</summary>
    public static void SendDesignEvent(string eventName, float eventValue = 0f, bool repeatable = false, bool showLog = false) =>
        TrySendDesignEvent(eventName, eventValue, repeatable, showLog);

    /// <summary>The same for a caller who must know whether to try again.</summary>
    public static DesignEventSendResult TrySendDesignEvent(string eventName, float eventValue = 0f, bool repeatable = false, bool showLog = false)
    {
        if (string.IsNullOrWhiteSpace(eventName) || !EnsureInitialized() || !SaveHandler.IsInitialized)
            return DesignEventSendResult.Deferred;

        var record = SaveHandler.GetWithKey<GARecordSaveData>(eventName) ?? new GARecordSaveData { KEY = eventName };
        if (record.triggerTimes > 0 && !repeatable)
            return DesignEventSendResult.AlreadyRecorded;

        var sentName = eventName.Replace(' ', '_');
        HostedServices.Analytics.SendDesign(sentName, eventValue);
        record.triggerTimes++;
        SaveHandler.Set(record);
        if (showLog && record.triggerTimes > 1)
            Log.Info($"[GA] Sent repeatable design event '{sentName}' ({record.triggerTimes}).");
        else if (showLog)
            Log.Info($"[GA] Sent design event '{sentName}'.");
        return DesignEventSendResult.Sent;
    }
}
