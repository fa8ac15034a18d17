using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Velmoor.Engine.Windows;

/// <summary>Every press and release of the mouse's buttons in the open window, in order.</summary>
/// <remarks>
/// The window library only tells which buttons are down once a frame, which loses a click that begins and ends in between.
/// On X11, where machines without a graphics card have long frames, we listen to the display's events ourselves.
/// </remarks>
internal sealed unsafe class MouseButtons
{
    private const int XButtonPress = 4;
    private const int XButtonRelease = 5;

    [SharedByAllGames] private static readonly Queue<Change> Changes = new(); // a process has one window
    [SharedByAllGames] private static delegate* unmanaged[Cdecl]<nint, nint, byte*, int> _convertEvent;

    private readonly bool _hearsEvents;

    public MouseButtons()
    {
        Changes.Clear();
        _hearsEvents = OperatingSystem.IsLinux() && ListenToDisplay();
    }

    /// <summary>Call it once a frame.</summary>
    public bool TryTake(out Change change)
    {
        for (var button = 0; button < 3 && !_hearsEvents; button++)
        {
            if (Raylib.IsMouseButtonPressed((MouseButton)button) || Raylib.IsMouseButtonReleased((MouseButton)button))
                Changes.Enqueue(new Change(button, Raylib.IsMouseButtonDown((MouseButton)button), Raylib.GetMousePosition()));
        }

        return Changes.TryDequeue(out change);
    }

    private static bool ListenToDisplay()
    {
        if (!NativeLibrary.TryLoad("libGL.so.1", out var gl) || !NativeLibrary.TryLoad("libX11.so.6", out var x11))
            return false;
        var display = ((delegate* unmanaged[Cdecl]<nint>)NativeLibrary.GetExport(gl, "glXGetCurrentDisplay"))();
        if (display == 0)
            return false;

        var setConverter = (delegate* unmanaged[Cdecl]<nint, int, void*, void*>)NativeLibrary.GetExport(x11, "XESetWireToEvent");
        delegate* unmanaged[Cdecl]<nint, nint, byte*, int> record = &Record;
        _convertEvent = (delegate* unmanaged[Cdecl]<nint, nint, byte*, int>)setConverter(display, XButtonPress, record);
        setConverter(display, XButtonRelease, record); // one converter serves both kinds
        return true;
    }

    /// <param name="wire">An event as the X protocol sends it: kind, button, and from byte 24 on x and y in the window.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Record(nint display, nint converted, byte* wire)
    {
        var button = wire[1] switch { 1 => 0, 3 => 1, 2 => 2, _ => -1 }; // the others are the wheel
        var place = (short*)(wire + 24);
        if (button >= 0)
            Changes.Enqueue(new Change(button, IsDown: (wire[0] & 0x7F) == XButtonPress, new Vector2(place[0], place[1])));
        return _convertEvent(display, converted, wire);
    }

    /// <param name="Position">In points from the upper left corner of the window.</param>
    public readonly record struct Change(int Button, bool IsDown, Vector2 Position);
}
