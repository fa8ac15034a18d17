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
    public void A_slip_is_told(string slip, string right, string wrong)
    {
        using var game = new GameHost();
        var text = Content.Text(OperatorNodesCheck.File)!;
        Assert.Contains(right, text);
        Assert.True(OperatorNodesCheck.FindMistakes(text.Replace(right, wrong)).Count == 1, slip);
    }

    [Fact]
    public void A_slip_is_told_with_its_line()
    {
        using var game = new GameHost();
        Assert.StartsWith("settings/database-nodes.json, line 3: ", OperatorNodesCheck.FindMistakes("{\n\"ServerStatus\": 200\n\"GameVersion\": {}\n}").Single());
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
