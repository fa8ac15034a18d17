namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Turns one layer and one pitch into samples: source, colour, then its course in time.</summary>
internal static class Synth
{
    public const int Rate = 48000; // as most sound cards have it, so that nothing is resampled

    private const int Stride = 16; // samples between two looks at what moves slowly
    private const float Silence = 6.9f; // e^-6.9 is 60 decibels down
    private const float PluckedAt = 0.2f; // of the string's length, seen from its end
    private const float Dulling = 0.3f; // how much of its edge a string loses on each way
    private const float EdgeSeconds = 0.004f; // a sound that stops faster than this clicks

    /// <param name="transpose">By how much all pitches are multiplied.</param>
    /// <param name="hold">How long the key is held down, for layers with a sustain.</param>
    public static Samples Render(Layer layer, float transpose, float hold, ref SoundNoise noise)
    {
        var made = new Samples(LengthOf(layer, hold));
        var samples = made.All;
        var pitch = layer.Pitch * transpose;
        switch (layer.Wave)
        {
            case Wave.Noise:
                for (var i = 0; i < samples.Length; i++)
                    samples[i] = noise.Next();
                break;
            case Wave.Pluck:
                Pluck(samples, layer, pitch, ref noise);
                break;
            case Wave.Struck:
                Strike(samples, layer, pitch);
                break;
            default:
                for (var voice = 0; voice < layer.Voices; voice++)
                    Hum(samples, layer, pitch, voice, ref noise);
                break;
        }

        Filter.Apply(samples, layer, transpose);
        if (layer.Vowels.Length > 0)
            Throat.Speak(samples, layer);
        if (layer.Drive > 0f)
            Roughen(samples, layer.Drive);
        Shape(samples, layer, hold);
        return made;
    }

    /// <summary>All layers of an instrument together.</summary>
    public static Samples Render(Layer[] layers, float transpose, float hold, ref SoundNoise noise)
    {
        var sum = new Samples(layers.Max(layer => StartOf(layer) + LengthOf(layer, hold)));
        foreach (var layer in layers)
        {
            using var samples = Render(layer, transpose, hold, ref noise);
            var part = samples.All;
            var onto = sum.All[StartOf(layer)..];
            for (var i = 0; i < part.Length; i++)
                onto[i] += part[i] * layer.Level;
        }

        return sum;
    }

    private static int StartOf(Layer layer) => (int)(layer.At * Rate);

    private static int LengthOf(Layer layer, float hold) => (int)(Seconds(layer, hold) * Rate);

    private static float Seconds(Layer layer, float hold) =>
        layer.Sustain > 0f
            ? Math.Max(hold, layer.Attack) + layer.Release
            : layer.Attack + layer.Decay;

    /// <summary>Sine, triangle, saw and square, with all that moves their pitch.</summary>
    private static void Hum(Span<float> samples, Layer layer, float pitch, int voice, ref SoundNoise noise)
    {
        var share = 1f / MathF.Sqrt(layer.Voices);
        var detune = layer.Voices == 1 ? 0f : (voice / (layer.Voices - 1f) - 0.5f) * 2f * layer.DetuneCents;
        var glide = (layer.PitchTo ?? layer.Pitch) / layer.Pitch;
        var glideSamples = layer.PitchSeconds > 0f ? layer.PitchSeconds * Rate : samples.Length;
        var vibratoPhase = noise.Next() * MathF.PI;
        var phase = layer.Voices == 1 ? 0f : (noise.Next() + 1f) * 0.5f; // an ensemble never starts as one
        var buzzPhase = 0f;
        var step = 0f;
        for (var i = 0; i < samples.Length; i++)
        {
            if (i % Stride == 0)
            {
                var seconds = i / (float)Rate;
                var vibrato = MathF.Sin(vibratoPhase + MathF.Tau * layer.VibratoHertz * seconds)
                    * layer.VibratoCents * Math.Clamp((seconds - 0.12f) * 4f, 0f, 1f); // players let a note settle first
                var hertz = pitch * MathF.Pow(glide, Math.Min(1f, i / glideSamples)) * MathF.Pow(2f, (detune + vibrato) / 1200f);
                step = Math.Min(0.45f, hertz / Rate);
            }

            samples[i] += share * layer.Wave switch
            {
                Wave.Saw => 2f * phase - 1f - Corner(phase, step),
                Wave.Square => (phase < 0.5f ? 1f : -1f) + Corner(phase, step) - Corner((phase + 0.5f) % 1f, step),
                Wave.Triangle => 1f - 4f * MathF.Abs(phase - 0.5f),
                _ when layer.Buzz == 0f => MathF.Sin(MathF.Tau * phase),
                _ => MathF.Sin(MathF.Tau * phase + layer.Buzz * MathF.Sin(MathF.Tau * buzzPhase)),
            };
            phase += step;
            phase -= (int)phase;
            buzzPhase += step * layer.BuzzHarmonic;
            buzzPhase -= (int)buzzPhase;
        }
    }

