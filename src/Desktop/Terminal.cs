using System.Runtime.InteropServices;

namespace Velmoor.Desktop;

/// <summary>On Windows a program with a window of its own isn't given the terminal that it is started in. It has to ask for it.</summary>
internal static partial class Terminal
{
    private const uint OfWhoeverStartedUs = uint.MaxValue;

    /// <summary>Before anything is written.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows() && Console.OpenStandardOutput() == Stream.Null)
            AttachConsole(OfWhoeverStartedUs);
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(uint process);
}
