using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save;

/// <summary>The small lines under an error, with what support asks for.</summary>
public static class SupportBlock
{
    private const string Start = "Support: ";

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
            {Start}{code} / {Time.UtcNow:yyyyMMdd-HHmmss}
            App: {App.Version} | Build: {App.BuildId[..12]} | {App.Platform}
            Network: {App.Network}
            {source}: {answer} | Exception: {type}
            """;
        return string.IsNullOrWhiteSpace(reason) ? block : $"{block}\nReason: {NormalizeSupportValue(reason)}";
    }

    /// <summary>Takes a message apart into what the player is told and the block below it, which may be missing.</summary>
    public static (string Told, string Block) Split(string message) =>
        message.IndexOf($"\n\n{Start}", StringComparison.Ordinal) is var end and >= 0 ? (message[..end], message[(end + 2)..]) : (message, "");

    /// <summary>One short line that no label takes for markup.</summary>
    private static string NormalizeSupportValue(string? value)
    {
        const int longest = 120;
        var line = (value ?? "").Replace('\r', ' ').Replace('\n', ' ').Replace('<', '[').Replace('>', ']').Trim();
        return line.Length == 0 ? "n/a" : line.Length > longest ? line[..(longest - 3)] + "..." : line;
    }
}
