using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>All voices of a game, added up into one stereo sound.</summary>
internal sealed class Mixer
{
    private const int VoiceCount = 40;
    private const float FadeStep = 1f / (0.7f * Synth.Rate);

    private readonly Voice[] _voices = [.. Enumerable.Range(0, VoiceCount).Select(_ => new Voice())];

    private volatile bool _isPaused;
    private float _level = 1f; // where the loudspeaker's thread has got to

    /// <summary>All fades out, stands still, and comes back softly where it stopped.</summary>
    public bool IsPaused { set => _isPaused = value; }

    public ReadOnlySpan<Voice> Voices => _voices;

    public Voice? FindFree() => Array.Find(_voices, static voice => voice.IsFree);

    /// <summary>What is heard next, left and right in turn. It runs on the loudspeaker's thread, beside the game.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        if (_isPaused && _level == 0f)
            return;

        foreach (var voice in _voices)
            voice.Mix(stereo);
        for (var i = 0; i < stereo.Length; i++)
        {
            if (i % 2 == 0)
                _level = Math.Clamp(_level + (_isPaused ? -FadeStep : FadeStep), 0f, 1f);
            stereo[i] = Recording.Tame(stereo[i] * _level);
        }
    }
}
