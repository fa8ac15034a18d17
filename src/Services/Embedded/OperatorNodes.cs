using System.Text.Json.Nodes;

namespace Velmoor.Services.Embedded;

/// <summary>
/// What operators publish and no player may write, from <c>content/settings/database-nodes.json</c>: that the service is open,
/// switches, gifts and experiments. A hosted project imports the same file.
/// </summary>
public static class OperatorNodes
{
    public const string ExperimentRegistry = "experiments/registry";

    /// <summary>The JSON text of each node, by its path.</summary>
    public static IReadOnlyDictionary<string, string> All { get; } = Read();

    private static Dictionary<string, string> Read()
    {
        using var file = typeof(OperatorNodes).Assembly.GetManifestResourceStream("database-nodes.json")!;
        var root = JsonNode.Parse(file)!.AsObject();

        // Players write beside the registry, so its parent is never replaced.
        var nodes = root.Where(node => node.Key != "experiments").ToDictionary(node => node.Key, node => node.Value!.ToJsonString());
        nodes[ExperimentRegistry] = root["experiments"]?["registry"]?.ToJsonString() ?? "null";
        return nodes;
    }
}
