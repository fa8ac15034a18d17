using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Logging;

public enum LogLevel
{
    Info,
    Warning,
    Error,
    Exception,
}

/// <summary>One line of the log. Stack is empty but for exceptions.</summary>
public readonly record struct LogLine(LogLevel Level, string Text, string Stack, EngineObject? About);

/// <summary>What the game has to say to its builders. Lines of other threads arrive with the next frame.</summary>
public static class Log
{
    [ThreadStatic] private static List<Action<LogLine>>? _listeners;

    /// <summary>Where lines go when no game listens, such as those of a game that has ended. A trace would end up in the log of the whole machine.</summary>
    private static readonly Action<LogLine> Fallback = static line => System.Diagnostics.Debugger.Log(0, null, line.Text + "\n");

    /// <summary>Whether systems that can trace every decision should do so.</summary>
    [field: ThreadStatic]
    public static bool IsVerbose { get; set; }

    public static void Info(string text, EngineObject? about = null) => Write(new LogLine(LogLevel.Info, text, "", about));
    public static void Warning(string text, EngineObject? about = null) => Write(new LogLine(LogLevel.Warning, text, "", about));
    public static void Error(string text, EngineObject? about = null) => Write(new LogLine(LogLevel.Error, text, "", about));

    public static void Write(LogLevel level, string text) => Write(new LogLine(level, text, "", null));

    public static void Exception(Exception exception, EngineObject? about = null) =>
        Write(new LogLine(LogLevel.Exception, $"{exception.GetType().Name}: {exception.Message}", exception.StackTrace ?? "", about));

    /// <summary>Hears every line at once, on the game's thread.</summary>
    public static void Listen(Action<LogLine> listener) => (_listeners ??= []).Add(listener);

    public static void StopListening(Action<LogLine> listener) => _listeners?.Remove(listener);

    private static void Write(LogLine line)
    {
        if (_listeners is { Count: > 0 } listeners)
        {
            for (var i = 0; i < listeners.Count; i++)
                listeners[i](line);
        }
        else if (GameHost.IsRunning || !MainThreadQueue.TryPost(() => Write(line))) // on its own thread it would be posted for ever
        {
            Fallback(line);
        }
    }
}
