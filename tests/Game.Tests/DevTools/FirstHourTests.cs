/*
 * Sends an automatic player through the first fifteen missions of a new account, once for each of
 * two starter heroes, and expects no failure and no logged warning. BeginWith runs as the host's
 * Begin hook: it publishes an experiment on an embedded server and then connects the game to it,
 * so that the hero is known beforehand.
 */
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.DevTools;

public class FirstHourTests
{
    [Theory]
    [InlineData(StarterHeroABTest.HeroHumanYoungId)] // Pim
    [InlineData(StarterHeroABTest.HeroHumanId)] // Aldren
    public void A_new_player_gets_from_the_splash_past_the_Tollmaster_without_a_warning(int heroID)
    {
        using var game = new GameHost(new GameOptions { Seed = 4, FrameSeconds = 1f / 30f, Begin = game => BeginWith(game, heroID) });
        var (missions, warnings) = (new List<string>(), new List<string>());
        // Listens before the boot scene is loaded, so that warnings from the start count as well.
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
        // Fifteen missions counted from 0 end with 14; the space after the number keeps "mission
        // 140" from matching.
        Assert.StartsWith("mission 14 ", missions[^1]);
        Assert.Equal(heroID, PartySaveData.GetPartySaveData().LeaderHeroID);
    }

    /// <summary>An experiment chooses the first hero by the account's id, which is random.</summary>
    private static void BeginWith(GameHost game, int heroID)
    {
        const string Id = ExperimentService.StarterHeroExperimentId;
        var server = game.Own(new EmbeddedServer(game.Clock));
        // Both variants carry the same hero and their weights add up to 10,000 basis points, so
        // whichever the random account id falls into, the result is heroID.
        server.Publish($"{OperatorNodes.ExperimentRegistry}/{Id}", $$"""
            { "ExperimentId": "{{Id}}", "Revision": 1, "Status": "running", "Variants": [
              { "Id": "one", "WeightBasisPoints": 5000, "IntValue": {{heroID}} }, { "Id": "other", "WeightBasisPoints": 5000, "IntValue": {{heroID}} }] }
            """);
        HostedServices.Connect(new ServiceSettings(), server: server);
    }
}
