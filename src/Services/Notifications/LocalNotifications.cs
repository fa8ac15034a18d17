using System.Text.Json;

namespace Velmoor.Services.Notifications;

/// <summary>
/// Notifications of a desktop: shown when they come due while the game runs. Ids and schedule outlive a restart; what
/// came due meanwhile is dropped, for the player is back already.
/// </summary>
public sealed class LocalNotifications : INotifications, IDisposable
{
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1); // a timer stands still while the computer sleeps

    private readonly Lock _gate = new();
    private readonly Dictionary<string, NotificationChannel> _channels = [];
    private readonly List<Notification> _shown = [];
    private readonly TimeProvider _time;
    private readonly string? _file;
    private readonly Action<Notification>? _show;
    private readonly Action<string> _report;
    private readonly ITimer _timer;
    private Kept _kept;

    /// <summary>What the player has said. A refusal hides notifications, but they can be scheduled all the same.</summary>
    public bool IsAllowed { get; set; } = true;

    public IReadOnlyList<Notification> Scheduled
    {
        get
        {
            lock (_gate)
                return [.. _kept.Waiting];
        }
    }

    /// <summary>Those of this run that were not taken back.</summary>
    public IReadOnlyList<Notification> Shown
    {
        get
        {
            lock (_gate)
                return [.. _shown];
        }
    }

    /// <param name="file">Keeps ids and schedule; null keeps them in memory.</param>
    /// <param name="show">Brings one before the player's eyes, where the device can.</param>
    public LocalNotifications(TimeProvider time, string? file, Action<Notification>? show, Action<string> report)
    {
        _time = time;
        _file = file;
        _show = show;
        _report = report;
        _kept = Load();
        _kept.Waiting.RemoveAll(IsDue);
        _timer = time.CreateTimer(_ => ShowDue(), null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        WaitForNext();
    }

    public void RequestPermission()
    {
        // Desktops ask nobody: the player switches notifications off in the system's settings.
    }

    public void RegisterChannel(NotificationChannel channel) => _channels[channel.Id] = channel;

    public int Schedule(string channelId, string title, string body, DateTimeOffset at, string data = "")
    {
        if (!_channels.ContainsKey(channelId))
            throw new ArgumentException($"No notification channel \"{channelId}\" is registered.", nameof(channelId));

        lock (_gate)
        {
            _kept = _kept with { LastId = _kept.LastId + 1 };
            _kept.Waiting.Add(new Notification(_kept.LastId, channelId, title, body, at, data));
            Save();
            return _kept.LastId;
        }
    }

    public void CancelScheduled(int id)
    {
        lock (_gate)
        {
            if (_kept.Waiting.RemoveAll(notification => notification.Id == id) > 0)
                Save();
        }
    }

    public void CancelShown(int id)
    {
        lock (_gate)
            _shown.RemoveAll(notification => notification.Id == id);
    }

    public void Dispose() => _timer.Dispose();

    private bool IsDue(Notification notification) => notification.At <= _time.GetUtcNow();

    private void ShowDue()
    {
        lock (_gate)
        {
            if (!_kept.Waiting.Exists(IsDue))
            {
                WaitForNext();
                return;
            }

            foreach (var due in _kept.Waiting.Where(IsDue).OrderBy(notification => notification.At).ToList())
            {
                _kept.Waiting.Remove(due);
                if (!IsAllowed)
                    continue;

                _shown.Add(due);
                _show?.Invoke(due);
            }

            Save();
        }
    }

    private void Save()
    {
        WaitForNext();
        if (_file is null)
            return;

        try
        {
            OwnFile.Write(_file, JsonSerializer.SerializeToUtf8Bytes(_kept, ServiceJson.Options));
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            _report($"Notifications won't outlive this run: {disk.Message}");
        }
    }

    private void WaitForNext()
    {
        if (_kept.Waiting.Count == 0)
        {
            _timer.Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            return;
        }

        var wait = _kept.Waiting.Min(notification => notification.At) - _time.GetUtcNow();
        _timer.Change(TimeSpan.FromTicks(Math.Clamp(wait.Ticks, 0, LongestWait.Ticks)), Timeout.InfiniteTimeSpan);
    }

    private Kept Load()
    {
        try
        {
            if (_file is not null && File.Exists(_file))
                return JsonSerializer.Deserialize<Kept>(File.ReadAllBytes(_file), ServiceJson.Options) ?? throw new JsonException();
        }
        catch (Exception damage) when (damage is JsonException or UnauthorizedAccessException)
        {
            _report($"The schedule of notifications can't be read and starts anew: {damage.Message}");
        }

        return new Kept(0, []);
    }

    private sealed record Kept(int LastId, List<Notification> Waiting);
}
