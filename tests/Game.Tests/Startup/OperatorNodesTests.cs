using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

/// <summary>An operator's file is looked at while players are in, so whatever stands in it is published or told.</summary>
public class OperatorNodesTests
{
    [Theory]
    [InlineData("a gift whose line was copied", "\"welcome\": {", "\"welcome\": {}, \"welcome\": {")]
    [InlineData("a key that no database takes", "\"welcome\": {", "\"January 1.2\": {")]
    [InlineData("a time in milliseconds", "\"Enabled\": true", "\"StartAtUnix\": 1799172000000")]
    [InlineData("a gift that is over before it begins", "\"Enabled\": true", "\"StartAtUnix\": 1799172000, \"ExpireAtUnix\": 1799172000")]
    [InlineData("a reward that games leave out", "\"RewardKey\": \"Gift_Welcome\"", "\"RewardItems\": \"LowUniqueEquipment(500)\"")]
    [InlineData("a file in another encoding", "\"Enabled\": true", "\"Desc\": \"Gr\uFFFDn\"")]
    [InlineData("a reward that nobody gets", "\"RewardKey\": \"Gift_Welcome\"", "\"RewardItems\": \"Key(5)\"")]
    [InlineData("a switch that is neither on nor off", "\"BattlePassEnabled\": true", "\"BattlePassEnabled\": \"no\"")]
    [InlineData("a switch that there isn't", "\"BattlePassEnabled\": true", "\"BattlePass\": true")]
    [InlineData("half a version", "\"enabled\": false", "\"minVersion\": \"1.2\"")]
    [InlineData("an experiment that the game doesn't know", "\"gps_shiny_v1\": {", "\"gps_shine_v1\": {")]
    [InlineData("an experiment with another's name", "\"ExperimentId\": \"gps_shiny_v1\"", "\"ExperimentId\": \"gps\"")]
    [InlineData("a variant that the game can't do", "\"IntValue\": 6", "\"IntValue\": 5")]
    [InlineData("experiments in no registry", "\"registry\"", "\"register\"")]
    public void A_slip_is_told(string slip, string right, string wrong)
    {
        using var game = new GameHost();
        var text = Content.Text(OperatorNodesCheck.File)!;
        Assert.Contains(right, text);
        Assert.True(OperatorNodesCheck.FindMistakes(text.Replace(right, wrong)).Count == 1, slip);
    }

    [Theory]
    [InlineData("\"ServerStatus\": 200,", "\"ServerStatus\": 200", "line 3: ")]
    [InlineData("\"Enabled\": true", "\"ExpireAtUnix\": \"tomorrow\"", "gift \"welcome\", ExpireAtUnix: ")]
    [InlineData("\"GameVersion\": {", "\"GameVersion\": \"1.0.0\", \"Old\": {", "GameVersion/Android: ")]
    [InlineData("\"experiments\": {", "\"experiments\": 5, \"Old\": {", "experiments: ")]
    public void A_slip_is_told_with_its_place(string right, string wrong, string place)
    {
        using var game = new GameHost();
        var text = Content.Text(OperatorNodesCheck.File)!.Replace(right, wrong);
        Assert.StartsWith($"settings/database-nodes.json, {place}", OperatorNodesCheck.FindMistakes(text)[0]);
    }

    [Fact]
    public void No_value_stops_the_database()
    {
        using var game = new GameHost();
        using var server = new EmbeddedServer(game.Clock);
        var root = JsonNode.Parse(Content.Text(OperatorNodesCheck.File)!)!.AsObject();
        root["Announcement"]!["minVersion"] = "1.0.0";
        root["GlobalGiftCampaigns"]!["welcome"]!["RewardItems"] = "Gems(1)";
        string?[] values = [null, "-1", "1e99", "true", "\"\"", "\"x;(y:z\"", "[]", "[null]", "{}", "{\"x\":null}", $"\"{new string('x', 70_000)}\""];

        foreach (var (parent, key) in Places(root).ToList())
        {
            var right = parent[key]!.DeepClone();
            foreach (var value in values)
            {
                parent[key] = value is null ? null : JsonNode.Parse(value);
                var json = root.ToJsonString();
                if (OperatorNodesCheck.FindMistakes(json).Count == 0)
                    server.Publish(OperatorNodes.Read(json));
            }

            parent[key] = right;
        }
    }

    private static IEnumerable<(JsonObject Parent, string Key)> Places(JsonObject parent) => parent.ToList()
        .SelectMany(entry => entry.Value is JsonObject inner ? [(parent, entry.Key), .. Places(inner)] : new[] { (parent, entry.Key) });
}
