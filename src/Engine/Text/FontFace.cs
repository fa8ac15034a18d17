using System.Buffers.Binary;
using System.Text;

namespace Velmoor.Engine.Text;

/// <summary>
/// The numbers of one font file: which characters it has, how wide they are and how close they stand. Read from the
/// file's own tables, so text has the same size with and without a window. Never changes; all games share it.
/// </summary>
public sealed class FontFace
{
    private readonly Dictionary<string, (int Start, int Length)> _tables = [];
    private readonly Lazy<Metrics> _metrics;

    public string File { get; }
    public int Index { get; }
    public string Family { get; }
    public int Weight { get; }
    public bool Italic { get; }

    /// <summary>Only outlines can be drawn at any size and with a border; fonts of coloured bitmaps have none.</summary>
    public bool HasOutlines => _tables.ContainsKey("glyf") || _tables.ContainsKey("CFF ") || _tables.ContainsKey("CFF2");

    /// <summary>Heights above and below the base line, and of a capital letter, for a size of 1.</summary>
    public float Ascent => _metrics.Value.Ascent;
    public float Descent => _metrics.Value.Descent;
    public float CapitalHeight => _metrics.Value.CapitalHeight;

    private FontFace(string file, int index, Stream stream)
    {
        File = file;
        Index = index;
        ReadDirectory(stream);
        var os2 = Table(stream, "OS/2");
        Weight = Number(os2, 4);
        Italic = (Number(os2, 62) & 1) != 0;
        Family = FamilyName(Table(stream, "name"));
        _metrics = new Lazy<Metrics>(ReadMetrics);
    }

    /// <summary>The faces in a file; none when it is no font that we can read.</summary>
    public static IReadOnlyList<FontFace> Read(string file)
    {
        var faces = new List<FontFace>();
        try
        {
            using var stream = System.IO.File.OpenRead(file);
            for (var index = 0; index < CountFaces(stream); index++)
                faces.Add(new FontFace(file, index, stream));
        }
        catch (Exception failure) when (IsBrokenFont(failure))
        {
            // one of the many fonts on the player's machine: the others will do
        }
        return faces;
    }

    /// <summary>The glyph of a character, 0 when the font lacks it.</summary>
    public ushort GlyphOf(int character) =>
        _metrics.Value.GlyphOf(character == 0x202F ? 0x2009 : character); // few fonts have the narrow blank in French thousands that doesn't break

    public bool Has(int character) => GlyphOf(character) != 0;

    /// <summary>How far the next glyph stands, for a size of 1.</summary>
    public float AdvanceOf(ushort glyph)
    {
        var advances = _metrics.Value.Advances;
        return advances[Math.Min(glyph, advances.Length - 1)]; // the last one holds for all that follow
    }

    /// <summary>How much closer (below 0) or wider two neighbours stand, for a size of 1.</summary>
    public float KerningOf(ushort left, ushort right) => _metrics.Value.Kerning.Between(left, right);

    private static int CountFaces(Stream stream)
    {
        Span<byte> head = stackalloc byte[12];
        stream.ReadExactly(head);
        return head[..4].SequenceEqual("ttcf"u8) ? Math.Min(64, BinaryPrimitives.ReadInt32BigEndian(head[8..])) : 1;
    }

    private void ReadDirectory(Stream stream)
    {
        Span<byte> head = stackalloc byte[12];
        stream.Position = 0;
        stream.ReadExactly(head);
        if (head[..4].SequenceEqual("ttcf"u8))
        {
            stream.Position = 12 + 4 * Index;
            stream.ReadExactly(head[..4]);
            stream.Position = BinaryPrimitives.ReadUInt32BigEndian(head);
            stream.ReadExactly(head);
        }
        Span<byte> entry = stackalloc byte[16];
        for (var count = Number(head, 4); count > 0; count--)
        {
            stream.ReadExactly(entry);
            _tables[Encoding.ASCII.GetString(entry[..4])] =
                (BinaryPrimitives.ReadInt32BigEndian(entry[8..]), BinaryPrimitives.ReadInt32BigEndian(entry[12..]));
        }
    }

    private byte[] Table(Stream stream, string tag)
    {
        if (!_tables.TryGetValue(tag, out var place))
            return [];

        if (place.Start < 0 || place.Length < 0 || place.Start > stream.Length - place.Length)
            throw new InvalidDataException($"{File}: table {tag} lies outside the file");

        var bytes = new byte[place.Length];
        stream.Position = place.Start;
        stream.ReadExactly(bytes);
        return bytes;
    }

    private Metrics ReadMetrics()
    {
        try
        {
            using var stream = System.IO.File.OpenRead(File);
            return new Metrics(Table(stream, "head"), Table(stream, "hhea"), Table(stream, "OS/2"), Table(stream, "hmtx"),
                Table(stream, "cmap"), Table(stream, "GPOS"));
        }
        catch (Exception failure) when (IsBrokenFont(failure))
        {
            return new Metrics(); // has no character, so nobody will ask for more
        }
    }

