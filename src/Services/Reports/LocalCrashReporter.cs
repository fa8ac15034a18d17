using System.Text.Json.Nodes;

namespace Velmoor.Services.Reports;

/// <summary>Keeps crash reports on the player's machine, beside the analytics that led there.</summary>
public sealed class LocalCrashReporter(ReportFile file) : ICrashReporter, IDisposable
{
    private readonly SortedDictionary<string, string> _keys = [];
    private bool _reportsUncaught;

    public bool ReportsUncaught
    {
        get => _reportsUncaught;
        set
        {
            if (value == _reportsUncaught)
                return;

            _reportsUncaught = value;
            if (value)
                AppDomain.CurrentDomain.UnhandledException += RecordLast;
            else
                AppDomain.CurrentDomain.UnhandledException -= RecordLast;
        }
    }

    public void SetKey(string key, string value)
    {
        lock (_keys)
            _keys[key] = value;
    }

    public void Record(Exception exception) => Record(exception, isFatal: false);

    public void Dispose() => ReportsUncaught = false;

    private void RecordLast(object sender, UnhandledExceptionEventArgs end)
    {
        if (end.ExceptionObject is Exception exception)
            Record(exception, isFatal: true);
    }

    private void Record(Exception exception, bool isFatal)
    {
        var keys = new JsonObject();
        lock (_keys)
        {
            foreach (var (key, value) in _keys)
                keys[key] = value;
        }

        file.Add(new JsonObject
        {
            ["crash"] = exception.GetType().FullName,
            ["fatal"] = isFatal,
            ["text"] = exception.ToString(),
            ["keys"] = keys,
        });
    }
}
