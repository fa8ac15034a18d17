using System.Globalization;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save;

/// <summary>The small lines under an error, with what support asks for.</summary>
public static class SupportBlock
{
    /// <param name="code">Names the cause, such as "AUTH-CREDENTIAL".</param>
    public static string Write(string code, Exception? failure)
    {
        var answer = failure is AccountException refusal
            ? string.Create(CultureInfo.InvariantCulture, $"{refusal.Error} ({(int)refusal.Error})")
            : DatabaseFailures.FormatDatabaseErrorCode(failure);
        var type = failure?.GetType().FullName ?? "n/a";
        return string.Create(CultureInfo.InvariantCulture, $"""
            Support: {code} / {Time.UtcNow:yyyyMMdd-HHmmss}
            App: {App.Version} | Build: {App.BuildId[..12]} | {App.Platform}
            Network: {App.Network}
            Firebase: {answer} | Exception: {type}
            """);
    }
}
