/*
 * Turns the content's JSON into sounds that are found by name. The table is built at the first
 * lookup, which reads the effect files but only lists the music files, and renders nothing. Each
 * entry carries a function that its SoundEvent calls later, once per take, on a worker thread.
 * Effects go through a Studio and music through a Band, and both use the instruments in Players.
 */
using System.Collections.Frozen;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Sound.Music;
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>Everything that can be heard, by name: "hits/Wood" stands in effects/hits.json, "music/Town" is a file of its own.</summary>
internal static class SoundBook
{
    private static readonly RecipeGroup Pieces = new() { Loudness = -25f, Reach = 0f, AtOnce = 2 }; // as loud as a whole piece is on average

    /// <summary>
    /// Names are compared by case, so "hits/wood" does not find "hits/Wood". Lazy keeps a failure
    /// too: if a file cannot be read, every later lookup throws the same exception.
    /// </summary>
    private static readonly Lazy<FrozenDictionary<string, SoundEvent>> Events =
        new(() => Effects().Concat(Music()).ToFrozenDictionary(sound => sound.Name, StringComparer.Ordinal));

    /// <summary>
    /// Read when the first recording needs it. Recordings may run on several threads at once, and
    /// Lazy lets them all share one set.
    /// </summary>
    private static readonly Lazy<Instruments> Players =
        new(() => new Instruments(DesignFile.Read<Dictionary<string, Layer[]>>("sounds/instruments.json")));

    public static IEnumerable<SoundEvent> All => Events.Value.Values;

    public static bool Has(string name) => Events.Value.ContainsKey(name);

    public static SoundEvent Get(string name) =>
        Events.Value.GetValueOrDefault(name) ?? throw new ArgumentException(name.Length == 0 ? "No sound is set" : $"There is no sound \"{name}\"");

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
    [
        .. ContentCheck.TryEach(["sounds/instruments.json"], static file => DesignFile.Read<Dictionary<string, Layer[]>>(file)),
        .. ContentCheck.TryEach(Content.List("sounds/effects", ".json"), static file => DesignFile.Read<RecipeGroup>(file)),
        .. ContentCheck.TryEach(Content.List("sounds/music", ".json"), static file => DesignFile.Read<Piece>(file)),
    ];

    private static IEnumerable<SoundEvent> Effects() =>
        from file in Content.List("sounds/effects", ".json")
        let @group = DesignFile.Read<RecipeGroup>(file)
        from sound in @group.Sounds
        select new SoundEvent($"{NameOf(file)}/{sound.Key}", @group, take => new Studio(Players.Value).Record(sound.Value, @group, take))
        {
            Lasts = sound.Value.LoopSeconds > 0f,
        };

    private static IEnumerable<SoundEvent> Music() =>
        from file in Content.List("sounds/music", ".json")
        select new SoundEvent($"music/{NameOf(file)}", Pieces, _ => Record(DesignFile.Read<Piece>(file)))
        {
            IsMusic = true,
            Lasts = true,
        };

    private static Recording Record(Piece piece)
    {
        using var tape = new Band(Players.Value).Play(piece);
        // The measuring window is as long as the tape, so one loud moment does not decide the
        // gain. A piece measured at -19 gets Gain(-25 + 19), which is Gain(-6).
        return Recording.Of(tape, Loudness.Gain(Pieces.Loudness - Loudness.OfLoudest((float)tape.Length / Synth.Rate, tape)));
    }

    private static string NameOf(string file) => Path.GetFileNameWithoutExtension(file);
}
