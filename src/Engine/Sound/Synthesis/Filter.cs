/*
 * Colours a layer in place, sample by sample, with two remembered values that carry over from one
 * sample to the next. Apply drives it: Set works out new coefficients every 16 samples as the
 * cutoff glides, and Next filters with them. Set has to come before the first Next, because a new
 * filter's coefficients are all zero.
 */
namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Lets through what lies below, above or around a cutoff that may move.</summary>
internal struct Filter
{
    private float _first, _second;
    private float _a1, _a2, _a3, _damping;

    /// <param name="resonance">From 0 to below 1.</param>
    public void Set(float hertz, float resonance)
    {
        // Held below half the sample rate, where the tangent would run off to infinity.
        var g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10f, Synth.Rate * 0.45f) / Synth.Rate);
        _damping = 1.414f * (1f - resonance) + 0.02f;
        _a1 = 1f / (1f + g * (g + _damping));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }

    public float Next(float input, Pass pass)
    {
        var rest = input - _second;
        var around = _a1 * _first + _a2 * rest;
        var below = _second + _a2 * _first + _a3 * rest;
        _first = 2f * around - _first;
        _second = 2f * below - _second;
        return pass switch
        {
            Pass.Below => below,
            Pass.Around => around * _damping,
            Pass.Above => input - _damping * around - below,
            _ => input,
        };
    }

    public static void Apply(Span<float> samples, Layer layer, float transpose)
    {
        if (layer.Pass == Pass.All)
            return;

        var filter = new Filter();
        var cutoff = layer.Cutoff * (layer.Follow ? transpose : 1f);
        // A ratio, so that the glide is even in pitch: 1000 to 4000 hertz gives 4, and halfway
        // 4^0.5 makes it 2000.
        var way = (layer.CutoffTo ?? layer.Cutoff) / layer.Cutoff;
        var waySamples = layer.CutoffSeconds > 0f ? layer.CutoffSeconds * Synth.Rate : samples.Length;
        for (var i = 0; i < samples.Length; i++)
        {
            if (i % 16 == 0)
                filter.Set(cutoff * MathF.Pow(way, Math.Min(1f, i / waySamples)), layer.Resonance);
            samples[i] = filter.Next(samples[i], layer.Pass);
        }
    }
}
