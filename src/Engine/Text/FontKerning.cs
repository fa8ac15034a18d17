/*
 * Reads a font's GPOS table for the horizontal kerning between two glyphs. The constructor follows
 * the script, language and feature lists to the "kern" lookups and keeps only where their usable
 * pair tables start. Between later searches those tables for a pair through TryPair, which leans
 * on Covered, ClassOf and FindEntry. Positions are byte offsets into the one shared array, which
 * is never copied or changed, and numbers are big-endian.
 */
using System.Buffers.Binary;

namespace Velmoor.Engine.Text;

/// <summary>The pairs of letters that a font moves together or apart, such as A and V.</summary>
internal sealed class FontKerning
{
    private const int PairLookup = 2;
    private const int FarLookup = 9; // only says where the real one lies
    /// <summary>
    /// The bit of a value format that says a record holds a horizontal advance. The two bits below
    /// it stand for values stored before the advance.
    /// </summary>
    private const int HasAdvance = 4;

    private readonly byte[] _table;
    private readonly float _unitsPerEm;
    private readonly List<int[]> _lookups = []; // of each, where its pair tables start

    public FontKerning(byte[] gpos, float unitsPerEm)
    {
        _table = gpos;
        _unitsPerEm = unitsPerEm;
        // Too short for the three list offsets, as with a font without the table: no lookups
        // remain and Between gives 0.
        if (gpos.Length < 10)
            return;

        var lookupList = At(8);
        foreach (var lookup in KerningLookups(At(4), At(6)))
        {
            var start = lookupList + At(lookupList + 2 + 2 * lookup);
            var pairs = new List<int>();
            for (var i = 0; i < At(start + 4); i++)
            {
                var table = start + At(start + 6 + 2 * i);
                var kind = At(start);
                // A far lookup wraps another table behind a 32-bit offset, counted from the
                // wrapper itself. Kind and position are both replaced, so the check below sees the
                // real pair table.
                if (kind == FarLookup)
                {
                    kind = At(table + 2);
                    table += BinaryPrimitives.ReadInt32BigEndian(_table.AsSpan(table + 4));
                }
                if (kind == PairLookup && (At(table + 4) & HasAdvance) != 0)
                    pairs.Add(table);
            }
            _lookups.Add([.. pairs]);
        }
    }

    /// <summary>
    /// Adds up what each lookup says, in font units, and scales the sum to a size of 1. Below 0 the
    /// glyphs move closer; an unknown pair gives 0.
    /// </summary>
    public float Between(ushort left, ushort right)
    {
        var sum = 0;
        foreach (var pairs in _lookups)
        {
            foreach (var table in pairs)
            {
                if (!TryPair(table, left, right, out var units))
                    continue;
                sum += units;
                break; // the first table that knows the pair decides
            }
        }
        return sum / _unitsPerEm;
    }

    /// <summary>Those that Latin text uses, in order.</summary>
    private IEnumerable<int> KerningLookups(int scripts, int features)
    {
        // 0 means not found. A "latn" entry replaces a "DFLT" one found earlier, while "DFLT"
        // never replaces "latn".
        var script = 0;
        for (var i = 0; i < At(scripts); i++)
        {
            var entry = scripts + 2 + 6 * i;
            if (HasTag(entry, "latn"u8) || (script == 0 && HasTag(entry, "DFLT"u8)))
                script = scripts + At(entry + 4);
        }
        // Only the script's default language is read; an offset of 0 says that it has none.
        if (script == 0 || At(script) == 0)
            return [];

        // Sorted, because lookups apply in the order of their index, and a set, so that a lookup
        // named twice counts once.
        var found = new SortedSet<int>();
        var language = script + At(script);
        for (var i = 0; i < At(language + 4); i++)
        {
            var entry = features + 2 + 6 * At(language + 6 + 2 * i);
            if (!HasTag(entry, "kern"u8))
                continue;
            var feature = features + At(entry + 4);
            for (var k = 0; k < At(feature + 2); k++)
                found.Add(At(feature + 4 + 2 * k));
        }
        return found;
    }

    private bool TryPair(int table, int left, int right, out int units)
    {
        units = 0;
        var covered = Covered(table + At(table + 2), left);
        if (covered < 0)
            return false;

        var (first, second) = (At(table + 4), At(table + 6));
        // Each bit set in a format is one 2-byte value. With a first format of 5, one value
        // precedes the advance, so it lies at byte 2; with 4 it lies at byte 0.
        var advanceAt = 2 * BitOperations.PopCount((uint)first & (HasAdvance - 1));
        var size = 2 * (BitOperations.PopCount((uint)first) + BitOperations.PopCount((uint)second));
        if (At(table) == 2) // by classes: the whole table is one grid
        {
            var row = ClassOf(table + At(table + 8), left);
            var column = ClassOf(table + At(table + 10), right);
            units = (short)At(table + 16 + (row * At(table + 14) + column) * size + advanceAt);
            // A covered left glyph always counts as found here, even with 0 units, and so keeps
            // Between from asking the later tables of this lookup.
            return true;
        }

        // By single pairs: the left glyph's coverage index picks its own list, sorted by right
        // glyph. Each record is the right glyph's 2 bytes and then the values.
        var pairs = table + At(table + 10 + 2 * covered);
        int low = 0, high = At(pairs) - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var pair = pairs + 2 + middle * (2 + size);
            if (At(pair) < right)
                low = middle + 1;
            else if (At(pair) > right)
                high = middle - 1;
            else
            {
                units = (short)At(pair + 2 + advanceAt);
                return true;
            }
        }
        return false;
    }

    /// <summary>
    /// The glyph's coverage index, or -1. In a range of glyphs 10 to 20 whose first index is 5,
    /// glyph 12 has index 7; in a plain list the index is the position.
    /// </summary>
    private int Covered(int table, int glyph)
    {
        var isRanges = At(table) == 2;
        var entry = FindEntry(table + 4, At(table + 2), isRanges ? 6 : 2, isRanges ? 2 : 0, glyph);
        return entry < 0 ? -1 : isRanges ? At(entry + 4) + glyph - At(entry) : (entry - table - 4) / 2;
    }

    /// <summary>
    /// A glyph that no class lists belongs to class 0, which is a valid row or column of the grid.
    /// </summary>
    private int ClassOf(int table, int glyph)
    {
        if (At(table) == 1)
        {
            var index = glyph - At(table + 2);
            return index >= 0 && index < At(table + 4) ? At(table + 6 + 2 * index) : 0;
        }
        var entry = FindEntry(table + 4, At(table + 2), 6, 2, glyph);
        return entry < 0 ? 0 : At(entry + 4);
    }

    /// <summary>
    /// Binary search over entries sorted by glyph; gives the entry's position or -1. With lastAt 0
    /// an entry is a single glyph, as its first and last are then read from the same place.
    /// </summary>
    private int FindEntry(int start, int count, int size, int lastAt, int glyph)
    {
        int low = 0, high = count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var entry = start + middle * size;
            if (glyph < At(entry))
                high = middle - 1;
            else if (glyph > At(entry + lastAt))
                low = middle + 1;
            else
                return entry;
        }
        return -1;
    }

    private bool HasTag(int at, ReadOnlySpan<byte> tag) => _table.AsSpan(at, 4).SequenceEqual(tag);

    private int At(int place) => FontFace.Number(_table, place);
}
