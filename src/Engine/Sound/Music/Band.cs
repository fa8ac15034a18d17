using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Music;

/// <summary>Plays pieces of music. All players practise at the same time, for a player of the game waits for them.</summary>
internal sealed class Band(Instruments instruments)
{
    private const float InstrumentLoudness = -18f;

    /// <summary>The whole piece, ready to loop.</summary>
    public Tape Play(Piece piece)
    {
        var form = Arrangement.Of(piece);
        var layersOf = form.Notes.Keys.ToDictionary(name => name, name => instruments.Get(piece.Players[name].Instrument));
        var parts = form.Notes.AsParallel().AsOrdered().Select(part =>
        {
            var player = piece.Players[part.Key];
            return (player, Perform(piece, player, layersOf[part.Key], part.Value));
        });
        var length = (int)(form.Beats * piece.SecondsPerBeat * Synth.Rate);
        var tape = new Tape(length, loops: true);
        using var sent = new Tape(length, loops: true);
        foreach (var (player, sounds) in parts)
        {
            foreach (var (samples, at, level) in sounds)
            {
                tape.Add(samples.All, at, level, player.Pan);
                sent.Add(samples.All, at, level * player.Room, player.Pan * 0.5f);
            }

            foreach (var (samples, _, _) in sounds)
                samples.Dispose(); // only now: a note that comes again is the same one
        }

        Room.Answer(sent, tape, piece.RoomSeconds, 1f);
        return tape;
    }

    /// <summary>One player's part. People are never quite on the beat nor quite even. They are, together, at the start of a bar.</summary>
    private static List<(Samples Samples, int At, float Level)> Perform(Piece piece, Player player, Layer[] layers, List<Note> notes)
    {
        var noise = new SoundNoise((uint)notes.Count);
        var gain = player.Level * Balance(layers, player);
        var played = new Dictionary<(int Key, int Hold, int Take), Samples>(); // most notes come again
        var sounds = new List<(Samples, int, float)>();
        for (var i = 0; i < notes.Count; i++)
        {
            var note = notes[i];
            var hold = (int)(note.Length * piece.SecondsPerBeat * 0.96f * 100f);
            if (!played.TryGetValue((note.Key, hold, i % 2), out var samples))
                played[(note.Key, hold, i % 2)] = samples = Synth.Render(layers, Pitch.Transpose(note.Key), hold / 100f, ref noise);

            var isDownbeat = note.Start % piece.Beats < 0.01f;
            var late = isDownbeat ? 0f : (noise.Next() + 1f) * 0.004f;
            var level = gain * note.Strength * (isDownbeat ? 1.06f : 0.96f + noise.Next() * 0.08f);
            sounds.Add((samples, (int)((Swung(note.Start, piece.Swing) * piece.SecondsPerBeat + late) * Synth.Rate), level));
        }

        return sounds;
    }

    private static float Swung(float beat, float swing)
    {
        var part = beat % 1f;
        return beat - part + (part < 0.5f ? part * (1f + swing) : 0.5f + 0.5f * swing + (part - 0.5f) * (1f - swing));
    }

    /// <summary>Makes all instruments equally loud where they play, so that a player's level means the same for each.</summary>
    private static float Balance(Layer[] layers, Player player)
    {
        Pitch.TryRead(player.From, out var from);
        var noise = new SoundNoise(1);
        using var samples = Synth.Render(layers, Pitch.Transpose(from + 7), hold: 0.4f, ref noise);
        using var tape = new Tape(samples.Length, loops: false);
        tape.Add(samples.All, at: 0, level: 1f, pan: 0f);
        return Loudness.Gain(InstrumentLoudness - Loudness.OfLoudest(Loudness.Moment, tape));
    }
}