    /// <summary>Rounds the jump of a saw or square over two samples; a sharp jump sounds of tin.</summary>
    private static float Corner(float phase, float step)
    {
        if (phase < step)
        {
            var t = phase / step;
            return t + t - t * t - 1f;
        }

        if (phase > 1f - step)
        {
            var t = (phase - 1f) / step;
            return t * t + t + t + 1f;
        }

        return 0f;
    }

    /// <summary>A string: the kink that the finger leaves runs round a loop as long as one wave and loses its edges on the way.</summary>
    private static void Pluck(Span<float> samples, Layer layer, float pitch, ref SoundNoise noise)
    {
        var period = Rate / pitch;
        var length = (int)(period - Dulling - 0.1f);
        var rest = period - length - Dulling; // dulling below takes its share of the time
        var allPass = (1f - rest) / (1f + rest);
        var keep = MathF.Exp(-Silence / (layer.Decay * pitch));
        var loop = new float[length];
        for (var i = 0; i < length; i++)
            loop[i] = (i < length * PluckedAt ? 1f - PluckedAt : -PluckedAt) + noise.Next() * 0.12f; // a finger is never clean

        float last = 0f, passedIn = 0f, passedOut = 0f;
        for (int i = 0, at = 0; i < samples.Length; i++)
        {
            var now = loop[at];
            var average = (now + (last - now) * Dulling) * keep;
            last = now;
            passedOut = allPass * (average - passedOut) + passedIn;
            passedIn = average;
            loop[at] = passedOut;
            samples[i] = now * 2f;
            at = at + 1 == length ? 0 : at + 1;
        }
    }

    /// <summary>A bell, a bar, a plank: a few pure tones; the higher one is, the softer it starts and the sooner it is gone.</summary>
    private static void Strike(Span<float> samples, Layer layer, float pitch)
    {
        for (var p = 0; p < layer.Partials.Length; p++)
        {
            var ratio = layer.Partials[p];
            var turn = MathF.Tau * pitch * ratio / Rate;
            if (turn > 2.8f)
                continue; // above all hearing

            // A rotating pair of numbers is a sine without calling one.
            var fade = MathF.Exp(-Silence * MathF.Sqrt(ratio) / (layer.Decay * Rate));
            float cos = MathF.Cos(turn) * fade, sin = MathF.Sin(turn) * fade;
            float x = 1f / (1f + p * 0.8f), y = 0f;
            for (var i = 0; i < samples.Length; i++)
            {
                samples[i] += y;
                (x, y) = (x * cos - y * sin, x * sin + y * cos);
            }
        }
    }

    private static void Roughen(Span<float> samples, float drive)
    {
        var level = 1f / MathF.Tanh(1f + drive);
        for (var i = 0; i < samples.Length; i++)
            samples[i] = MathF.Tanh(samples[i] * (1f + drive)) * level;
    }

    /// <summary>Attack, decay, sustain and release, and soft edges whatever the recipe says.</summary>
    private static void Shape(Span<float> samples, Layer layer, float hold)
    {
        var attack = Math.Max(1f, layer.Attack * Rate);
        var released = layer.Sustain > 0f ? Math.Max(hold, layer.Attack) * Rate : float.MaxValue;
        var release = Math.Max(EdgeSeconds, layer.Release) * Rate;
        var edge = EdgeSeconds * Rate;
        var rings = layer.Wave is Wave.Pluck or Wave.Struck; // these fade by themselves
        var fall = MathF.Exp(-Silence / (layer.Decay * Rate));
        var above = 1f - layer.Sustain; // how far it still is above its sustain
        for (var i = 0; i < samples.Length; i++)
        {
            var level = layer.Sustain + above;
            if (i < attack)
                level = MathF.Sin(MathF.PI * 0.5f * i / attack);
            else if (!rings)
                above *= fall;
            if (i > released)
                level *= Curves.SmoothStep(1f - (i - released) / release);
            if (layer.Flutter > 0f)
                level *= 1f - layer.Flutter * (0.5f + 0.5f * MathF.Cos(MathF.Tau * layer.FlutterHertz * i / Rate));
            samples[i] *= level * Math.Min(1f, (samples.Length - 1 - i) / edge);
        }
    }
}
