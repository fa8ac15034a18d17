namespace Velmoor.Game.Data.Checks;

/// <summary>
/// What tables name already and the game is still to get, by the beginning of the name. Whoever completes one of these
/// takes it off, and from then on a wrong name is a mistake.
/// </summary>
internal static class NotMadeYet
{
    private static readonly string[] Templates =
        ["Skill_", "BuffFX/"];

    public static bool HasTemplate(string name) => Array.Exists(Templates, family => name.StartsWith(family, StringComparison.Ordinal));
}
