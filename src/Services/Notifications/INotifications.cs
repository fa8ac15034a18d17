namespace Velmoor.Services.Notifications;

/// <summary>Messages of the device itself that call the player back to the game.</summary>
public interface INotifications
{
    bool IsAllowed { get; }

    /// <summary>Asks the player. The answer shows in <see cref="IsAllowed"/>.</summary>
    void RequestPermission();

    void RegisterChannel(NotificationChannel channel);

    /// <param name="data">Comes back with the notification.</param>
    /// <returns>Its number, for cancelling; never below 1.</returns>
    int Schedule(string channelId, string title, string body, DateTimeOffset at, string data = "");

    void CancelScheduled(int id);

    /// <summary>Takes back one that the player may still see.</summary>
    void CancelShown(int id);
}

/// <param name="Importance">From 0, hidden, to 4, over everything; 3 is usual.</param>
public sealed record NotificationChannel(string Id, string Name, string Description, int Importance);

public sealed record Notification(int Id, string ChannelId, string Title, string Body, DateTimeOffset At, string Data);
