using System.Runtime;
using System.Runtime.InteropServices;

namespace Velmoor.Engine.Hosting;

/// <summary>
/// Keeps the garbage collector out of fights. Left to itself it runs after every 4 MB or so, and its pause, which goes into moving
/// all that is new and still alive, costs a frame or two.
/// </summary>
public static class GarbageCollection
{
    private const long SmallObjectBytes = 32 << 20;
    private const long LargeObjectBytes = 48 << 20; // recordings

    /// <summary>Collects now, at a moment when nobody minds, and then not before the room that it sets aside is used up.</summary>
    public static void CollectAndPostpone()
    {
        if (!GameHost.Current.Options.SchedulesGarbageCollection)
            return;

        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            GC.Collect(0); // ends the last stretch; EndNoGCRegion would throw if another thread had just used it up
        GC.TryStartNoGCRegion(SmallObjectBytes + LargeObjectBytes, LargeObjectBytes);
        TrimNativeHeaps();
    }

    /// <summary>The C library of Linux holds on to memory in which sounds, pictures and shaders were made: some 60 MB.</summary>
    private static unsafe void TrimNativeHeaps()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out var trim))
            ((delegate* unmanaged[Cdecl]<nuint, int>)trim)(0);
    }
}
