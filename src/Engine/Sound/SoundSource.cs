using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Sound;

/// <summary>A lasting sound where its object stands, such as a campfire. It goes on as long as the object is in play.</summary>
public sealed class SoundSource : Component
{
    private LastingSound? _sound;

    /// <summary>By name, as for <see cref="Audio"/>.</summary>
    public required string Sound { get; set; }

    protected override void OnActivated() => _sound = Audio.Start(Sound, Transform);

    protected override void OnDeactivated() => _sound?.Stop();
}
