using System.Globalization;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Versions of the game as operators write them: exactly three numbers, such as "1.10.0".</summary>
public static class GameVersion
{
    /// <returns>Null for any other text.</returns>
    public static Version? Parse(string? text) =>
        text?.Trim().Split('.').Select(ParsePart).ToList() is [{ } major, { } minor, { } build] ? new Version(major, minor, build) : null;

    private static int? ParsePart(string part) =>
        int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number >= 0 ? number : null;
}
