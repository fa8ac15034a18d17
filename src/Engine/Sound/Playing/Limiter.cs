using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>
/// Keeps many sounds at once below what a loudspeaker can take. It holds them back for a moment, so it can turn down softly
/// before a peak instead of cutting it off.
/// </summary>
internal sealed class Limiter
{
    private const float Ceiling = 0.83f; // between two samples the wave itself swings a little higher
    private const int Length = 2 * (Synth.Rate / 400); // of a block, left and right in turn
    private const float Recovery = 1.012f; // louder by at most this from block to block: back to full within half a second

    private float[] _heard = new float[Length], _next = new float[Length], _coming = new float[Length];
    private float _nextLimit = 1f;
    private float _from = 1f, _to = 1f; // the gain glides through the block that is heard
    private int _at;

    public void Run(Span<float> stereo)
    {
        foreach (ref var sample in stereo)
        {
            if (_at == Length)
                BeginBlock();
            _coming[_at] = sample;
            sample = _heard[_at] * (_from + (_to - _from) * _at / Length);
            _at++;
        }
    }

    /// <summary>Between two blocks the gain fits both of them, so it fits all the way.</summary>
    private void BeginBlock()
    {
        (_heard, _next, _coming) = (_next, _coming, _heard);
        var peak = Ceiling;
        foreach (var sample in _next)
            peak = MathF.Max(peak, MathF.Abs(sample));
        var limit = Ceiling / peak;
        _from = _to;
        _to = MathF.Min(_from * Recovery, MathF.Min(_nextLimit, limit));
        _nextLimit = limit;
        _at = 0;
    }
}
