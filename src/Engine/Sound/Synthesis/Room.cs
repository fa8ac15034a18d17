namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>The room a sound stands in: eight echoes that keep feeding each other until they are a soft tail.</summary>
internal sealed class Room
{
    private const float Walls = 0.6f; // they swallow the treble

    private static readonly int[] Lengths = [1031, 1201, 1361, 1549, 1747, 1951, 2153, 2371]; // primes: no echo falls on another

    /// <summary>Sends each of four lines into all four, at half the strength, so the whole gets no louder.</summary>
    private static readonly Matrix4x4 Spread = new Matrix4x4(1f, 1f, 1f, 1f, 1f, -1f, 1f, -1f, 1f, 1f, -1f, -1f, 1f, -1f, -1f, 1f) * 0.5f;

    private readonly float[][] _lines = [.. Lengths.Select(length => new float[length])];
    private readonly int[] _at = new int[8];
    private readonly Vector4 _keepLow, _keepHigh; // the eight lines as two fours
    private readonly float _open;
    private Vector4 _low, _high;

    /// <param name="seconds">Until the tail is gone.</param>
    private Room(float seconds)
    {
        float[] keep = [.. Lengths.Select(length => MathF.Exp(-6.9f * length / (seconds * Synth.Rate)))];
        _keepLow = new Vector4(keep.AsSpan(0, 4));
        _keepHigh = new Vector4(keep.AsSpan(4, 4));
        _open = 0.35f / MathF.Sqrt(seconds); // a large room rings longer, not louder
    }

    /// <summary>Adds the room's answer to <paramref name="sent"/> onto the tape.</summary>
    public static void Answer(Tape sent, Tape onto, float seconds, float level)
    {
        var room = new Room(seconds);
        if (sent.Loops) // it starts with the tail of its own end in the room
            room.Run(sent, onto, 0f, from: Math.Max(0, sent.Length - (int)(seconds * Synth.Rate)));
        room.Run(sent, onto, level, from: 0);
    }

    private void Run(Tape sent, Tape onto, float level, int from)
    {
        Span<float> lines = stackalloc float[8];
        ReadOnlySpan<float> sentLeft = sent.Left, sentRight = sent.Right;
        Span<float> left = onto.Left, right = onto.Right;
        for (var i = from; i < sent.Length; i++)
        {
            for (var line = 0; line < 8; line++)
                lines[line] = _lines[line][_at[line]];
            _low += (new Vector4(lines) - _low) * Walls;
            _high += (new Vector4(lines[4..]) - _high) * Walls;
            var (low, high) = (_low * _keepLow, _high * _keepHigh);
            left[i] += (low.X + low.Z - high.X + high.Z) * level;
            right[i] += (low.Y - low.W + high.Y + high.W) * level;

            Vector4.Transform((low + high) * 0.7071f, Spread).CopyTo(lines);
            Vector4.Transform((low - high) * 0.7071f, Spread).CopyTo(lines[4..]);
            for (var line = 0; line < 8; line++)
            {
                _lines[line][_at[line]] = lines[line] + (line % 2 == 0 ? sentLeft[i] : sentRight[i]) * _open;
                _at[line] = _at[line] + 1 == Lengths[line] ? 0 : _at[line] + 1;
            }
        }
    }
}
