using System.Globalization;

namespace Velmoor.Engine;

/// <summary>
/// How the player's country writes numbers. Only texts for the player ask for it: every thread runs in the invariant culture, so that
/// what a machine reads again is the same everywhere.
/// </summary>
public static class PlayerCulture
{
    [ThreadStatic] private static CultureInfo? _current;

    /// <summary>Invariant until somebody says where the player lives.</summary>
    public static CultureInfo Current
    {
        get => _current ?? CultureInfo.InvariantCulture;
        set => _current = value.NumberFormat.NumberDecimalSeparator is "." or "," ? value : null; // Arabic ones go with Arabic digits, which .NET never writes
    }

    public static string Write(FormattableString text) => text.ToString(Current);
}
