using System.Text;

namespace Velmoor.Services.Database;

/// <summary>Where a value lies: keys joined by single slashes, <c>users/a1/PlayerSave/Player</c>; empty for the root.</summary>
internal static class DataPath
{
    private const string ForbiddenInKeys = ".$#[]%";

    public static string Join(string above, string below) =>
        above.Length == 0 ? below : below.Length == 0 ? above : $"{above}/{below}";

    /// <summary>Whether the one is the other or holds it.</summary>
    public static bool Covers(string above, string below) =>
        above.Length == 0 || (below.StartsWith(above, StringComparison.Ordinal)
            && (below.Length == above.Length || below[above.Length] == '/'));

    public static bool Overlap(string one, string other) => Covers(one, other) || Covers(other, one);

    /// <summary>The way from a node down to one that it covers.</summary>
    public static string From(string above, string below) =>
        above.Length == 0 ? below : below.Length == above.Length ? "" : below[(above.Length + 1)..];

    public static string LastKey(string path) => path[(path.LastIndexOf('/') + 1)..];

    public static string Parent(string path) => path.LastIndexOf('/') is var slash and >= 0 ? path[..slash] : "";

    /// <summary>Drops doubled and trailing slashes, and writes what no key may hold as <c>%XX</c>.</summary>
    public static string FromGame(string path)
    {
        if (path.AsSpan().IndexOfAny(ForbiddenInKeys) < 0 && !path.Any(char.IsControl) && !path.Contains("//")
            && path is not ['/', ..] and not [.., '/'])
            return path;

        var text = new StringBuilder(path.Length);
        foreach (var key in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            if (text.Length > 0)
                text.Append('/');
            foreach (var letter in key)
            {
                if (ForbiddenInKeys.Contains(letter) || char.IsControl(letter))
                    text.Append('%').Append(((int)letter).ToString("X2"));
                else
                    text.Append(letter);
            }
        }

        return text.ToString();
    }

    /// <summary>The key as the game wrote it.</summary>
    public static string ToGame(string key) => key.Contains('%') ? Uri.UnescapeDataString(key) : key;
}
