namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>How loud something sounds to people, in decibels below full (the weighting of ITU-R BS.1770).</summary>
internal static class Loudness
{
    /// <summary>The ear needs about this long to judge a short sound.</summary>
    public const float Moment = 0.2f;

    /// <summary>By how much to multiply samples for a change in decibels.</summary>
    public static float Gain(float decibels) => MathF.Pow(10f, decibels / 20f);

    /// <summary>The loudest stretch of this length. A shorter sound counts as if silence followed it.</summary>
    public static float OfLoudest(float seconds, Tape tape)
    {
        var window = (int)(seconds * Synth.Rate);
        using var weighed = new Samples(tape.Length);
        var energy = weighed.All;
        Weigh(tape.Left, energy);
        Weigh(tape.Right, energy);

        double inside = 0d, most = 0d;
        for (var i = 0; i < energy.Length; i++)
        {
            inside += energy[i];
            if (i >= window)
                inside -= energy[i - window];
            most = Math.Max(most, inside);
        }

        return -0.691f + 10f * MathF.Log10((float)(most / window) + 1e-12f);
    }

    /// <summary>Treble counts more and deep bass less, as in the ear; adds the squares.</summary>
    private static void Weigh(ReadOnlySpan<float> samples, Span<float> energy)
    {
        // The two stages of the standard, worked out for any sample rate.
        var k = Math.Tan(Math.PI * 1681.974450955533d / Synth.Rate);
        const double High = 1.584864701130855d, Mid = 1.258720930232562d, Q = 0.7071752369554196d;
        var scale = 1d + k / Q + k * k;
        double b0 = (High + Mid * k / Q + k * k) / scale, b1 = 2d * (k * k - High) / scale, b2 = (High - Mid * k / Q + k * k) / scale;
        double a1 = 2d * (k * k - 1d) / scale, a2 = (1d - k / Q + k * k) / scale;

        var deep = Math.Tan(Math.PI * 38.13547087602444d / Synth.Rate);
        const double DeepQ = 0.5003270373238773d;
        var deepScale = 1d + deep / DeepQ + deep * deep;
        double c1 = 2d * (deep * deep - 1d) / deepScale, c2 = (1d - deep / DeepQ + deep * deep) / deepScale;

        double x1 = 0d, x2 = 0d, y1 = 0d, y2 = 0d, z1 = 0d, z2 = 0d;
        for (var i = 0; i < samples.Length; i++)
        {
            var x = samples[i];
            var y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            var z = y - 2d * y1 + y2 - c1 * z1 - c2 * z2;
            (x2, x1, y2, y1, z2, z1) = (x1, x, y1, y, z1, z);
            energy[i] += (float)(z * z);
        }
    }
}
