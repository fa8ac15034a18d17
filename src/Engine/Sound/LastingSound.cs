using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound.Playing;

namespace Velmoor.Engine.Sound;

/// <summary>A sound that goes on until it is stopped.</summary>
public sealed class LastingSound
{
    private const float FadeSeconds = 0.35f;
    private const float MusicFadeSeconds = 1.5f;

    private readonly SoundEvent _sound;
    private readonly Transform? _source;
    private Voice? _voice;
    private float _fade;

    internal LastingSound(SoundEvent sound, Transform? source)
    {
        _sound = sound;
        _source = source;
    }

    public float Volume { get; set; } = 1f;
    public bool IsStopped { get; private set; }

    /// <summary>Lets it fade out.</summary>
    public void Stop() => IsStopped = true;

    /// <summary>Sets how loud it is now. False when it is over.</summary>
    internal bool Step(SoundDesk desk, float seconds)
    {
        var change = seconds / (_sound.IsMusic ? MusicFadeSeconds : FadeSeconds);
        _fade = Math.Clamp(_fade + (IsStopped || _voice is null ? -change : change), 0f, 1f);
        if (IsStopped && _fade == 0f)
        {
            _voice?.End();
            return false;
        }

        if (!IsStopped)
            _sound.NoteWanted();

        // What is too far away gives up its voice to others.
        var isHeard = _source is null || desk.Ear.Hears(_source.Position, _sound.Reach);
        if (!isHeard)
        {
            _voice?.End();
            _voice = null;
        }
        else if (_voice is null && !IsStopped)
        {
            _voice = desk.TryStart(_sound, _source?.Position, volume: 0f);
        }

        _voice?.Place = _source?.Position;
        _voice?.Volume = Volume * _fade;
        return true;
    }
}
