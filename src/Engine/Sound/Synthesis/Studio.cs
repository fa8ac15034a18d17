using Velmoor.Engine.Sound.Music;

namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Makes recordings from recipes and pieces of music. Works on any thread.</summary>
internal sealed class Studio(IReadOnlyDictionary<string, Layer[]> instruments)
{
    private const float ShortSound = 0.2f; // the ear needs about this long to judge loudness
    private const float Phrase = 3f;
    private const float InstrumentLoudness = -18f;

    /// <summary>One take of a recipe, as loud as its group wants it.</summary>
    public Recording Record(Recipe recipe, RecipeGroup group, int take)
    {
        var grain = new Grain((uint)(take * 7919 + recipe.Layers.Length));
        var vary = take == 0 ? 1f : MathF.Pow(2f, grain.Next() * group.Vary / 12f);
        var parts = new List<(float[] Samples, int At, float Level)>();
        foreach (var layer in recipe.Layers)
            Play(layer, vary, parts, ref grain);

        var loops = recipe.LoopSeconds > 0f;
        var seconds = loops ? recipe.LoopSeconds : recipe.Room > 0f ? recipe.RoomSeconds : 0f;
        var length = (int)(seconds * Synth.Rate) + (loops ? 0 : parts.Max(part => part.At + part.Samples.Length));
        var tape = new Tape(length, loops);
        foreach (var (samples, at, level) in parts)
            tape.Add(samples, at, level, pan: 0f);
        if (recipe.Room > 0f)
        {
            var dry = new Tape(length, loops);
            tape.Left.CopyTo(dry.Left, 0);
            tape.Right.CopyTo(dry.Right, 0);
            Room.Answer(dry, tape, recipe.RoomSeconds, recipe.Room);
        }

        var loudness = Loudness.OfLoudest(loops ? recipe.LoopSeconds : ShortSound, tape);
        return Recording.Of(tape, Decibels(group.Loudness + recipe.Louder - loudness));
    }

    /// <summary>A whole piece, ready to loop.</summary>
    public Recording Record(Piece piece, float loudness)
    {
        var tape = Play(piece);
        return Recording.Of(tape, Decibels(loudness - Loudness.OfLoudest(Phrase, tape)));
    }

    public Tape Play(Piece piece)
    {
        var secondsPerBeat = 60f / piece.BeatsPerMinute;
        var form = Arrangement.Of(piece);
        var length = (int)(form.Beats * secondsPerBeat * Synth.Rate);
        var tape = new Tape(length, loops: true);
        var sent = new Tape(length, loops: true);
        var grain = new Grain(1);
        foreach (var (name, notes) in form.Notes)
        {
            var player = piece.Players[name];
            var layers = Instrument(player.Instrument);
            var played = new Dictionary<(int Key, int Hold, int Take), float[]>(); // most notes come again
            var gain = player.Level * Balance(layers, player);
            for (var i = 0; i < notes.Count; i++)
            {
                var note = notes[i];
                var hold = (int)(note.Length * secondsPerBeat * 0.96f * 100f);
                if (!played.TryGetValue((note.Key, hold, i % 2), out var samples))
                    played[(note.Key, hold, i % 2)] = samples = Play(layers, Pitch.Transpose(note.Key), hold / 100f, ref grain);

                // People are never quite on the beat nor quite even. They are, together, at the start of a bar.
                var isDownbeat = note.Start % piece.Beats < 0.01f;
                var late = isDownbeat ? 0f : (grain.Next() + 1f) * 0.004f;
                var level = gain * note.Strength * (isDownbeat ? 1.06f : 0.96f + grain.Next() * 0.08f);
                var start = Swung(note.Start, piece.Swing) * secondsPerBeat + late;
                tape.Add(samples, (int)(start * Synth.Rate), level, player.Pan);
                sent.Add(samples, (int)(start * Synth.Rate), level * player.Room, player.Pan * 0.5f);
            }
        }

        Room.Answer(sent, tape, piece.RoomSeconds, 1f);
        return tape;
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
        var grain = new Grain(1);
        var samples = Play(layers, Pitch.Transpose(from + 7), hold: 0.4f, ref grain);
        var tape = new Tape(samples.Length, loops: false);
        tape.Add(samples, at: 0, level: 1f, pan: 0f);
        return Decibels(InstrumentLoudness - Loudness.OfLoudest(ShortSound, tape));
    }

    private static float[] Play(Layer[] layers, float transpose, float hold, ref Grain grain)
    {
        float[] sum = [];
        foreach (var layer in layers)
        {
            var samples = Synth.Render(layer, transpose, hold, ref grain);
            var at = (int)(layer.At * Synth.Rate);
            if (at + samples.Length > sum.Length)
                Array.Resize(ref sum, at + samples.Length);
            for (var i = 0; i < samples.Length; i++)
                sum[at + i] += samples[i] * layer.Level;
        }

        return sum;
    }

    /// <summary>A layer of an effect: its tune, its repeats, or just itself.</summary>
    private void Play(Layer layer, float vary, List<(float[] Samples, int At, float Level)> parts, ref Grain grain)
    {
        if (layer.Notes.Length > 0)
        {
            Layer[] players = layer.Instrument.Length > 0 ? Instrument(layer.Instrument) : [layer with { At = 0f, Level = 1f }];
            var steps = layer.Notes.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length;
            foreach (var note in Score.Read(layer.Notes, barCount: 1, beats: steps, chords: [], from: 0))
            {
                var samples = Play(players, Pitch.Transpose(note.Key) * vary, note.Length * layer.Step, ref grain);
                parts.Add((samples, (int)((layer.At + note.Start * layer.Step) * Synth.Rate), layer.Level * note.Strength));
            }

            return;
        }

        for (var i = 0; i < layer.Repeat; i++)
        {
            var scatter = i == 0 ? 0f : layer.Scatter;
            var transpose = vary * MathF.Pow(2f, grain.Next() * scatter * 0.5f);
            var at = layer.At + layer.Every * (i + grain.Next() * scatter * 0.5f);
            var level = layer.Level * (1f - scatter * 0.4f * (grain.Next() + 1f));
            parts.Add((Synth.Render(layer with { Follow = true }, transpose, layer.Hold, ref grain), (int)(Math.Max(0f, at) * Synth.Rate), level));
        }
    }

    private Layer[] Instrument(string name) =>
        instruments.TryGetValue(name, out var layers) ? layers : throw new FormatException($"found instrument \"{name}\", expected one of instruments.json");

    private static float Decibels(float decibels) => MathF.Pow(10f, decibels / 20f);
}
