/*
 * Renders a recipe's layers to loose parts, mixes them onto one tape, adds the room and brings the
 * whole to the loudness its group asks for. Record calls Play once per layer, and Play fills the
 * list of parts. One noise generator runs through it all, so the order of draws decides how a take
 * sounds.
 */
using Velmoor.Engine.Sound.Music;

namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Makes recordings from recipes, on any thread.</summary>
internal sealed class Studio(Instruments instruments)
{
    /// <summary>One take of a recipe, as loud as its group wants it.</summary>
    public Recording Record(SoundRecipe recipe, RecipeGroup group, int take)
    {
        var noise = new SoundNoise((uint)(take * 7919 + recipe.Layers.Length));
        // Take 0 stays as written; with Vary at 1 the others land within a half-tone, factors
        // 0.944 to 1.059.
        var vary = take == 0 ? 1f : MathF.Pow(2f, noise.Next() * group.Vary / 12f);
        var parts = new List<(Samples Samples, int At, float Level)>();
        foreach (var layer in recipe.Layers)
            Play(layer, vary, parts, ref noise);

        var loops = recipe.LoopSeconds > 0f;
        var seconds = loops ? recipe.LoopSeconds : recipe.Room > 0f ? recipe.RoomSeconds : 0f;
        // A loop is exactly as long as asked; anything else lasts until its latest part ends, plus
        // the room's tail.
        var length = (int)(seconds * Synth.Rate) + (loops ? 0 : parts.Max(part => part.At + part.Samples.Length));
        using var tape = new Tape(length, loops);
        foreach (var (samples, at, level) in parts)
        {
            tape.Add(samples.All, at, level, pan: 0f);
            samples.Dispose();
        }

        if (recipe.Room > 0f)
        {
            // The room reads this copy while it adds to the tape; reading the tape itself would
            // feed its answer back in.
            using var dry = new Tape(length, loops);
            tape.Left.CopyTo(dry.Left);
            tape.Right.CopyTo(dry.Right);
            Room.Answer(dry, tape, recipe.RoomSeconds, recipe.Room);
        }

        var loudness = Loudness.OfLoudest(loops ? recipe.LoopSeconds : Loudness.Moment, tape);
        return Recording.Of(tape, Loudness.Gain(group.Loudness + recipe.Louder - loudness));
    }

    /// <summary>A layer of an effect: its tune, its repeats, or just itself.</summary>
    private void Play(Layer layer, float vary, List<(Samples Samples, int At, float Level)> parts, ref SoundNoise noise)
    {
        if (layer.Notes.Length > 0)
        {
            // At and Level are applied to each note below, so a layer that plays itself must not
            // bring them in twice.
            Layer[] players = layer.Instrument.Length > 0 ? instruments.Get(layer.Instrument) : [layer with { At = 0f, Level = 1f }];
            var steps = layer.Notes.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length;
            foreach (var note in Score.Read(layer.Notes, barCount: 1, beats: steps, chords: [], from: 0))
            {
                var samples = Synth.Render(players, Pitch.Transpose(note.Key) * vary, note.Length * layer.Step, ref noise);
                parts.Add((samples, (int)((layer.At + note.Start * layer.Step) * Synth.Rate), layer.Level * note.Strength));
            }

            return;
        }

        for (var i = 0; i < layer.Repeat; i++)
        {
            // The first is never scattered; at Scatter 1 later ones move by up to six half-tones
            // and half of Every, and sink to 0.2 of the level at least.
            var scatter = i == 0 ? 0f : layer.Scatter;
            var transpose = vary * MathF.Pow(2f, noise.Next() * scatter * 0.5f);
            var at = layer.At + layer.Every * (i + noise.Next() * scatter * 0.5f);
            var level = layer.Level * (1f - scatter * 0.4f * (noise.Next() + 1f));
            parts.Add((Synth.Render(layer with { Follow = true }, transpose, layer.Hold, ref noise), (int)(Math.Max(0f, at) * Synth.Rate), level));
        }
    }
}
