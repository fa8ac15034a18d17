using System.Globalization;

namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Notes by name: "A4" is 440 hertz. A key is a half-tone on the piano, with A4 at 69.</summary>
internal static class Pitch
{
    private const string Letters = "C D EF G A B"; // each letter stands at its half-tone above C

    /// <summary>By how much to multiply what is written for A4.</summary>
    public static float Transpose(int key) => MathF.Pow(2f, (key - 69) / 12f);

    /// <summary>Reads "C4", "F#5" or "Bb3".</summary>
    public static bool TryRead(ReadOnlySpan<char> name, out int key)
    {
        key = 0;
        if (!TryReadClass(name, out var pitchClass, out var used)
            || !int.TryParse(name[used..], NumberStyles.None, CultureInfo.InvariantCulture, out var octave))
            return false;

        key = pitchClass + 12 * (octave + 1);
        return true;
    }

    /// <summary>Reads the "F#" of "F#5" or "F#m7" as half-tones above C; "Cb" gives -1, so that its octave stays right.</summary>
    public static bool TryReadClass(ReadOnlySpan<char> name, out int pitchClass, out int used)
    {
        used = 0;
        pitchClass = name.IsEmpty || name[0] == ' ' ? -1 : Letters.IndexOf(name[0]);
        if (pitchClass < 0)
            return false;

        used = 1;
        if (name.Length > 1 && name[1] is '#' or 'b')
        {
            pitchClass += name[1] == '#' ? 1 : -1;
            used = 2;
        }

        return true;
    }
}
