using System.Runtime.InteropServices;

namespace Velmoor.Engine.Windows;

/// <summary>Tells the player why the game can't go on: in the terminal or, where it was started without one on Windows, in a window.</summary>
public static partial class Refusal
{
    private const uint ErrorInFront = 0x10 | 0x10000;

    public static void Tell(string fault)
    {
        Console.Error.WriteLine(fault);
        ShowOnWindows(fault);
    }

    /// <summary>For what the terminal shows already.</summary>
    public static void ShowOnWindows(string fault)
    {
        if (OperatingSystem.IsWindows() && Console.OpenStandardError() == Stream.Null)
            ShowMessage(0, fault, "Velmoor", ErrorInFront);
    }

    [LibraryImport("user32", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int ShowMessage(nint owner, string text, string title, uint kind);
}
