using System.Runtime.InteropServices;

namespace Velmoor.Desktop;

/// <summary>
/// .NET learns from ICU how each country writes, and ends a program that finds none. Some Linux systems lack it, so the game is
/// published for them with a switch that says so, and this turns it back where there is an ICU.
/// </summary>
internal static partial class LanguageData
{
    private const string IsMissing = "System.Globalization.Invariant";

    /// <summary>Comes before all else: .NET reads the switch once, when it first writes or compares a text.</summary>
    public static void UseWherePresent()
    {
        if (AppContext.TryGetSwitch(IsMissing, out var isMissing) && isMissing)
            AppContext.SetSwitch(IsMissing, LoadIcu() == 0);
    }

    [LibraryImport("libSystem.Globalization.Native", EntryPoint = "GlobalizationNative_LoadICU")]
    private static partial int LoadIcu();
}
