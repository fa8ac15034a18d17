namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>What a layer is made of before filters shape it.</summary>
internal enum Wave
{
    Sine,
    Triangle,
    Saw,
    Square,

    /// <summary>Air, dust, sparks.</summary>
    Noise,

    /// <summary>A string that is plucked and left alone.</summary>
    Pluck,

    /// <summary>Something hard that is hit; <see cref="Layer.Partials"/> say what it is made of.</summary>
    Struck,
}

/// <summary>Which part of the sound a filter lets through, seen from its cutoff.</summary>
internal enum Pass
{
    All,
    Below,
    Above,
    Around,
}

/// <summary>
/// One voice of a recipe. Most sounds are two or three: a body, a click, some air.
/// Times are in seconds, pitches and cutoffs in hertz, levels from 0 to 1.
/// </summary>
internal sealed record Layer
{
    public Wave Wave { get; init; }
    public float Level { get; init; } = 1f;

    /// <summary>When it starts, counted from the start of the sound.</summary>
    public float At { get; init; }

    // Pitch. Instruments are written for A4, 440 hertz, and moved to the note that is played.
    public float Pitch { get; init; } = 440f;
    public float? PitchTo { get; init; }

    /// <summary>How long the way to <see cref="PitchTo"/> takes; 0: as long as the sound.</summary>
    public float PitchSeconds { get; init; }
    public float VibratoHertz { get; init; }
    public float VibratoCents { get; init; }

    /// <summary>More than one makes an ensemble: equal voices, <see cref="DetuneCents"/> apart.</summary>
    public int Voices { get; init; } = 1;
    public float DetuneCents { get; init; } = 8f;

    /// <summary>Sine only: shakes the pitch at audible speed, for bells, growls and electric things.</summary>
    public float Buzz { get; init; }
    public float BuzzHarmonic { get; init; } = 1f;

    /// <summary>Struck only: the tones it rings with, as multiples of the pitch. [1, 2, 3] is a string, [1, 2.76, 5.4] a bar.</summary>
    public float[] Partials { get; init; } = [1f, 2.76f, 5.4f];

    // Course. With Sustain 0 it rings out by itself within Decay; otherwise it lasts as long as Hold or the note.
    public float Attack { get; init; } = 0.002f;
    public float Decay { get; init; } = 0.3f;
    public float Sustain { get; init; }
    public float Hold { get; init; }
    public float Release { get; init; } = 0.05f;

    /// <summary>Beats in the loudness: a growl at 30 hertz, a flutter at 12, a purr between.</summary>
    public float FlutterHertz { get; init; }
    public float Flutter { get; init; }

    // Colour.
    public Pass Pass { get; init; }
    public float Cutoff { get; init; } = 1000f;
    public float? CutoffTo { get; init; }

    /// <summary>How long the way to <see cref="CutoffTo"/> takes; 0: as long as the sound.</summary>
    public float CutoffSeconds { get; init; }

    /// <summary>0 is mild, 0.95 whistles.</summary>
    public float Resonance { get; init; }

    /// <summary>The cutoff moves along when the sound is played higher or lower.</summary>
    public bool Follow { get; init; }

    /// <summary>Speaks: "a", or "o a" for a way from one to the next. a, e, i, o and u are known.</summary>
    public string Vowels { get; init; } = "";

    /// <summary>Size of the throat that speaks: 1 a person, 0.5 a mouse, 2 a troll.</summary>
    public float Throat { get; init; } = 1f;

    /// <summary>Roughens: 0 is clean, 1 warm, 5 broken.</summary>
    public float Drive { get; init; }

    // More of the same: coins, crackles, gravel.
    public int Repeat { get; init; } = 1;
    public float Every { get; init; } = 0.05f;

    /// <summary>How much repeats differ in moment, pitch and level, from 0 to 1.</summary>
    public float Scatter { get; init; }

    // A tune instead of a single pitch, written like a bar of music: "C5 E5 G5 -".
    public string Notes { get; init; } = "";

    /// <summary>The length of one step of <see cref="Notes"/>.</summary>
    public float Step { get; init; } = 0.1f;

    /// <summary>Who plays the notes, from instruments.json; empty: this layer itself.</summary>
    public string Instrument { get; init; } = "";
}
