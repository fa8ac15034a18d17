using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound.Playing;

namespace Velmoor.Engine.Sound;

/// <summary>
/// What the player hears. Sounds are made from recipes in content/sounds and go by name: "hits/Wood", "music/Town".
/// A game without a window, or on a machine without a loudspeaker, plays on silently.
/// </summary>
/// <example>
/// <code>
/// Audio.Play("interface/Tap");
/// Audio.Play("hits/Wood", enemy.Transform.Position);
/// var fire = Audio.Start("places/Campfire", camp.Transform);
/// fire.Stop();
/// </code>
/// </example>
public static class Audio
{
    [ThreadStatic] private static SoundDesk? _desk;
    [ThreadStatic] private static AudioBus[]? _buses;

    /// <summary>False for a moment after the start, while the machine opens its loudspeaker.</summary>
    public static bool IsReady => _desk is not { IsOpening: true };

    internal static AudioBus Music => Buses[0];
    internal static AudioBus Effects => Buses[1];
    private static AudioBus[] Buses => _buses ??= [new AudioBus("bus:/Music"), new AudioBus("bus:/SFX")];

    /// <summary>The bus of a path such as "bus:/Music"; null when there is none, or not yet.</summary>
    public static AudioBus? FindBus(string path) => IsReady ? Array.Find(Buses, bus => bus.Path == path) : null;

    /// <summary>For checks of content.</summary>
    public static bool Has(string name) => SoundBook.Has(name);

    /// <summary>Plays a sound once. With a place in the world it is the softer the farther that is from what the camera looks at.</summary>
    /// <exception cref="ArgumentException">There is no such sound, or it never ends.</exception>
    public static void Play(string name, Vector3? place = null, float volume = 1f)
    {
        var sound = SoundBook.Get(name);
        if (sound.Lasts)
            throw new ArgumentException($"\"{name}\" never ends by itself: use Start");
        _desk?.Play(sound, place, volume);
    }

    /// <summary>Starts a sound that lasts until it is stopped, and moves along with a transform.</summary>
    /// <exception cref="ArgumentException">There is no such sound, or it ends by itself.</exception>
    public static LastingSound Start(string name, Transform? source = null, float volume = 1f)
    {
        var sound = SoundBook.Get(name);
        if (!sound.Lasts)
            throw new ArgumentException($"\"{name}\" ends by itself: use Play");

        var lasting = new LastingSound(sound, source) { Volume = volume };
        _desk?.Add(lasting);
        return lasting;
    }

    /// <summary>Lets go of the music and the loops that were not heard for some minutes. Call it before garbage is collected.</summary>
    public static void ForgetUnwanted()
    {
        if (_desk is null)
            return;
        foreach (var sound in SoundBook.All)
            sound.ForgetUnwanted();
    }

    /// <summary>Nobody plays: the music fades out, and comes back with the player.</summary>
    internal static void Pause(bool paused) => _desk?.IsPaused = paused;

    /// <summary>Lets the player of this game hear it.</summary>
    internal static void Open(GameHost game)
    {
        var mixer = new Mixer();
        Open(game, mixer, new Loudspeaker(mixer));
    }

    /// <summary>Without a loudspeaker somebody else has to listen to the mixer.</summary>
    internal static void Open(GameHost game, Mixer mixer, Loudspeaker? loudspeaker) => _desk = game.Join(new SoundDesk(mixer, loudspeaker));
}

/// <summary>Many sounds behind one knob.</summary>
public sealed class AudioBus(string path)
{
    public string Path => path;

    /// <summary>0 is silent, 1 is as loud as it was made.</summary>
    public float Volume { get; set => field = Math.Clamp(value, 0f, 1f); } = 1f;

    /// <summary>Half the way on a knob should sound half as loud, which takes a quarter of the swing.</summary>
    internal float Gain => Volume * Volume;
}
