using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save;

/// <summary>The small lines under an error, with what support asks for.</summary>
public static class SupportBlock
{
    /// <param name="code">Names the cause, such as "AUTH-CREDENTIAL".</param>
    /// <param name="source">Whose answer the last line quotes.</param>
    /// <param name="reason">What the game was doing; blank leaves that line out.</param>
    public static string Write(string code, Exception? failure, string source = "Firebase", string reason = "")
    {
        var answer = failure is AccountException refusal
            ? AuthFailures.FormatAuthErrorCode(refusal.Error)
            : DatabaseFailures.FormatDatabaseErrorCode(DatabaseFailures.GetFirebaseErrorCode(failure));
        var type = NormalizeSupportValue(failure?.GetType().FullName);
        var block = $"""
            Support: {code} / {Time.UtcNow:yyyyMMdd-HHmmss}
            App: {App.Version} | Build: {App.BuildId[..12]} | {App.Platform}
            Network: {App.Network}
            {source}: {answer} | Exception: {type}
            """;
        return string.IsNullOrWhiteSpace(reason) ? block : $"{block}\nReason: {NormalizeSupportValue(reason)}";
    }

    /// <summary>One short line that no label takes for markup.</summary>
    private static string NormalizeSupportValue(string? value)
    {
        const int longest = 120;
        var line = (value ?? "").Replace('\r', ' ').Replace('\n', ' ').Replace('<', '[').Replace('>', ']').Trim();
        return line.Length == 0 ? "n/a" : line.Length > longest ? line[..(longest - 3)] + "..." : line;
    }
}
