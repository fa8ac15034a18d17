using System.Collections.Frozen;
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Music;

/// <summary>A chord by its usual name: "G", "Em7", "Cmaj7", "Dsus4", "Bm7b5", "G/B".</summary>
internal sealed class Chord
{
    private static readonly FrozenDictionary<string, int[]> Kinds = new Dictionary<string, int[]>
    {
        [""] = [0, 4, 7],
        ["m"] = [0, 3, 7],
        ["6"] = [0, 4, 7, 9],
        ["m6"] = [0, 3, 7, 9],
        ["7"] = [0, 4, 7, 10],
        ["m7"] = [0, 3, 7, 10],
        ["maj7"] = [0, 4, 7, 11],
        ["add9"] = [0, 2, 4, 7],
        ["madd9"] = [0, 2, 3, 7],
        ["sus2"] = [0, 2, 7],
        ["sus4"] = [0, 5, 7],
        ["7sus4"] = [0, 5, 7, 10],
        ["dim"] = [0, 3, 6],
        ["dim7"] = [0, 3, 6, 9],
        ["m7b5"] = [0, 3, 6, 10],
        ["aug"] = [0, 4, 8],
        ["5"] = [0, 7],
    }.ToFrozenDictionary();

    private readonly int[] _tones;

    private Chord(int root, int bass, int[] kind)
    {
        Root = root;
        Bass = bass;
        _tones = kind;
    }

    /// <summary>Half-tones above C.</summary>
    public int Root { get; }

    /// <summary>What the deepest voice plays: the root, or what stands behind the stroke.</summary>
    public int Bass { get; }

    public int Size => _tones.Length;
    private int Fifth => Root + _tones.FirstOrDefault(tone => tone is 6 or 7 or 8, 7);

    /// <summary>The n-th tone of the chord counted upwards from a key, which may be one itself. So voices move little between chords.</summary>
    public int Tone(int n, int from)
    {
        var key = from - 1;
        while (n > 0)
        {
            key++;
            if (_tones.Contains(Mod(key - Root)))
                n--;
        }

        return key;
    }

    public int BassFrom(int from) => from + Mod(Bass - from);
    public int FifthFrom(int from) => from + Mod(Fifth - from);

    public static Chord? Find(string name)
    {
        var stroke = name.IndexOf('/');
        var upper = stroke < 0 ? name : name[..stroke];
        if (!Pitch.TryReadClass(upper, out var root, out var used) || !Kinds.TryGetValue(upper[used..], out var kind))
            return null;

        var bass = root;
        if (stroke >= 0 && (!Pitch.TryReadClass(name.AsSpan(stroke + 1), out bass, out used) || stroke + 1 + used != name.Length))
            return null;
        return new Chord(Mod(root), Mod(bass), kind);
    }

    private static int Mod(int key) => (key % 12 + 12) % 12;
}
