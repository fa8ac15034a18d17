/*
 * Finds an installed font for a character. The first request makes ReadAll scan the font folders
 * once, group the faces by family and sort the families by Rank. WithCharacter then takes the
 * first family that has the character and remembers the answer.
 */
using System.Collections.Concurrent;

namespace Velmoor.Engine.Text;

/// <summary>The fonts installed on the player's machine: for scripts that the game's own font lacks.</summary>
internal static class SystemFonts
{
    /// <summary>Families that look at home beside ours, best first. The rest follows by name.</summary>
    private static readonly string[] Preferred =
    [
        "Noto Sans CJK TC", "Noto Sans CJK SC", "Noto Sans CJK KR", "Noto Sans CJK JP",
        "Noto Sans TC", "Noto Sans SC", "Noto Sans KR", "Noto Sans JP", "Noto Sans",
        "Segoe UI", "Microsoft", "Arial", "PingFang", "DejaVu Sans", "Droid Sans Fallback",
    ];

    private static readonly Lazy<Font[]> Families = new(ReadAll);
    [SharedByAllGames] private static readonly ConcurrentDictionary<int, Font?> ByCharacter = new();

    /// <summary>
    /// A character that no family has is remembered as null, so it costs only one search. Only the
    /// face nearest to weight 400 is asked.
    /// </summary>
    public static Font? WithCharacter(int character) => ByCharacter.GetOrAdd(character, static wanted =>
        Array.Find(Families.Value, font => font.Face(400).Has(wanted)));

    /// <summary>
    /// Files are sorted before the parallel read and AsOrdered keeps that order, so the faces of a
    /// family come in the same order at every start; Font.Face gives a tie to the first.
    /// </summary>
    private static Font[] ReadAll()
    {
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        return Folders().Where(Directory.Exists)
            .SelectMany(folder => Directory.EnumerateFiles(folder, "*.?t?", options))
            .Where(file => Path.GetExtension(file).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc")
            .Order(StringComparer.Ordinal)
            .AsParallel().AsOrdered()
            .SelectMany(FontFace.Read)
            .Where(face => face.HasOutlines && face.Family != "")
            .AsSequential()
            .GroupBy(face => face.Family, StringComparer.OrdinalIgnoreCase)
            .Select(family => new Font(family.Key, family))
            .OrderBy(Rank).ThenBy(font => font.Name, StringComparer.Ordinal)
            .ToArray();
    }

    /// <summary>
    /// Folders of all systems; those that don't exist here are dropped by the caller.
    /// </summary>
    private static IEnumerable<string> Folders()
    {
        yield return Environment.GetFolderPath(Environment.SpecialFolder.Fonts); // Windows, and a player's own on Linux
        yield return "/usr/share/fonts";
        yield return "/usr/local/share/fonts";
        yield return "/System/Library/Fonts";
        yield return "/Library/Fonts";
    }

    /// <summary>
    /// Lower is better. "Noto Sans Arabic" begins with "Noto Sans" and gets 8, an unlisted plain
    /// family 15, and "DejaVu Sans Mono" 113, behind every plain one.
    /// </summary>
    private static int Rank(Font font)
    {
        var rank = Array.FindIndex(Preferred, name => font.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase));
        var isOdd = font.Name.Contains("Mono") || font.Name.Contains("Serif") || font.Name.Contains("Condensed");
        return (rank < 0 ? Preferred.Length : rank) + (isOdd ? 100 : 0);
    }
}
