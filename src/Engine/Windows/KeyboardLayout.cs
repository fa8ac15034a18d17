using System.Runtime.InteropServices;
using Velmoor.Engine.Input;

namespace Velmoor.Engine.Windows;

/// <summary>Asks the system which letters the keys write: the window library only tells a key's place.</summary>
internal static unsafe partial class KeyboardLayout
{
    private const uint CoreKeyboard = 0x100;
    private const int KeysBeforeX11 = 8; // it counts from there on

    /// <summary>The numbers that the keys of <see cref="KeyLetters.English"/> send: each row's begin anew.</summary>
    private static readonly int[] Codes = [.. Enumerable.Range(16, 10), .. Enumerable.Range(30, 11), .. Enumerable.Range(44, 10)];

    /// <summary>For <see cref="KeyLetters"/>. macOS isn't asked: every keyboard counts as an English one there.</summary>
    public static string Read() => OperatingSystem.IsLinux() ? ReadX11()
        : OperatingSystem.IsWindows() ? string.Concat(Codes.Select(code => (char)MapVirtualKey((uint)code, kind: 1)))
        : KeyLetters.English;

    private static string ReadX11()
    {
        var (gl, x11) = (NativeLibrary.Load("libGL.so.1"), NativeLibrary.Load("libX11.so.6"));
        var display = ((delegate* unmanaged[Cdecl]<nint>)NativeLibrary.GetExport(gl, "glXGetCurrentDisplay"))();
        var state = stackalloc byte[32];
        ((delegate* unmanaged[Cdecl]<nint, uint, byte*, int>)NativeLibrary.GetExport(x11, "XkbGetState"))(display, CoreKeyboard, state);
        var layout = state[0]; // a player may have several, and switch
        var symbolOf = (delegate* unmanaged[Cdecl]<nint, byte, uint, uint, nuint>)NativeLibrary.GetExport(x11, "XkbKeycodeToKeysym");

        var letters = new char[Codes.Length];
        for (var i = 0; i < letters.Length; i++)
            letters[i] = char.ToUpperInvariant((char)symbolOf(display, (byte)(Codes[i] + KeysBeforeX11), layout, 0)); // Latin letters are their own symbols
        return new string(letters);
    }

    [LibraryImport("user32", EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint code, uint kind);
}
