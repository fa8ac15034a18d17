using System.Runtime.InteropServices;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Cameras;

/// <summary>Short jolts of the main camera. They run on real time, so a hit stop does not freeze them.</summary>
public static class CameraImpulse
{
    private const float Speed = 26f; // swings a second
    private const float SustainShare = 0.2f;
    private const float FullASecond = 3f;

    [ThreadStatic] private static List<Jolt>? _jolts;
    [ThreadStatic] private static (int Frame, Vector3 Shift, Quaternion Turn) _current;

    /// <summary>How far the camera is off just now, in its own axes.</summary>
    internal static (Vector3 Shift, Quaternion Turn) Current
    {
        get
        {
            if (_jolts is not { Count: > 0 })
                return (Vector3.Zero, Quaternion.Identity);
            if (_current.Frame != Time.Frame)
                _current = Sum();
            return (_current.Shift, _current.Turn);
        }
    }

    /// <summary>
    /// More than three within a second are weaker: in a crowd the whole picture would tremble without end, and its edges would flicker
    /// more often than is safe for people with photosensitive epilepsy.
    /// </summary>
    /// <param name="strength">Metres by which it throws the camera in each of its axes.</param>
    public static void Play(Vector3 strength, float seconds)
    {
        if (seconds <= 0f)
            return;
        _jolts ??= [];
        ForgetOld();
        _jolts.Add(new Jolt(strength * MathF.Min(1f, FullASecond / (_jolts.Count + 1)), Time.UnscaledNow, seconds, _jolts.Count));
        _current.Frame = -1;
    }

    public static void StopAll() => _jolts?.Clear();

    private static void ForgetOld() => _jolts!.RemoveAll(static jolt => Time.UnscaledNow >= jolt.Begin + MathF.Max(jolt.Seconds, 1f));

    private static (int Frame, Vector3 Shift, Quaternion Turn) Sum()
    {
        var shift = Vector3.Zero;
        var turn = Vector3.Zero;
        ForgetOld();
        foreach (ref readonly var jolt in CollectionsMarshal.AsSpan(_jolts))
        {
            var age = Time.UnscaledNow - jolt.Begin;
            var share = MathF.Min(age / jolt.Seconds, 1f);
            var left = share < SustainShare ? 1f : 1f - (share - SustainShare) / (1f - SustainShare);
            var at = age * Speed + jolt.Salt * 7.3f;
            shift += jolt.Strength * left * left * new Vector3(Wave(at, 0), Wave(at, 1), Wave(at, 2));
            turn += jolt.Strength * left * left * new Vector3(Wave(at, 3), Wave(at, 4), Wave(at, 5)) * 2f;
        }

        return (Time.Frame, shift, Angle.Rotation(turn));
    }

    private static float Wave(float at, int axis)
    {
        var step = (int)MathF.Floor(at);
        var share = Curves.SmoothStep(at - step);
        return (Noise.Hash(step, axis, 17) * (1f - share) + Noise.Hash(step + 1, axis, 17) * share) * 2f - 1f;
    }

    private readonly record struct Jolt(Vector3 Strength, float Begin, float Seconds, int Salt);
}
