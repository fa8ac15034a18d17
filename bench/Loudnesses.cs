using Velmoor.Engine.Hosting;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sound.Playing;
using Velmoor.Engine.Sound.Synthesis;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;

namespace Velmoor.Bench;

/// <summary>How loud a minute of play arrives at the loudspeaker. Music wants -20 to -16 LUFS, blows a little more, and no peak may reach -1 dB.</summary>
public static class Loudnesses
{
    private const int Seconds = 180;

    [Measurement("loudness")]
    private static void Run()
    {
        foreach (var sound in SoundBook.All.Where(static sound => !sound.Lasts))
            SpinWait.SpinUntil(() => sound.Take(0) is not null); // a game without a window plays faster than sounds are made

        Measure("Mossgate, at rest", mission: 17, plays: false);
        Measure("the first hour", mission: 2);
        Measure("Gulp, the first boss", mission: 16);
        Measure("the busiest fights, in Hell", mission: 300);
    }

    private static void Measure(string what, int mission, bool plays = true)
    {
        var mixer = new Mixer();
        using var game = MissionScene.Play(mission, new GameOptions { Begin = game => Audio.Open(game, mixer, loudspeaker: null) });
        if (plays)
            TestPlayer.Begin(1, static _ => { });
        SpinWait.SpinUntil(() => SoundBook.All.Where(static sound => sound.IsMusic).All(static sound => sound.Take(0) is not null));

        using var tape = new Tape(Seconds * Synth.Rate, loops: false);
        var frame = new float[2 * Synth.Rate / 60];
        for (var at = 0; at < tape.Length; at += frame.Length / 2)
        {
            game.Step();
            mixer.Mix(frame);
            for (var i = 0; i < frame.Length; i += 2)
                (tape.Left[at + i / 2], tape.Right[at + i / 2]) = (frame[i], frame[i + 1]);
        }

        Console.WriteLine($"  {what,-30} loudest minute {Loudness.OfLoudest(60f, tape):0.0} LUFS, loudest second {Loudness.OfLoudest(1f, tape):0.0}, "
            + $"peak {20f * MathF.Log10(Math.Max(PeakOf(tape.Left), PeakOf(tape.Right))):0.0} dB");
    }

    private static float PeakOf(ReadOnlySpan<float> samples)
    {
        var peak = 0f;
        foreach (var sample in samples)
            peak = MathF.Max(peak, MathF.Abs(sample));
        return peak;
    }
}
