using System.Text.Json;
using System.Text.Json.Nodes;

namespace Velmoor.Services.Embedded;

/// <summary>
/// What operators publish and no player may write, from <c>content/settings/database-nodes.json</c>: that the service is open,
/// switches, gifts and experiments. A hosted project imports the same file.
/// </summary>
public static class OperatorNodes
{
    public const string ExperimentRegistry = "experiments/registry";

    /// <summary>They are empty when the file does not name them.</summary>
    public static IReadOnlyList<string> Names { get; } =
        ["ServerStatus", "GameVersion", "FeatureFlags", "Announcement", "GlobalGiftCampaigns", ExperimentRegistry];

    /// <summary>Those that the game was built with, for games that are given no file.</summary>
    internal static IReadOnlyDictionary<string, string> Shipped { get; } = ReadShipped();

    /// <returns>The JSON text of each node, by its path.</returns>
    /// <exception cref="JsonException">The text is no JSON object.</exception>
    public static IReadOnlyDictionary<string, string> Read(string json)
    {
        if (JsonNode.Parse(json) is not JsonObject file)
            throw new JsonException("Expected an object.");

        // Players write beside the registry, so its parent is never replaced.
        return Names.ToDictionary(
            static name => name,
            name => name.Split('/').Aggregate((JsonNode?)file, static (node, key) => (node as JsonObject)?[key])?.ToJsonString() ?? "null");
    }

    private static IReadOnlyDictionary<string, string> ReadShipped()
    {
        using var file = typeof(OperatorNodes).Assembly.GetManifestResourceStream("database-nodes.json")!;
        return Read(new StreamReader(file).ReadToEnd());
    }
}
