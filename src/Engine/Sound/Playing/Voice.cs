using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>
/// One sound that is heard just now. The game says how loud, the loudspeaker's thread plays, and neither ever waits for
/// the other: the recording, written last and taken away last, hands the voice over.
/// </summary>
internal sealed class Voice
{
    private const float Unit = 1f / 32768f;

    private Recording? _recording;
    private volatile bool _isEnding;
    private float _left, _right; // wanted by the game
    private float _leftNow, _rightNow; // where the loudspeaker's thread has got to
    private int _at;

    public SoundEvent? Sound { get; private set; }
    public float Started { get; private set; }
    public float Ends { get; private set; } // unless it loops
    public float Volume { get; set; }

    /// <summary>Null is heard everywhere.</summary>
    public Vector3? Place { get; set; }

    public bool IsFree => Volatile.Read(ref _recording) is null;
    public bool IsEnding => _isEnding;

    public void Prepare(SoundEvent sound, Vector3? place, float volume, float now)
    {
        Sound = sound;
        Place = place;
        Volume = volume;
        Started = now;
        _isEnding = false;
        _at = -1;
    }

    /// <summary>Gets as loud as two that sound together, up to a limit.</summary>
    public void Join(float volume, float most) => Volume = MathF.Max(Volume, MathF.Min(most, MathF.Sqrt(Volume * Volume + volume * volume)));

    public void Start(Recording recording)
    {
        Ends = Started + recording.Seconds;
        Volatile.Write(ref _recording, recording);
    }

    /// <summary>Stops it, without a click.</summary>
    public void End() => _isEnding = true;

    public void Set(float left, float right)
    {
        Volatile.Write(ref _left, left * Unit);
        Volatile.Write(ref _right, right * Unit);
    }

    /// <summary>Adds what is next to a piece of stereo sound. Only for the loudspeaker's thread.</summary>
    public void Mix(Span<float> stereo)
    {
        if (Volatile.Read(ref _recording) is not { } recording)
            return;

        var (left, right) = _isEnding ? (0f, 0f) : (Volatile.Read(ref _left), Volatile.Read(ref _right));
        if (_at < 0) // it begins as loud as it is meant to be
            (_at, _leftNow, _rightNow) = (0, left, right);

        var (leftStep, rightStep) = ((left - _leftNow) / (stereo.Length / 2), (right - _rightNow) / (stereo.Length / 2));
        for (var i = 0; i < stereo.Length; i += 2)
        {
            if (_at == recording.Length)
            {
                if (!recording.Loops)
                    break;
                _at = 0;
            }

            _leftNow += leftStep;
            _rightNow += rightStep;
            stereo[i] += recording.Left[_at] * _leftNow;
            stereo[i + 1] += recording.Right[_at] * _rightNow;
            _at++;
        }

        (_leftNow, _rightNow) = (left, right);
        if (_isEnding || (_at == recording.Length && !recording.Loops))
            Volatile.Write(ref _recording, null);
    }
}
