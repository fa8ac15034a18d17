namespace QV.GameData;

/// <summary>Where the framework's tables say what is wrong. Without a listener nobody hears it.</summary>
public static class GameDataDiagnostics
{
    [field: ThreadStatic]
    public static event Action<string>? Error;

    internal static void ReportError(string message) => Error?.Invoke(message);
}
