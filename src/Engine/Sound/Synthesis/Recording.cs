namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>A finished sound, ready to be played. Both ears share one array when they hear the same.</summary>
internal sealed class Recording
{
    private const float Silence = 0.0003f; // 70 decibels down
    private const float Knee = 0.7f; // up to here peaks stay as they are

    private Recording(short[] left, short[] right, bool loops)
    {
        Left = left;
        Right = right;
        Loops = loops;
    }

    public short[] Left { get; }
    public short[] Right { get; }
    public bool Loops { get; }
    public int Length => Left.Length;
    public float Seconds => (float)Length / Synth.Rate;

    /// <summary>Brings a tape to a loudness and rounds off what would be too much for the loudspeaker.</summary>
    public static Recording Of(Tape tape, float gain)
    {
        var length = tape.Loops ? tape.Length : AudibleLength(tape, gain);
        var left = Press(tape.Left[..length], gain);
        var right = tape.Left.SequenceEqual(tape.Right) ? left : Press(tape.Right[..length], gain);
        return new Recording(left, right, tape.Loops);
    }

    /// <summary>A tail that nobody hears would only take a voice from others.</summary>
    private static int AudibleLength(Tape tape, float gain)
    {
        var left = tape.Left;
        var right = tape.Right;
        var last = tape.Length - 1;
        while (last > 0 && Math.Max(MathF.Abs(left[last]), MathF.Abs(right[last])) * gain < Silence)
            last--;
        return last + 1;
    }

    private static short[] Press(ReadOnlySpan<float> samples, float gain)
    {
        var pressed = new short[samples.Length];
        for (var i = 0; i < samples.Length; i++)
            pressed[i] = (short)(Tame(samples[i] * gain) * 32767f);
        return pressed;
    }

    /// <summary>Never reaches 0.95, however loud.</summary>
    public static float Tame(float sample)
    {
        var over = MathF.Abs(sample) - Knee;
        return over <= 0f ? sample : MathF.CopySign(Knee + 0.25f * MathF.Tanh(over * 4f), sample);
    }
}
