using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Velmoor.Engine.Windows;

/// <summary>Hears the mouse's buttons on Linux, where X11 hands over its events.</summary>
internal static unsafe class X11Ear
{
    private const int ButtonPress = 4;
    private const int ButtonRelease = 5;

    [SharedByAllGames] private static delegate* unmanaged[Cdecl]<nint, nint, byte*, int> _convertEvent;

    public static bool TryOpen()
    {
        if (!NativeLibrary.TryLoad("libGL.so.1", out var gl) || !NativeLibrary.TryLoad("libX11.so.6", out var x11))
            return false;
        var display = ((delegate* unmanaged[Cdecl]<nint>)NativeLibrary.GetExport(gl, "glXGetCurrentDisplay"))();
        if (display == 0)
            return false;

        var setConverter = (delegate* unmanaged[Cdecl]<nint, int, void*, void*>)NativeLibrary.GetExport(x11, "XESetWireToEvent");
        delegate* unmanaged[Cdecl]<nint, nint, byte*, int> hear = &Hear;
        _convertEvent = (delegate* unmanaged[Cdecl]<nint, nint, byte*, int>)setConverter(display, ButtonPress, hear);
        setConverter(display, ButtonRelease, hear); // one converter serves both kinds
        return true;
    }

    /// <param name="wire">An event as the X protocol sends it: kind, button, and from byte 24 on x and y in the window.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Hear(nint display, nint converted, byte* wire)
    {
        var button = wire[1] switch { 1 => 0, 3 => 1, 2 => 2, _ => -1 }; // the others are the wheel
        var place = (short*)(wire + 24);
        if (button >= 0)
            MouseButtons.Report(button, isDown: (wire[0] & 0x7F) == ButtonPress, new Vector2(place[0], place[1]));
        return _convertEvent(display, converted, wire);
    }
}
