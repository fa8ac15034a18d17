using System.Text.Json.Nodes;

namespace Velmoor.Services.Reports;

/// <summary>Keeps the events on the player's machine, for the makers to ask for.</summary>
public sealed class LocalAnalytics(ReportFile file, TimeProvider time) : IAnalytics
{
    private readonly Dictionary<string, long> _timers = [];
    private readonly SortedDictionary<int, string> _dimensions = [];
    private string? _userId;

    public bool IsInitialized { get; private set; }

    public void Initialize() => IsInitialized = true;

    public void SetUserId(string id) => _userId = id;

    public void SetDimension(int number, string value) => _dimensions[number] = value;

    public void SendDesign(string name, float value = 0f) =>
        Send("design", name, entry => entry["value"] = value);

    public void SendProgression(ProgressionStatus status, int? score, params ReadOnlySpan<string> place)
    {
        var name = string.Join(':', place!);
        Send("progression", name, entry =>
        {
            entry["status"] = status.ToString();
            if (score is not null)
                entry["score"] = score;
        });
    }

    public void SendError(ErrorSeverity severity, string message) =>
        Send("error", message, entry => entry["severity"] = severity.ToString());

    public void SendAd(AdAction action, AdType type, string network, string placement) => Send("ad", placement, entry =>
    {
        entry["action"] = action.ToString();
        entry["type"] = type.ToString();
        entry["network"] = network;
    });

    public void StartTimer(string name) => _timers[name] = time.GetTimestamp();

    public long StopTimer(string name) =>
        _timers.Remove(name, out var start) ? (long)time.GetElapsedTime(start).TotalMilliseconds : 0;

    private void Send(string kind, string name, Action<JsonObject> fill)
    {
        var entry = new JsonObject { [kind] = name };
        fill(entry);
        if (_userId is not null)
            entry["user"] = _userId;
        foreach (var (number, value) in _dimensions)
            entry[$"dimension{number}"] = value;
        file.Add(entry);
    }
}
