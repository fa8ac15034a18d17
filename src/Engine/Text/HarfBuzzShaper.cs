/*
 * Turns a word into placed glyphs with HarfBuzz, for scripts whose letters depend on their
 * neighbours. Shape fills the one shared buffer, shapes it with the font that FontOf keeps for
 * each face, and appends the result, scaled to a size of 1. Because of that buffer, calls must not
 * overlap.
 */
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Velmoor.Engine.Text;

/// <summary>Joins Arabic letters, sets vowel signs and the like. Only a game with a window loads its library.</summary>
internal sealed class HarfBuzzShaper : IScriptShaper, IDisposable
{
    private readonly Dictionary<FontFace, HarfBuzzSharp.Font> _fonts = [];
    private readonly Buffer _buffer = new();

    public void Dispose()
    {
        foreach (var font in _fonts.Values)
            font.Dispose();
        _buffer.Dispose();
    }

    public void Shape(FontFace face, ReadOnlySpan<char> word, bool isRightToLeft, List<ShapedGlyph> glyphs)
    {
        _buffer.ClearContents();
        _buffer.AddUtf16(word);
        _buffer.GuessSegmentProperties();
        // Set after the guess, which fills in script and language but would also choose a
        // direction of its own.
        _buffer.Direction = isRightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        var font = FontOf(face);
        font.Shape(_buffer);

        font.GetScale(out var unitsPerEm, out _);
        var scale = 1f / unitsPerEm;
        var infos = _buffer.GetGlyphInfoSpan();
        var places = _buffer.GetGlyphPositionSpan();
        for (var i = 0; i < infos.Length; i++)
        {
            // HarfBuzz counts upwards and the layout downwards, so the vertical offset changes its
            // sign.
            var offset = new Vector2(places[i].XOffset, -places[i].YOffset) * scale;
            // After shaping, Codepoint holds the glyph's number and Cluster the index in the word
            // of the character it came from.
            glyphs.Add(new ShapedGlyph((ushort)infos[i].Codepoint, (int)infos[i].Cluster, places[i].XAdvance * scale, offset));
        }
    }

    private HarfBuzzSharp.Font FontOf(FontFace face)
    {
        if (_fonts.TryGetValue(face, out var font))
            return font;

        using var blob = Blob.FromFile(face.File);
        using var source = new Face(blob, face.Index);
        font = new HarfBuzzSharp.Font(source);
        // Results come in the font's own units, which Shape divides away again.
        font.SetScale(source.UnitsPerEm, source.UnitsPerEm);
        font.SetFunctionsOpenType();
        return _fonts[face] = font;
    }
}
