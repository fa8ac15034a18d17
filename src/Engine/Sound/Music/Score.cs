using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Music;

/// <summary>One note to play. Start and length are in beats.</summary>
internal readonly record struct Note(float Start, float Length, int Key, float Strength);

/// <summary>
/// Reads music as it is written in content. Bars stand between strokes, and what stands in a bar shares it evenly:
/// "G4 - B4 | D5 . ." are two bars, the first with a long G and a B.
/// </summary>
/// <remarks>
/// "-" holds the note, "." is a rest, "x" hits a drum. Over chords, 1, 2, 3 count the tones of the chord upwards from
/// where the player's hand lies, "*" is all of them, "r" the bass and "f" the fifth. "!" behind a note makes it loud, "?" soft.
/// </remarks>
internal static class Score
{
    public const int DrumKey = 69; // a drum has one pitch, its own: the recipe is written for A4

    private const float Loud = 1.35f;
    private const float Soft = 0.6f;

    public static string[] Bars(string text) => text.Split('|', StringSplitOptions.TrimEntries);

    /// <summary>The chords of a section by beat, or a complaint.</summary>
    public static List<(float Start, Chord Chord)> ReadChords(string text, float beats)
    {
        var chords = new List<(float, Chord)>();
        var bars = Bars(text);
        for (var bar = 0; bar < bars.Length; bar++)
        {
            var names = Split(bars[bar]);
            for (var i = 0; i < names.Length; i++)
            {
                var chord = Chord.Find(names[i]) ?? throw new FormatException($"bar {bar + 1}: found \"{names[i]}\", expected a chord");
                chords.Add((beats * (bar + i / (float)names.Length), chord));
            }
        }

        return chords;
    }

    /// <param name="text">Repeated from its start until the bars are full.</param>
    /// <param name="from">The lowest key of the player's hand.</param>
    public static List<Note> Read(string text, int barCount, float beats, List<(float Start, Chord Chord)> chords, int from)
    {
        var notes = new List<Note>();
        var bars = Bars(text);
        var sounding = 0; // how many notes a "-" makes longer
        for (var bar = 0; bar < barCount; bar++)
        {
            var words = Split(bars[bar % bars.Length]);
            var length = beats / words.Length;
            for (var i = 0; i < words.Length; i++)
            {
                var start = beats * bar + length * i;
                var word = words[i];
                switch (word)
                {
                    case "-":
                        for (var n = notes.Count - sounding; n < notes.Count; n++)
                            notes[n] = notes[n] with { Length = notes[n].Length + length };
                        continue;
                    case ".":
                        sounding = 0;
                        continue;
                }

                var strength = word[^1] switch { '!' => Loud, '?' => Soft, _ => 1f };
                if (strength != 1f)
                    word = word[..^1];
                var before = notes.Count;
                foreach (var key in Keys(word, chords.FindLast(chord => chord.Start <= start + 0.001f).Chord, from))
                    notes.Add(new Note(start, length, key, strength));
                sounding = notes.Count - before;
                if (sounding == 0)
                    throw new FormatException($"bar {bar + 1}: found \"{word}\", expected a note");
            }
        }

        return notes;
    }

    private static IEnumerable<int> Keys(string word, Chord? chord, int from)
    {
        if (Pitch.TryRead(word, out var key))
            return [key];
        if (word == "x")
            return [DrumKey];
        if (chord is null)
            return [];

        return word switch
        {
            "r" => [chord.BassFrom(from)],
            "f" => [chord.FifthFrom(from)],
            "*" => Enumerable.Range(1, chord.Size).Select(n => chord.Tone(n, from)),
            [>= '1' and <= '9'] => [chord.Tone(word[0] - '0', from)],
            _ => [],
        };
    }

    private static string[] Split(string bar) => bar.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}
