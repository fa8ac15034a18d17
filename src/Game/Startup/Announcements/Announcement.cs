using System.Globalization;
using Velmoor.Engine.Json;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Announcements;

/// <summary>News for the player: the operators' text, or else one that came with the game. Its key tells whether it was seen.</summary>
public sealed record Announcement(string Key, string Content)
{
    private const string AnnouncementTranslationPrefix = "Annoucement/"; // spelled so in the terms
    private const int RemoteAnnouncementTimeoutMs = 5000;

    public static async Task<Announcement?> TryResolveAsync() => await TryResolveRemoteAsync() ?? TryResolveFromTerms();

    /// <summary>The term of exactly this version, else the highest whose number is not above the version's third part.</summary>
    public static string? FindTerm(string applicationVersion, IEnumerable<string> terms)
    {
        var announcements = terms.Where(term => term.StartsWith(AnnouncementTranslationPrefix, StringComparison.Ordinal)).ToList();
        var own = $"{AnnouncementTranslationPrefix}v{string.Concat(applicationVersion.Where(char.IsAsciiDigit))}";
        var build = GameVersion.Parse(applicationVersion)?.Build;
        return announcements.Contains(own) ? own : announcements.Where(term => JoinDigits(term) <= build).MaxBy(JoinDigits);
    }

    /// <summary>All digits of a text as one number: 123 for "1.2.3". Null without any.</summary>
    internal static int? JoinDigits(string text) =>
        int.TryParse(string.Concat(text.Where(char.IsAsciiDigit)), out var number) ? number : null;

    /// <summary>Operators write in more languages than the game has texts in, so the player's own counts. Only Chinese is written in two ways.</summary>
    internal static string LanguageOf(CultureInfo player) => player.TwoLetterISOLanguageName == "zh" ? player.Name : player.TwoLetterISOLanguageName;

    private static Announcement? TryResolveFromTerms() =>
        FindTerm(App.Version, Terms.All) is { } term && Terms.Find(term) is { Length: > 0 } text ? new(term, text) : null;

    private static async Task<Announcement?> TryResolveRemoteAsync()
    {
        try
        {
            var node = await ServerStatusChecker.ServerSettingDatabaseReference.Child("Announcement").ReadAsync()
                .Within(RemoteAnnouncementTimeoutMs / 1000f, "read the announcement", $"Announcement fetch timed out after {RemoteAnnouncementTimeoutMs} ms.");
            var config = JsonFormat.Records.Read<RemoteAnnouncementConfig>(node.RawJson);
            return config?.Resolve(App.Version, LanguageOf(CultureInfo.CurrentUICulture), SaveHandler.IsUsingTestDatabase);
        }
        catch (Exception failure)
        {
            Log.Warning($"[Announcement] Failed to load remote announcement. The announcement terms are used instead. Error: {failure.Message}");
            return null;
        }
    }
}
