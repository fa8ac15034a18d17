using System.Runtime.InteropServices;

namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>
/// A sound in the making. A piece of music needs hundreds of megabytes of these for a moment. They lie outside the collector's
/// memory, where they would use up the room that keeps it out of fights, and stay with the game.
/// </summary>
internal sealed unsafe class Samples(int length) : IDisposable
{
    private float* _first = (float*)NativeMemory.AllocZeroed((nuint)length, sizeof(float));

    /// <summary>Linux gives large blocks back to the system when they are freed, but each one that it frees raises what it calls large.</summary>
    static Samples()
    {
        const int LeastLarge = -3; // M_MMAP_THRESHOLD; to set it keeps it
        if (OperatingSystem.IsLinux() && NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "mallopt", out var set))
            ((delegate* unmanaged[Cdecl]<int, int, int>)set)(LeastLarge, 128 * 1024);
    }

    ~Samples() => Free();

    public int Length => length;

    public Span<float> All
    {
        get
        {
            ObjectDisposedException.ThrowIf(_first is null, this);
            return new Span<float>(_first, length);
        }
    }

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    private void Free()
    {
        NativeMemory.Free(_first);
        _first = null;
    }
}
