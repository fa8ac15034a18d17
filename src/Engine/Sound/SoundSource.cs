using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound.Playing;

namespace Velmoor.Engine.Sound;

/// <summary>
/// Sounds where its object stands. A lasting sound, such as a campfire, goes on as long as the object is in play. Any
/// other waits for <see cref="Play"/>: <c>lever.OnPulled.Wire(sound.Play)</c>.
/// </summary>
public sealed class SoundSource : Component
{
    private LastingSound? _sound;

    /// <summary>By name, as for <see cref="Audio"/>.</summary>
    public required string Sound { get; set; }

    public float Volume { get; set; } = 1f;

    protected override void OnActivated()
    {
        if (SoundBook.Get(Sound).Lasts)
            _sound = Audio.Start(Sound, Transform, Volume);
    }

    protected override void OnDeactivated() => _sound?.Stop();

    public void Play() => Audio.Play(Sound, Transform.Position, Volume);
}
