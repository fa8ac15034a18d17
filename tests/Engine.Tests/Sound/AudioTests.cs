/*
 * Checks sound without a loudspeaker, by mixing into arrays and measuring the peaks. Audible opens
 * Audio on the test's own mixer, and Listen mixes and steps in turn, a sixtieth of a second at a
 * time, returning the loudest sample for each ear. Hear repeats an action until something sounds,
 * which covers the time a worker thread needs to make it. Tests of loudness therefore call Hear
 * for a reference first and compare later calls of Listen with it.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sound.Playing;
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Tests.Sound;

public sealed class AudioTests
{
    /// <summary>
    /// The constructor waits until the first take of each of these is ready. A test that measures
    /// another sound must wait for it itself, as the one with the fanfares does.
    /// </summary>
    private static readonly string[] Measured = ["hits/Wood", "places/Campfire", "places/Waystone", "finds/Coin"];

    private readonly Mixer _mixer = new();

    /// <summary>Sounds are made on worker threads. One that gets ready in the middle of a measurement would spoil it.</summary>
    public AudioTests() => Assert.True(SpinWait.SpinUntil(static () => Array.TrueForAll(Measured, static name => SoundBook.Get(name).Take(0) is not null), 120_000));

    [Fact]
    public void Far_sounds_are_softer_and_those_on_the_right_are_heard_there()
    {
        using var game = Audible();

        var here = Hear(game, () => Audio.Play("hits/Wood"));
        var right = Hear(game, () => Audio.Play("hits/Wood", new Vector3(6f, 0f, 0f)));
        var farRight = Hear(game, () => Audio.Play("hits/Wood", new Vector3(12f, 0f, 0f)));
        // Played directly and not through Hear, which would run into its timeout: at a distance of
        // 40 silence is the expected result.
        Audio.Play("hits/Wood", new Vector3(40f, 0f, 0f));

        Assert.Equal(here.Left, here.Right, 0.001f);
        Assert.True(right.Right > 1.5f * right.Left);
        Assert.True(farRight.Right < 0.7f * right.Right);
        Assert.Equal((0f, 0f), Listen(game));
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(12f)]
    public void They_listen_from_the_ground_that_they_look_at(float height)
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add(new Camera { GroundHeight = height });
        // The camera stands 10 above the ground and 10 behind the origin. Looking down at 45
        // degrees it meets the ground 10 further on: from (0, 22, -10) at height 12 it sees (0,
        // 12, 0).
        camera.Transform.Place(new Vector3(0f, height + 10f, -10f), Angle.Rotation(new Vector3(45f, 0f, 0f)));

        Assert.Equal(0f, Vector3.Distance(new Vector3(0f, height, 0f), Ear.Now.Place), 0.001f);
    }

    [Fact]
    public void Each_bus_turns_down_its_own_sounds()
    {
        using var game = Audible();
        var fire = Audio.Start("places/Campfire");
        var loud = Hear(game, () => { });

        Audio.FindBus("bus:/Music")!.Volume = 0f;
        var other = Listen(game);
        Audio.FindBus("bus:/SFX")!.Volume = 0f;
        // This stretch is thrown away; only the next one has to be silent.
        Listen(game);

        Assert.True(other.Left > loud.Left * 0.3f);
        Assert.Equal((0f, 0f), Listen(game));
        Assert.Null(Audio.FindBus("bus:/Voices"));
        fire.Stop();
    }

    [Fact]
    public void A_lasting_sound_lasts_as_long_as_its_source()
    {
        using var game = Audible();
        var camp = new SceneObject("Camp");
        camp.Add(new SoundSource { Sound = "places/Campfire" });

        Hear(game, () => { });
        for (var seconds = 0; seconds < 10; seconds++) // longer than the recording
            Assert.NotEqual((0f, 0f), Listen(game, seconds: 1f));
        // Switching the object off is enough to end the sound, though nobody stops it by name.
        camp.Active = false;
        Listen(game, seconds: 1f); // it fades

        Assert.Equal((0f, 0f), Listen(game));
    }

    [Fact]
    public void A_game_put_aside_falls_silent_and_takes_up_its_sounds_again()
    {
        using var game = Audible();
        Audio.Start("places/Waystone"); // hums evenly, so that two moments of it compare
        var before = Hear(game, () => { });

        game.Pause(true);
        // The lower bound rules out a sudden cut: right after the pause at least a tenth of the
        // level is still there, and a second later nothing.
        Assert.InRange(Listen(game, seconds: 0.1f).Left, before.Left * 0.1f, before.Left * 2f); // softly
        Listen(game, seconds: 1f);
        Assert.Equal((0f, 0f), Listen(game));
        game.Pause(false);
        Listen(game, seconds: 1f);

        Assert.NotEqual((0f, 0f), Listen(game));
    }

    [Fact]
    public void A_shower_of_coins_is_heard_as_a_few_fuller_ones()
    {
        using var game = Audible();
        Hear(game, () => Audio.Play("finds/Coin"));
        // Lets the first coin ring out, so that the voices counted below belong to the shower.
        Listen(game, seconds: 2f);

        var begun = new HashSet<float>();
        var loudest = 0f;
        for (var frame = 0; frame < 60; frame++) // of one second
        {
            Audio.Play("finds/Coin");
            // 0.01 seconds are 0.6 of a frame, which the loop in Listen rounds up to one pass. So
            // 60 rounds make one second of play.
            Listen(game, seconds: 0.01f);
            foreach (var voice in _mixer.Voices)
            {
                if (voice.IsFree)
                    continue;
                // A voice sounds over many frames, so voices are told apart by their starting time
                // and the set counts each time once. Of 60 coins only 5 to 8 may begin, and the
                // loudest reaches 1.5.
                begun.Add(voice.Started);
                loudest = Math.Max(loudest, voice.Volume);
            }
        }

        Assert.InRange(begun.Count, 5, 8);
        Assert.Equal(1.5f, loudest);
    }

    [Theory]
    [InlineData("moments/LevelUp", "moments/Victory")]
    [InlineData("moments/Victory", "moments/LevelUp")]
    public void Of_two_fanfares_only_the_longer_is_heard(string first, string second)
    {
        using var game = Audible();
        // The fanfares are not among the sounds that the constructor waits for, and both must be
        // ready for the choice between them to be tested.
        Assert.True(SpinWait.SpinUntil(() => SoundBook.Get(first).Take(0) is not null && SoundBook.Get(second).Take(0) is not null, 20_000));

        Audio.Play(first);
        Audio.Play(second);
        Listen(game, seconds: 0.1f);

        // Victory has to win in either order: by replacing LevelUp when it comes second, and by
        // holding its place when it comes first.
        Assert.Equal("moments/Victory", Assert.Single(_mixer.Voices.ToArray(), static voice => !voice.IsFree).Sound!.Name);
    }

    [Fact]
    public void Too_many_sounds_at_once_are_turned_down_and_not_cut_off()
    {
        var limiter = new Limiter();
        var heard = new List<float>();
        // Left and right alternate, so this holds 333 moments. One wave takes 111 of them, and 333
        // / 111 = 3 gives the whole waves that join without a jump.
        var buffer = new float[2 * 333]; // as odd as loudspeakers ask for
        for (var at = 0; at < Synth.Rate; at += buffer.Length / 2)
        {
            var level = at > Synth.Rate / 2 ? 3f : 0.5f; // a blow in the middle of a soft tone
            for (var i = 0; i < buffer.Length; i++)
                buffer[i] = level * MathF.Sin(MathF.Tau * (i / 2) / 111f); // three waves, so each buffer goes on where the last one ended
            limiter.Run(buffer);
            heard.AddRange(buffer);
        }

        // Half of Rate counts values of both ears, so this covers the first quarter second, well
        // before the blow. A soft tone must pass unchanged.
        Assert.Equal(0.5f, heard.Take(Synth.Rate / 2).Max(), 0.01f);
        Assert.InRange(heard.Max(), 0.7f, 0.84f);
        // Skipping two values compares neighbours of the same ear. The soft wave itself moves by
        // about 0.5 · 2π / 111 = 0.028 at its steepest.
        Assert.True(heard.Zip(heard.Skip(2), static (one, next) => MathF.Abs(next - one)).Max() < 0.06f); // no corner: three times as steep at most
    }

    [Theory]
    [InlineData("")]
    [InlineData("hits/Wod")]
    [InlineData("music/Town")] // it would never end
    public void What_can_not_be_played_throws_even_where_nobody_hears_it(string name)
    {
        // Audio is not opened here, so the name has to be checked even though no mixer is there to
        // play it.
        using var game = new GameHost();

        Assert.Throws<ArgumentException>(() => Audio.Play(name));
    }

    [Fact]
    public void Every_sound_and_piece_is_audible_and_clean()
    {
        var spoilt = SoundBook.All.AsParallel().Select(FaultOf).Where(fault => fault is not null);

        Assert.Empty(spoilt);
    }

    /// <summary>
    /// Returns null for a good sound and a text with the measured values otherwise, so a failed
    /// test lists the culprits. A peak of 20000 allows an edge of 400 at the start and end; sounds
    /// that last are excused from the edge check.
    /// </summary>
    private static string? FaultOf(SoundEvent sound)
    {
        var recording = sound.Record(take: 0);
        var peak = recording.Left.Max(Math.Abs);
        var edge = sound.Lasts ? 0 : Math.Max(Math.Abs(recording.Left[0]), Math.Abs(recording.Left[^1])); // it would click
        return peak is < 300 or > 31000 || edge > peak / 50 ? $"{sound.Name}: peak {peak}, edge {edge}" : null;
    }

    /// <summary>
    /// With no loudspeaker attached, the test itself draws the samples through _mixer.Mix and so
    /// decides how much sound passes.
    /// </summary>
    private GameHost Audible() => new(new GameOptions { Begin = game => Audio.Open(game, _mixer, loudspeaker: null) });

    /// <summary>Plays until something is heard: the first time a sound must be made, on a worker thread.</summary>
    private (float Left, float Right) Hear(GameHost game, Action play)
    {
        for (var i = 0; i < 5000; i++)
        {
            // Runs again on each pass, so it must bear repeating. Tests whose sound already lasts
            // hand in an empty action.
            play();
            game.Step();
            // Only the left ear is asked: a sound that reached just the right one would end in the
            // timeout.
            if (Listen(game) is { Left: > 0f } heard)
                return heard;
            Thread.Sleep(1);
        }

        throw new TimeoutException("Nothing is heard");
    }

    /// <summary>The loudest that comes to each ear while the game plays on.</summary>
    private (float Left, float Right) Listen(GameHost game, float seconds = 0.3f)
    {
        // Room for a sixtieth of a second, with left at even and right at odd places. Each pass
        // mixes that much and steps the game once, which keeps sound and game time together.
        var frame = new float[2 * Synth.Rate / 60];
        var (left, right) = (0f, 0f);
        for (var i = 0; i < seconds * 60f; i++)
        {
            _mixer.Mix(frame);
            game.Step();
            for (var at = 0; at < frame.Length; at += 2)
                (left, right) = (Math.Max(left, MathF.Abs(frame[at])), Math.Max(right, MathF.Abs(frame[at + 1])));
        }

        return (left, right);
    }
}
