using Velmoor.Engine.Hosting;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sound.Playing;
using Velmoor.Engine.Sound.Synthesis;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Bench;

/// <summary>How loud play arrives at the loudspeaker. Music wants -20 to -16 LUFS, blows 3 to 6 dB more, and no peak may reach -1 dB.</summary>
public static class Loudnesses
{
    private const float Minute = 60f;
    private const float LongestFight = 150f;
    private const float Fanfare = 3f;

    [Measurement("loudness")]
    private static void Run()
    {
        foreach (var sound in SoundBook.All.Where(static sound => !sound.IsMusic))
            WaitFor(sound);

        using (var village = Listen(mission: 17, "Area0", Minute, fights: false))
            Console.WriteLine($"  Mossgate, at rest: {village}");
        MeasureFight("a pack in the fort, early", mission: 14, "OrcStronghold");
        MeasureFight("a pack in the arena, in Hell", mission: 304, "PanArena");
        MeasureFight("Gulp, the first boss", mission: 7, "Cave_BossRoom", hasBoss: true);
        MeasureFight("December", mission: 54, "EarlyWinter_BossRoom", hasBoss: true);
        MeasureFight("the Registrar", mission: 189, "Velmoor_Office", hasBoss: true);
    }

    /// <summary>The test player fights the same fight three times: with everything to be heard, without effects and without music.</summary>
    private static void MeasureFight(string what, int mission, string area, bool hasBoss = false)
    {
        using var all = Listen(mission, area, LongestFight);
        using var music = Listen(mission, area, LongestFight, silent: "bus:/SFX");
        using var effects = Listen(mission, area, LongestFight, silent: "bus:/Music");
        var lack = hasBoss && !all.HasBoss ? "no boss came" : effects.Blows.Count == 0 ? "nobody was hit" : all.Victory is null ? "nobody won" : null;
        Console.WriteLine($"  {what}: " + (lack ?? $"{all}; music {music.LoudestMinute:0.0}, "
            + $"{effects.Blows.Count} blows {effects.LoudnessOfBlows - music.LoudestMinute:0.0} dB above it"
            + (hasBoss ? $", victory {all.LoudnessAt(all.Victory!.Value, Fanfare):0.0}" : "")));
    }

    /// <summary>Until a little after the victory, if there is one. Nothing can hurt the hero, so a fight always lasts.</summary>
    private static Hearing Listen(int mission, string area, float seconds, bool fights = true, string? silent = null)
    {
        var mixer = new Mixer();
        using var game = MissionScene.Play(mission, new GameOptions { Begin = game => Audio.Open(game, mixer, loudspeaker: null) });
        LevelManager.Instance!.BuildArea(AreaData.Find(area));
        game.RunUntil(() => MissionScene.IsPlaying);
        PartyManager.Instance!.LeaderHeroPlayer!.SetDamageImmunity(float.MaxValue);
        if (fights)
            TestPlayer.Begin(missionCount: 10, static _ => { });
        if (silent is not null)
            Audio.FindBus(silent)!.Volume = 0f;
        foreach (var piece in SoundBook.All.Where(static sound => sound.IsMusic)) // an area forgets that of others
            WaitFor(piece);

        var hearing = new Hearing(seconds);
        while (hearing.Seconds < seconds && !(hearing.Seconds > hearing.Victory + 2f * Fanfare))
        {
            game.Step();
            hearing.Hear(mixer);
        }

        return hearing;
    }

    /// <summary>A game without a window plays faster than sounds are made.</summary>
    private static void WaitFor(SoundEvent sound) => SpinWait.SpinUntil(() => sound.Take(0) is not null);

    private sealed class Hearing(float seconds) : IDisposable
    {
        private readonly Tape _tape = new((int)(seconds * Synth.Rate), loops: false);
        private readonly float[] _frame = new float[2 * Synth.Rate / 60];
        private readonly HashSet<(Voice Voice, float Started)> _known = [];
        private int _at;

        public float Seconds => (float)_at / Synth.Rate;
        public bool HasBoss { get; private set; }

        /// <summary>When it was heard.</summary>
        public float? Victory { get; private set; }

        public List<float> Blows { get; } = [];
        public float LoudestMinute => Loudness.OfLoudest(MathF.Min(Minute, Seconds), _tape);

        public float LoudnessOfBlows =>
            10f * MathF.Log10(Blows.Average(blow => MathF.Pow(10f, LoudnessAt(blow, Loudness.Moment) / 10f)));

        private float Peak => 20f * MathF.Log10(MathF.Max(PeakOf(_tape.Left), PeakOf(_tape.Right)));

        public void Dispose() => _tape.Dispose();

        public void Hear(Mixer mixer)
        {
            HasBoss |= StatsBarBoss.IsBossFightActive;
            foreach (var voice in mixer.Voices)
            {
                if (voice.IsFree || !_known.Add((voice, voice.Started)))
                    continue;
                if (voice.Sound!.Name.StartsWith("hits/", StringComparison.Ordinal))
                    Blows.Add(Seconds);
                else if (voice.Sound.Name == "moments/Victory")
                    Victory ??= Seconds;
            }

            mixer.Mix(_frame);
            for (var i = 0; i < _frame.Length && _at < _tape.Length; i += 2, _at++)
                (_tape.Left[_at], _tape.Right[_at]) = (_frame[i], _frame[i + 1]);
        }

        /// <summary>What is heard from there on for so long.</summary>
        public float LoudnessAt(float start, float length)
        {
            using var part = new Tape((int)(length * Synth.Rate), loops: false);
            var from = Math.Min((int)(start * Synth.Rate), _tape.Length - part.Length);
            _tape.Left.Slice(from, part.Length).CopyTo(part.Left);
            _tape.Right.Slice(from, part.Length).CopyTo(part.Right);
            return Loudness.OfLoudest(length, part);
        }

        public override string ToString() => $"loudest minute {LoudestMinute:0.0} LUFS, peak {Peak:0.0} dB";

        private static float PeakOf(ReadOnlySpan<float> samples)
        {
            var peak = 0f;
            foreach (var sample in samples)
                peak = MathF.Max(peak, MathF.Abs(sample));
            return peak;
        }
    }
}
