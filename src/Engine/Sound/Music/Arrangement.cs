/*
 * Turns a piece's form, a list of section names, into one note list per player, timed in beats
 * from the start of the piece. Sections are appended in the order of the form, each at the running
 * length in Beats, so a name that occurs twice is written out twice. What a section borrows from
 * another is filled in before its notes are read.
 */
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Music;

/// <summary>A piece written out from its first bar to its last: every note of every player.</summary>
internal sealed class Arrangement
{
    private Arrangement() { }

    public float Beats { get; private set; }
    public Dictionary<string, List<Note>> Notes { get; } = [];

    /// <exception cref="FormatException">Says where the composer went wrong.</exception>
    public static Arrangement Of(Piece piece)
    {
        var whole = new Arrangement();
        foreach (var name in piece.Form.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            whole.Append(piece, name);
        return whole;
    }

    private void Append(Piece piece, string name)
    {
        var section = Resolve(piece, name);
        try
        {
            var chords = Score.ReadChords(section.Chords, piece.Beats);
            var bars = Score.Bars(section.Chords).Length;
            foreach (var (player, part) in section.Parts)
            {
                // An empty part silences a player whom the section would otherwise take over from
                // its model.
                if (part.Length == 0)
                    continue;
                if (!piece.Players.TryGetValue(player, out var who) || !Pitch.TryRead(who.From, out var from))
                    throw new FormatException($"found a part for \"{player}\", expected one of the players, with a note in From");

                if (!Notes.TryGetValue(player, out var notes))
                    Notes[player] = notes = [];
                // With 4 beats to the bar and two bars already written, a note at 1.5 lands at
                // 9.5.
                foreach (var note in Score.Read(part, bars, piece.Beats, chords, from))
                    notes.Add(note with { Start = note.Start + Beats });
            }

            // Grows only after the last part, so that all players of a section share one start;
            // the chords alone set its length.
            Beats += bars * piece.Beats;
        }
        catch (FormatException mistake)
        {
            throw new FormatException($"section \"{name}\", {mistake.Message}", mistake);
        }
    }

    private static Section Resolve(Piece piece, string name)
    {
        if (!piece.Sections.TryGetValue(name, out var section))
            throw new FormatException($"found section \"{name}\", expected one of {string.Join(", ", piece.Sections.Keys)}");
        if (section.Like.Length == 0)
            return section;

        var model = Resolve(piece, section.Like);
        // Copied because the model can be the piece's own section, which must keep its parts.
        var parts = new Dictionary<string, string>(model.Parts);
        foreach (var (player, part) in section.Parts)
            parts[player] = part;
        return new Section { Chords = section.Chords.Length > 0 ? section.Chords : model.Chords, Parts = parts };
    }
}