    private static bool IsBrokenFont(Exception failure) =>
        failure is IOException or UnauthorizedAccessException or InvalidDataException or ArgumentException or IndexOutOfRangeException;

    private static string FamilyName(ReadOnlySpan<byte> names)
    {
        var best = "";
        for (var i = 0; i < Number(names, 2); i++)
        {
            var entry = names[(6 + 12 * i)..];
            var (platform, language, kind) = (Number(entry, 0), Number(entry, 4), Number(entry, 6));
            var isTypographic = kind == 16; // without the weight that older programs want in the name
            if (platform != 3 || language != 0x409 || !(isTypographic || (kind == 1 && best == "")))
                continue;

            best = Encoding.BigEndianUnicode.GetString(names.Slice(Number(names, 4) + Number(entry, 10), Number(entry, 8)));
        }
        return best;
    }

    internal static int Number(ReadOnlySpan<byte> table, int at) => BinaryPrimitives.ReadUInt16BigEndian(table[at..]);

    /// <summary>What only a font in use needs.</summary>
    private sealed class Metrics
    {
        private readonly byte[] _characters = [];
        private readonly bool _isWide;
        private readonly ushort[] _latin = new ushort[0x250];

        public float Ascent { get; } = 0.93f;
        public float Descent { get; } = 0.24f;
        public float CapitalHeight { get; } = 0.7f;
        public float[] Advances { get; } = [0f];
        public FontKerning Kerning { get; } = new([], 1f);

        public Metrics()
        {
        }

        public Metrics(byte[] head, byte[] hhea, byte[] os2, byte[] hmtx, byte[] cmap, byte[] gpos)
        {
            var unitsPerEm = (float)Number(head, 18);
            Ascent = (short)Number(hhea, 4) / unitsPerEm;
            Descent = -(short)Number(hhea, 6) / unitsPerEm;
            CapitalHeight = os2.Length >= 90 && Number(os2, 0) >= 2 ? Number(os2, 88) / unitsPerEm : CapitalHeight;
            Advances = new float[Number(hhea, 34)];
            for (var i = 0; i < Advances.Length; i++)
                Advances[i] = Number(hmtx, 4 * i) / unitsPerEm;
            Kerning = new FontKerning(gpos, unitsPerEm);

            (_characters, _isWide) = BestMap(cmap);
            for (var i = 0; i < _latin.Length; i++)
                _latin[i] = Find(i);
        }

        public ushort GlyphOf(int character) =>
            (uint)character < (uint)_latin.Length ? _latin[character] : Find(character);

        /// <summary>The table for all of Unicode where there is one, otherwise that for its first 65,536 characters.</summary>
        private static (byte[] Map, bool IsWide) BestMap(byte[] cmap)
        {
            byte[] narrow = [];
            for (var i = 0; i < Number(cmap, 2); i++)
            {
                var map = cmap.AsSpan((int)BinaryPrimitives.ReadUInt32BigEndian(cmap.AsSpan(8 + 8 * i)));
                if (Number(map, 0) == 12)
                    return (map.ToArray(), true);
                if (Number(map, 0) == 4)
                    narrow = map.ToArray();
            }
            return (narrow, false);
        }

        private ushort Find(int character) =>
            _characters.Length == 0 ? (ushort)0 : _isWide ? FindWide((uint)character) : FindNarrow(character);

        private ushort FindWide(uint character)
        {
            ReadOnlySpan<byte> groups = _characters.AsSpan(16);
            int low = 0, high = BinaryPrimitives.ReadInt32BigEndian(_characters.AsSpan(12)) - 1;
            while (low <= high)
            {
                var middle = (low + high) / 2;
                var group = groups[(12 * middle)..];
                var first = BinaryPrimitives.ReadUInt32BigEndian(group);
                if (character < first)
                    high = middle - 1;
                else if (character > BinaryPrimitives.ReadUInt32BigEndian(group[4..]))
                    low = middle + 1;
                else
                    return (ushort)(BinaryPrimitives.ReadUInt32BigEndian(group[8..]) + character - first);
            }
            return 0;
        }

        private ushort FindNarrow(int character)
        {
            if (character > 0xFFFF)
                return 0;

            ReadOnlySpan<byte> map = _characters;
            var twiceCount = Number(map, 6);
            int low = 0, high = twiceCount / 2 - 1;
            while (low < high) // the first segment that ends at or after the character
            {
                var middle = (low + high) / 2;
                if (Number(map, 14 + 2 * middle) < character)
                    low = middle + 1;
                else
                    high = middle;
            }
            var start = Number(map, 16 + twiceCount + 2 * low);
            if (character < start || character > Number(map, 14 + 2 * low))
                return 0;

            var shift = Number(map, 16 + 2 * twiceCount + 2 * low);
            var offsetAt = 16 + 3 * twiceCount + 2 * low;
            var offset = Number(map, offsetAt);
            if (offset == 0)
                return (ushort)(character + shift);
            var glyph = Number(map, offsetAt + offset + 2 * (character - start));
            return glyph == 0 ? (ushort)0 : (ushort)(glyph + shift);
        }
    }
}
