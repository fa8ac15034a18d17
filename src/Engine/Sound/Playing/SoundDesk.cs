/*
 * A one-off sound comes in through Play, which tries to give it a voice at once and otherwise
 * leaves it in a queue that Step tries again each frame. Lasting sounds are stepped from their own
 * list and get voices through TryStart. Step moves the ear first and sets the volumes last, so
 * they fit this frame's ear and the voices that have just started. The samples themselves are
 * mixed on the loudspeaker's thread.
 */
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>Gives the sounds of a game their voices and sets each frame how loud they are.</summary>
internal sealed class SoundDesk(Mixer mixer, Loudspeaker? loudspeaker) : EngineSystem
{
    private const float FullestVolume = 1.5f; // of many that were joined
    private const float MaxDelay = 0.15f; // a blow that is heard later than this belongs to nothing that is seen
    private const float MaxDelayEverywhere = 1f; // a fanfare is made when it is first asked for, and is better late than lost
    private const float HushedMusicVolume = 0.35f;

    private readonly List<LastingSound> _lasting = [];
    private readonly List<Waiting> _waiting = [];
    /// <summary>
    /// Glides between HushedMusicVolume and 1, and scales only sounds that are music.
    /// </summary>
    private float _music = 1f;
    private int _turn;

    public override FramePhase Phase => FramePhase.Sound;
    public bool IsOpening => loudspeaker is { IsOpening: true };
    public Ear Ear { get; private set; }
    public bool IsPaused { set => mixer.IsPaused = value; }
    /// <summary>
    /// A desk without a loudspeaker still gives out voices. One whose loudspeaker is opening or has
    /// no output gives out none.
    /// </summary>
    private bool IsHeard => loudspeaker is null or { IsOpen: true };

    public override void Dispose() => loudspeaker?.Dispose();

    public void Add(LastingSound sound) => _lasting.Add(sound);

    public void Play(SoundEvent sound, Vector3? place, float volume)
    {
        // Judged by the ear of the last Step. What is out of reach now is dropped, not queued,
        // even if the ear comes nearer a moment later.
        if (!IsHeard || (place is { } from && !Ear.Hears(from, sound.Reach)))
            return;

        var waiting = new Waiting(sound, place, volume, Time.RealNow);
        if (!TryPlay(waiting))
            _waiting.Add(waiting);
    }

    /// <summary>The voice that plays it, or null when none is free or the sound is not ready.</summary>
    public Voice? TryStart(SoundEvent sound, Vector3? place, float volume)
    {
        // Take comes first because asking is what sets off the recording, even while no voice is
        // free.
        if (sound.Take(_turn) is not { } recording || mixer.FindFree() is not { } voice)
            return null;

        _turn++;
        // SetVolume reads what Prepare is given, and Start comes last so that the voice does not
        // begin with the volume of its previous sound.
        voice.Prepare(sound, place, volume, Time.RealNow);
        SetVolume(voice);
        voice.Start(recording);
        return voice;
    }

    protected internal override void Step()
    {
        if (!IsHeard)
        {
            // The others stay in the list, so they can begin once the loudspeaker is open.
            _lasting.RemoveAll(static sound => sound.IsStopped);
            return;
        }

        Ear = Ear.Now;
        for (var i = _waiting.Count - 1; i >= 0; i--)
        {
            var isEverywhere = _waiting[i].Place is null || _waiting[i].Sound.Reach <= 0f;
            // The try comes before the look at the clock, so a request that is already too old
            // still gets one last chance after a slow frame.
            if (TryPlay(_waiting[i]) || Time.RealNow > _waiting[i].Since + (isEverywhere ? MaxDelayEverywhere : MaxDelay))
                _waiting.RemoveAt(i);
        }

        for (var i = _lasting.Count - 1; i >= 0; i--)
        {
            if (!_lasting[i].Step(this, Time.UnscaledDelta))
                _lasting.RemoveAt(i);
        }

        SetVolumes();
    }

    private bool TryPlay(in Waiting wanted)
    {
        var count = 0;
        Voice? oldest = null;
        foreach (var voice in mixer.Voices)
        {
            if (voice.IsFree || voice.IsEnding || voice.Sound != wanted.Sound)
                continue;
            // Joining makes the running voice louder instead of using another. With JoinSeconds at
            // 0.05, a second blow 0.03 s after the first joins it; with 0, none does.
            if (Time.RealNow - voice.Started < wanted.Sound.JoinSeconds)
            {
                voice.Join(wanted.Volume, FullestVolume);
                return true;
            }

            count++;
            if (oldest is null || voice.Started < oldest.Started)
                oldest = voice;
        }

        // True means the request is settled, so an outplayed fanfare is dropped instead of waiting
        // its turn.
        if (wanted.Sound.HushesMusic && IsOutplayed(wanted.Sound))
            return true;
        if (TryStart(wanted.Sound, wanted.Place, wanted.Volume) is null)
            return false;

        // The count leaves out the new voice. With AtOnce at 2 and two already sounding, the third
        // starts and the oldest ends. Ending it only after the start keeps the old sound if the
        // new one cannot play yet.
        if (count >= wanted.Sound.AtOnce)
            oldest!.End();
        return true;
    }

    /// <summary>Two fanfares at once would be in two keys, so only the one that goes on longer is heard.</summary>
    private bool IsOutplayed(SoundEvent fanfare)
    {
        // Without a recording its length is unknown, so no other fanfare is ended for it yet.
        if (fanfare.Take(_turn) is not { } recording)
            return false;

        foreach (var voice in mixer.Voices)
        {
            if (voice.IsFree || voice.IsEnding || !voice.Sound!.HushesMusic)
                continue;
            // If the running one has 3 s left, a new one of 2 s is dropped, while one of 4 s ends
            // it and plays.
            if (voice.Ends > Time.RealNow + recording.Seconds)
                return true;
            voice.End();
        }

        return false;
    }

    private void SetVolumes()
    {
        var isHushed = false;
        foreach (var voice in mixer.Voices)
            isHushed |= !voice.IsFree && voice.Sound!.HushesMusic;
        // Down from 1 to 0.35 takes about 0.16 s, back up 1.3 s. A fanfare that is fading out
        // still hushes until its voice is free.
        _music = isHushed ? Math.Max(HushedMusicVolume, _music - Time.UnscaledDelta * 4f) : Math.Min(1f, _music + Time.UnscaledDelta * 0.5f);

        foreach (var voice in mixer.Voices)
        {
            if (!voice.IsFree)
                SetVolume(voice);
        }
    }

    private void SetVolume(Voice voice)
    {
        var volume = voice.Volume * (voice.Sound!.IsMusic ? Audio.Music.Gain * _music : Audio.Effects.Gain);
        // An effect of volume 1 straight ahead at half its reach arrives at each ear with 0.5 *
        // 0.5 = 0.25, before the effects' gain.
        var (left, right) = Ear.Hear(voice.Place, voice.Sound.Reach);
        voice.Set(left * volume, right * volume);
    }

    private readonly record struct Waiting(SoundEvent Sound, Vector3? Place, float Volume, float Since);
}
