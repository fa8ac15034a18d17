using Velmoor.Game.Startup.ServerGate;

namespace Velmoor.Game.Startup.Announcements;

/// <summary>What operators have put under "Announcement".</summary>
public sealed class RemoteAnnouncementConfig
{
    private const string RemoteAnnouncementKeyPrefix = "FirebaseAnnouncement/";

    public bool enabled = true;
    public bool useFirebase;

    /// <summary>A new id shows it again. Those of a server come first.</summary>
    public string id = "", publicServerId = "", testServerId = "";

    /// <summary>The versions that see it, both included; empty leaves that end open.</summary>
    public string minVersion = "", maxVersion = "";

    public string defaultContent = "";
    public string contentEn = "", contentZh = "", contentZhTW = "", contentZhCN = "", contentKo = "", contentJa = "";
    public string contentPtBR = "", contentDe = "", contentEs = "";

    /// <returns>Null when it has nothing to say to this player.</returns>
    public Announcement? Resolve(string applicationVersion, string language, bool useTestServerAnnouncement)
    {
        if (!useFirebase || !enabled || Compare(applicationVersion, minVersion) < 0 || Compare(applicationVersion, maxVersion) > 0)
            return null;

        var key = FirstNonEmpty(useTestServerAnnouncement ? testServerId : "", publicServerId, id);
        var content = FirstNonEmpty(GetOwnContent(language.Trim().ToLowerInvariant()), defaultContent);
        return key is null || content is null ? null : new Announcement(RemoteAnnouncementKeyPrefix + key.Trim(), content);
    }

    /// <summary>What keeps it from players though it is switched on.</summary>
    public IEnumerable<string> FindMistakes()
    {
        if (!enabled || !useFirebase)
            yield break;
        if (FirstNonEmpty(id, publicServerId) is null)
            yield return "id: expected a word";
        if (FirstNonEmpty(defaultContent, contentEn, contentZh, contentZhTW, contentZhCN, contentKo, contentJa, contentPtBR, contentDe, contentEs) is null)
            yield return "defaultContent: expected the text";
        foreach (var version in (string[])[minVersion, maxVersion])
        {
            if (version.Length > 0 && GameVersion.Parse(version) is null)
                yield return $"found version \"{version}\", expected three numbers such as \"1.2.0\"";
        }

        if (Compare(minVersion, maxVersion) > 0)
            yield return "maxVersion: expected none below minVersion";
    }

    /// <returns>Null when either is no version.</returns>
    private static int? Compare(string first, string second) =>
        GameVersion.Parse(first) is { } left && GameVersion.Parse(second) is { } right ? left.CompareTo(right)
        : Announcement.JoinDigits(first) - Announcement.JoinDigits(second);

    private static string? FirstNonEmpty(params string?[] values) => Array.Find(values, value => !string.IsNullOrWhiteSpace(value));

    private string? GetOwnContent(string language) => language switch
    {
        ['e', 'n', ..] => contentEn,
        ['z', 'h', ..] => language.Contains("cn", StringComparison.Ordinal) ? contentZhCN : FirstNonEmpty(contentZh, contentZhTW),
        "ko" => contentKo,
        "ja" => contentJa,
        "de" => contentDe,
        "es" => contentEs,
        "pt" or "pt-br" => contentPtBR,
        _ => null,
    };
}
