namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Where layers and notes are mixed. What runs over the end of a looped tape goes on at its start, so the loop has no seam.</summary>
internal sealed class Tape(int length, bool loops) : IDisposable
{
    private readonly Samples _left = new(length);
    private readonly Samples _right = new(length);

    public Span<float> Left => _left.All;
    public Span<float> Right => _right.All;
    public int Length => length;
    public bool Loops => loops;

    public void Dispose()
    {
        _left.Dispose();
        _right.Dispose();
    }

    /// <param name="pan">-1 is left, 1 is right.</param>
    public void Add(ReadOnlySpan<float> samples, int at, float level, float pan)
    {
        var angle = (pan + 1f) * MathF.PI * 0.25f;
        float left = level * MathF.Cos(angle) * 1.4142f, right = level * MathF.Sin(angle) * 1.4142f;
        var leftEar = Left;
        var rightEar = Right;
        for (var i = 0; i < samples.Length; i++, at++)
        {
            if (at >= length)
            {
                if (!loops)
                    return;
                at %= length;
            }

            leftEar[at] += samples[i] * left;
            rightEar[at] += samples[i] * right;
        }
    }
}
