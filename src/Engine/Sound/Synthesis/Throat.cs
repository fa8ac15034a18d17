/*
 * Reshapes a buffer in place, gliding evenly through the layer's vowels over its whole length:
 * Speak retunes three filters between the frequencies from Bands and sums their outputs, weighted
 * by Levels.
 */
namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Makes a buzz speak: a mouth lets three bands through, and where they lie is the vowel.</summary>
internal static class Throat
{
    private static readonly float[] Levels = [1f, 0.6f, 0.3f];

    public static void Speak(Span<float> samples, Layer layer)
    {
        var vowels = layer.Vowels.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var bands = new Filter[3];
        for (var i = 0; i < samples.Length; i++)
        {
            // True at 0 as well, so the bands are set before the first sample passes.
            if (i % 32 == 0)
            {
                // With three vowels, a quarter through gives 0.5: halfway from the first to the
                // second.
                var way = i / (float)samples.Length * (vowels.Length - 1);
                // The Min lets a single vowel glide to itself.
                float[] from = Bands(vowels[(int)way]), to = Bands(vowels[Math.Min((int)way + 1, vowels.Length - 1)]);
                // A larger Throat lowers all three bands: 730 at 2 becomes 365.
                for (var b = 0; b < bands.Length; b++)
                    bands[b].Set(float.Lerp(from[b], to[b], way % 1f) / layer.Throat, 0.88f);
            }

            var spoken = 0f;
            for (var b = 0; b < bands.Length; b++)
                spoken += bands[b].Next(samples[i], Pass.Around) * Levels[b];
            samples[i] = spoken * 2f;
        }
    }

    private static float[] Bands(string vowel) => vowel switch
    {
        "a" => [730f, 1090f, 2440f],
        "e" => [530f, 1840f, 2480f],
        "i" => [290f, 2290f, 3010f],
        "o" => [500f, 840f, 2410f],
        "u" => [320f, 800f, 2240f],
        _ => throw new FormatException($"found vowel \"{vowel}\", expected a, e, i, o or u"),
    };
}
