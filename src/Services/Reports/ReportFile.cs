using System.Text.Json.Nodes;

namespace Velmoor.Services.Reports;

/// <summary>
/// Where analytics and crash reports go without a hosted service: one line each, in a file that stays on the
/// player's machine and never grows beyond its limit. Without a path the lines stay in memory.
/// </summary>
public sealed class ReportFile(string? path, TimeProvider time, Action<string> report)
{
    private const long LimitBytes = 1 << 20;
    private const int LinesInMemory = 10_000;

    private readonly Lock _gate = new();
    private readonly Queue<string> _memory = [];
    private bool _isBroken;

    /// <summary>The player's choice to have nothing written down.</summary>
    public bool IsOff { get; init; }

    /// <summary>All lines still kept, the oldest first.</summary>
    public IReadOnlyList<string> Lines
    {
        get
        {
            lock (_gate)
                return path is null ? [.. _memory] : [.. ReadLines(path + ".old"), .. ReadLines(path)];
        }
    }

    public void Add(JsonObject entry)
    {
        if (IsOff)
            return;

        entry.Insert(0, "at", time.GetUtcNow().ToString("O"));
        var line = entry.ToJsonString(ServiceJson.Options);
        lock (_gate)
        {
            if (path is null)
                Remember(line);
            else
                Write(path, line);
        }
    }

    private void Remember(string line)
    {
        _memory.Enqueue(line);
        if (_memory.Count > LinesInMemory)
            _memory.Dequeue();
    }

    private void Write(string path, string line)
    {
        try
        {
            OwnFile.MakeFolderOf(path);
            if (new FileInfo(path) is { Exists: true, Length: > LimitBytes })
                File.Move(path, path + ".old", overwrite: true);
            File.AppendAllText(path, line + '\n');
            _isBroken = false;
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            if (!_isBroken)
                report($"Reports can't be written: {disk.Message}");
            _isBroken = true;
        }
    }

    private static string[] ReadLines(string path) => File.Exists(path) ? File.ReadAllLines(path) : [];
}
