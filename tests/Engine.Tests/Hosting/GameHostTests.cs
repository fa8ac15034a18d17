using System.Reflection;

namespace Velmoor.Engine.Tests.Hosting;

public class GameHostTests
{
    [ThreadStatic] private static Action? _onRang;
    [ThreadStatic] private static int _starts;

    [Fact]
    public void The_next_game_on_a_thread_starts_clean_and_the_same_seed_repeats_it()
    {
        (int, float, int) Play()
        {
            using var game = new GameHost(new GameOptions { Seed = 7 });
            var found = Scene.FindAll<Component>().Count;
            TimeScale.Hold(this, 0f);
            _onRang += () => { };
            Assert.Equal(1, _starts);
            return (new SceneObject("Thing").Id + found, Dice.Value, Dice.Range(0, 1000));
        }

        var first = Play();
        Assert.Null(_onRang);
        Assert.Equal(1f, TimeScale.Current);
        Assert.Equal(first, Play());
    }

    [Fact]
    public void An_hour_asleep_is_one_short_frame_of_play()
    {
        using var game = new GameHost();
        game.Step(3600f);
        Assert.InRange(Time.Now, 0.01f, 0.5f);
        Assert.InRange(Time.UnscaledNow, 0.01f, 0.5f);
    }

    [Fact]
    public async Task Two_games_run_on_two_threads_without_meeting()
    {
        int Play(int objects)
        {
            using var game = new GameHost();
            for (var i = 0; i < objects; i++)
            {
                _ = new SceneObject("Thing");
                game.Step();
            }

            return Scene.Roots.Count * 1000 + Time.Frame;
        }

        var plays = Enumerable.Range(1, 8).Select(number => Task.Run(() => Play(number * 20))).ToArray();
        var results = await Task.WhenAll(plays);
        Assert.Equal(Enumerable.Range(1, 8).Select(number => number * 20 * 1001), results);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // it goes with the game
    public void A_component_that_never_stops_listening_fails_the_game(bool isDestroyed)
    {
        var game = new GameHost();
        var bell = new SceneObject("Bell").Add(new Bell());
        _onRang += bell.Ring;
        if (isDestroyed)
            bell.Object.Destroy();
        game.Step();
        var failure = Assert.Throws<LoggedErrorException>(game.Dispose);
        Assert.Contains("Bell on Bell is destroyed but Ring still listens", failure.Message);
        Assert.False(GameHost.IsRunning);
    }

    [AtStart]
    private static void CountStart() => _starts++;

    private sealed class Bell : Component
    {
        public void Ring() { }
    }
}
