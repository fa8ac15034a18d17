using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>All voices of a game, added up into one stereo sound.</summary>
internal sealed class Mixer
{
    private const int VoiceCount = 40;

    private readonly Voice[] _voices = [.. Enumerable.Range(0, VoiceCount).Select(_ => new Voice())];

    public ReadOnlySpan<Voice> Voices => _voices;

    public Voice? FindFree() => Array.Find(_voices, static voice => voice.IsFree);

    /// <summary>What is heard next, left and right in turn. It runs on the loudspeaker's thread, beside the game.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        foreach (var voice in _voices)
            voice.Mix(stereo);
        foreach (ref var sample in stereo)
            sample = Recording.Tame(sample);
    }
}
