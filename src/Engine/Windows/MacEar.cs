using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Velmoor.Engine.Windows;

/// <summary>Hears the mouse's buttons on macOS, where the window's view has a method for each press and release.</summary>
internal static unsafe partial class MacEar
{
    private const string ObjectiveC = "/usr/lib/libobjc.A.dylib";

    private static readonly string[] Methods = ["mouseDown:", "mouseUp:", "rightMouseDown:", "rightMouseUp:", "otherMouseDown:", "otherMouseUp:"];

    [SharedByAllGames] private static readonly Dictionary<nint, (int Button, bool IsDown, nint Next)> Heard = [];

    public static bool TryOpen()
    {
        var view = GetClass("GLFWContentView");
        var methods = Array.ConvertAll(Methods, name => view == 0 ? 0 : FindMethod(view, FindSelector(name)));
        if (methods.Contains(0))
            return false;

        delegate* unmanaged[Cdecl]<nint, nint, nint, void> hear = &Hear;
        for (var i = 0; i < methods.Length; i++)
            Heard[FindSelector(Methods[i])] = (i / 2, i % 2 == 0, Replace(methods[i], (nint)hear));
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Hear(nint view, nint selector, nint moment)
    {
        var (button, isDown, next) = Heard[selector];
        MouseButtons.Report(button, isDown, Raylib.GetMousePosition());
        ((delegate* unmanaged[Cdecl]<nint, nint, nint, void>)next)(view, selector, moment);
    }

    [LibraryImport(ObjectiveC, EntryPoint = "objc_getClass", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetClass(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "sel_registerName", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FindSelector(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "class_getInstanceMethod")]
    private static partial nint FindMethod(nint type, nint selector);

    [LibraryImport(ObjectiveC, EntryPoint = "method_setImplementation")]
    private static partial nint Replace(nint method, nint implementation);
}
