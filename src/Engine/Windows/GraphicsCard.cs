using System.Runtime.InteropServices;

namespace Velmoor.Engine.Windows;

/// <summary>Tells whether a card draws, or the processor, at a third of the speed. OpenGL answers once a window is open.</summary>
internal static unsafe class GraphicsCard
{
    private const uint NameOfRenderer = 0x1F01;

    private static readonly string[] Processors = ["llvmpipe", "softpipe", "software", "Basic Render", "GDI Generic"];

    public static bool IsThere => IsCard(ReadName());

    public static bool IsCard(string renderer) => !Processors.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase));

    private static string ReadName()
    {
        var gl = NativeLibrary.Load(OperatingSystem.IsWindows() ? "opengl32"
            : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL"
            : "libGL.so.1");
        var getString = (delegate* unmanaged<uint, nint>)NativeLibrary.GetExport(gl, "glGetString");
        return Marshal.PtrToStringUTF8(getString(NameOfRenderer)) ?? "";
    }
}
