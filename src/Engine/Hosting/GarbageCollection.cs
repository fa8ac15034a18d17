using System.Runtime;

namespace Velmoor.Engine.Hosting;

/// <summary>
/// Keeps the garbage collector out of fights. Left to itself it runs after every 4 MB or so, and its pause, which goes into moving
/// all that is new and still alive, costs a frame or two.
/// </summary>
public static class GarbageCollection
{
    private const long SmallObjectBytes = 128 << 20;
    private const long LargeObjectBytes = 64 << 20;

    /// <summary>Collects now, at a moment when nobody minds, and then not before the room that it sets aside is used up.</summary>
    public static void CollectAndPostpone()
    {
        if (!GameHost.Current.Options.SchedulesGarbageCollection)
            return;

        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            GC.Collect(0); // ends the last stretch; EndNoGCRegion would throw if another thread had just used it up
        GC.TryStartNoGCRegion(SmallObjectBytes + LargeObjectBytes, LargeObjectBytes);
    }
}
