using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Velmoor.Engine.Windows;

/// <summary>Hears the mouse's buttons on Windows, where all messages to a window pass its procedure.</summary>
internal static unsafe partial class WindowsEar
{
    private const int Procedure = -4;

    [SharedByAllGames] private static nint _next;

    public static bool TryOpen()
    {
        delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint> hear = &Hear;
        _next = SetWindowLongPtr((nint)Raylib.GetWindowHandle(), Procedure, (nint)hear);
        return _next != 0;
    }

    /// <param name="place">Of a message of the mouse: x and y in the window, 16 bits each.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint Hear(nint window, uint message, nint keys, nint place)
    {
        (int Button, bool IsDown)? change = message switch
        {
            0x201 => (0, true),
            0x202 => (0, false),
            0x204 => (1, true),
            0x205 => (1, false),
            0x207 => (2, true),
            0x208 => (2, false),
            _ => null,
        };
        if (change is var (button, isDown))
            MouseButtons.Report(button, isDown, new Vector2((short)place, (short)(place >> 16)));
        return CallWindowProc(_next, window, message, keys, place);
    }

    [LibraryImport("user32", EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLongPtr(nint window, int index, nint value);

    [LibraryImport("user32", EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProc(nint procedure, nint window, uint message, nint keys, nint place);
}
