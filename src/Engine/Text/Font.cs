namespace Velmoor.Engine.Text;

/// <summary>A family of faces in several weights, upright and slanted. Never changes; all games share it.</summary>
public sealed class Font
{
    private readonly FontFace[] _faces;

    /// <summary>The game's own font: Black for titles and numbers, Bold for text.</summary>
    public static Font Roboto { get; } = new("Roboto", Directory
        .EnumerateFiles(Path.Combine(AppContext.BaseDirectory, "fonts"), "Roboto-*.ttf").Order().SelectMany(FontFace.Read));

    public string Name { get; }

    internal Font(string name, IEnumerable<FontFace> faces)
    {
        Name = name;
        _faces = [.. faces];
        if (_faces.Length == 0)
            throw new FileNotFoundException($"Font {name}: no face found");
    }

    /// <summary>The face that comes closest.</summary>
    public FontFace Face(int weight, bool italic = false)
    {
        var best = _faces[0];
        foreach (var face in _faces)
        {
            if (Distance(face) < Distance(best))
                best = face;
        }
        return best;

        int Distance(FontFace face) => Math.Abs(face.Weight - weight) + (face.Italic == italic ? 0 : 1000);
    }

    /// <summary>The face that has a character: one of this font, else one of the player's machine. At worst it shows an empty box.</summary>
    internal FontFace FaceFor(int character, int weight, bool italic)
    {
        var own = Face(weight, italic);
        return own.Has(character) ? own : SystemFonts.WithCharacter(character)?.Face(weight, italic) ?? own;
    }

    public override string ToString() => Name;
}
