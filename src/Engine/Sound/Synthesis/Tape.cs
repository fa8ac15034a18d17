namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Where layers and notes are mixed. What runs over the end of a looped tape goes on at its start, so the loop has no seam.</summary>
internal sealed class Tape(int length, bool loops)
{
    public float[] Left { get; } = new float[length];
    public float[] Right { get; } = new float[length];
    public int Length => length;
    public bool Loops => loops;

    /// <param name="pan">-1 is left, 1 is right.</param>
    public void Add(ReadOnlySpan<float> samples, int at, float level, float pan)
    {
        var angle = (pan + 1f) * MathF.PI * 0.25f;
        float left = level * MathF.Cos(angle) * 1.4142f, right = level * MathF.Sin(angle) * 1.4142f;
        for (var i = 0; i < samples.Length; i++, at++)
        {
            if (at >= length)
            {
                if (!loops)
                    return;
                at %= length;
            }

            Left[at] += samples[i] * left;
            Right[at] += samples[i] * right;
        }
    }
}
