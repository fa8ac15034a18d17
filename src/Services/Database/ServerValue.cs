namespace Velmoor.Services.Database;

/// <summary>Values that only the server can fill in. They may stand anywhere in what is written.</summary>
public static class ServerValue
{
    /// <summary>The server's time in Unix milliseconds.</summary>
    public static object Timestamp { get; } = Of("timestamp");

    /// <summary>The stored number and this one. Nothing stored counts as 0.</summary>
    public static object Increment(long more) => Of(new Dictionary<string, object> { ["increment"] = more });

    private static Dictionary<string, object> Of(object value) => new() { [".sv"] = value };
}
