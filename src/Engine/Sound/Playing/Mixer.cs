using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>All voices of a game, added up into one stereo sound.</summary>
internal sealed class Mixer
{
    private const int VoiceCount = 40;
    private const float FullLevel = 2.1f; // recordings leave room for others; all together fill it
    private const float PauseSeconds = 0.7f;
    private const float CloseSeconds = 0.12f;

    private readonly Voice[] _voices = [.. Enumerable.Range(0, VoiceCount).Select(_ => new Voice())];
    private readonly Limiter _limiter = new();

    private volatile bool _isPaused, _isClosing;
    private volatile int _silence; // in samples, since all has faded out
    private float _level = 1f; // where the loudspeaker's thread has got to

    /// <summary>All fades out, stands still, and comes back softly where it stopped.</summary>
    public bool IsPaused { set => _isPaused = value; }

    /// <summary>Nothing is left to be heard of what was paused or closed, not even of what the loudspeaker was given in advance.</summary>
    public bool IsSilent => _silence > Synth.Rate / 20;

    public ReadOnlySpan<Voice> Voices => _voices;

    public Voice? FindFree() => Array.Find(_voices, static voice => voice.IsFree);

    /// <summary>All fades out quickly, for good.</summary>
    public void Close() => _isClosing = true;

    /// <summary>What is heard next, left and right in turn. It runs on the loudspeaker's thread, beside the game.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        var isEnding = _isPaused || _isClosing;
        _silence = isEnding && _level == 0f ? Math.Min(_silence + stereo.Length / 2, Synth.Rate) : 0;
        if (_silence > 0)
            return;

        foreach (var voice in _voices)
            voice.Mix(stereo);
        var step = (isEnding ? -1f : 1f) / ((_isClosing ? CloseSeconds : PauseSeconds) * Synth.Rate);
        for (var i = 0; i < stereo.Length; i += 2)
        {
            _level = Math.Clamp(_level + step, 0f, 1f);
            stereo[i] *= _level * FullLevel;
            stereo[i + 1] *= _level * FullLevel;
        }

        _limiter.Run(stereo);
    }
}
