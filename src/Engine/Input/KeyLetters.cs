namespace Velmoor.Engine.Input;

/// <summary>What the player's keyboard writes with the keys that <see cref="Key"/> names by their place.</summary>
public static class KeyLetters
{
    /// <summary>The places, row by row.</summary>
    internal const string English = "QWERTYUIOPASDFGHJKL;'ZXCVBNM,./";

    [ThreadStatic] private static Func<string>? _device;

    private static string Present => _device?.Invoke() ?? English;

    /// <param name="places">Keys of an English keyboard, such as "WASD".</param>
    /// <returns>What the player reads on them, such as "ZQSD". Greek and other keyboards show the English letters beside their own.</returns>
    public static string On(string places)
    {
        var present = Present;
        var letters = string.Concat(places.Select(place => present[English.IndexOf(place)]));
        return letters.All(char.IsAsciiLetterUpper) ? letters : places;
    }

    /// <summary>The key that writes a letter from A to Z.</summary>
    public static Key Find(char letter) => (Key)(Present.IndexOf(letter) is >= 0 and var at ? English[at] : letter);

    /// <param name="device">Gives the capital letters of the present layout in the order of the places, and anything where it has none.</param>
    internal static void Connect(Func<string> device) => _device = device;
}
