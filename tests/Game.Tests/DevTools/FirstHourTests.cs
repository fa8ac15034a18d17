using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.DevTools;

public class FirstHourTests
{
    [Fact]
    public void A_new_player_gets_from_the_splash_past_the_Tollmaster_without_a_warning()
    {
        using var game = new GameHost(new GameOptions { Seed = 4, FrameSeconds = 1f / 30f });
        var (missions, warnings) = (new List<string>(), new List<string>());
        Log.Listen(line =>
        {
            if (line.Level == LogLevel.Warning)
                warnings.Add(line.Text);
        });
        Scene.Load(BootScene.Name);
        var player = TestPlayer.Begin(missionCount: 15, missions.Add);

        game.RunUntil(() => player.IsDone, withinSeconds: 3f * 3600f);

        Assert.Null(player.Failure);
        Assert.Empty(warnings);
        Assert.StartsWith("mission 14 ", missions[^1]);
    }
}
