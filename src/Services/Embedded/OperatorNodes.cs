using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Services.Database.Server;

namespace Velmoor.Services.Embedded;

/// <summary>
/// What operators publish and no player may write, from <c>content/settings/database-nodes.json</c>: that the service is open,
/// switches, gifts and experiments. A hosted project imports the same file.
/// </summary>
public static class OperatorNodes
{
    public const string ExperimentRegistry = "experiments/registry";

    /// <summary>In 2001. Times in seconds are far below.</summary>
    public const long FirstMillisecond = 1_000_000_000_000;

    private const string ServerStatus = "ServerStatus";

    /// <summary>They are empty when the file does not name them.</summary>
    public static IReadOnlyList<string> Names { get; } =
        [ServerStatus, "GameVersion", "FeatureFlags", "Announcement", "GlobalGiftCampaigns", ExperimentRegistry];

    /// <summary>Those that the game was built with, for games that are given no file.</summary>
    internal static IReadOnlyDictionary<string, string> Shipped { get; } = ReadShipped();

    /// <summary>What the operators' file publishes now, or null: a file with a mistake, or none, changes nothing.</summary>
    /// <param name="report">Hears of the mistake.</param>
    internal static IReadOnlyDictionary<string, string>? ReadFile(string? file, Action<string> report)
    {
        try
        {
            if (!File.Exists(file))
                return null;
            var nodes = Read(File.ReadAllText(file));
            return SaysWhetherOpen(nodes[ServerStatus]) ? nodes : throw new JsonException($"{ServerStatus} says neither open nor closed.");
        }
        catch (Exception mistake) when (mistake is JsonException or IOException or UnauthorizedAccessException)
        {
            report($"{file} changes nothing, for it has a mistake; --check lists them all. {mistake.Message}");
            return null;
        }
    }

    /// <summary>Whether a status is 200 for open, 0 for closed, or the end of a maintenance in Unix milliseconds. Any other shuts everybody out.</summary>
    public static bool SaysWhetherOpen(string? serverStatus) => long.TryParse(serverStatus, out var end) && end is 0 or 200 or >= FirstMillisecond;

    internal static bool ArePublished(StoreTransaction store) => new StoredData(store).Exists(ServerStatus);

    /// <returns>The JSON text of each node, by its path.</returns>
    /// <exception cref="JsonException">The text is no JSON object, or holds what no database takes.</exception>
    public static IReadOnlyDictionary<string, string> Read(string json)
    {
        if (json.Contains('\uFFFD')) // what no letter could be made of
            throw new JsonException("Expected a file in UTF-8.");
        if (Parse(json) is not JsonObject file)
            throw new JsonException("Expected an object.");

        // Players write beside the registry, so its parent is never replaced.
        return Names.ToDictionary(
            static name => name,
            name => Check(name, name.Split('/').Aggregate((JsonNode?)file, static (node, key) => (node as JsonObject)?[key])?.ToJsonString() ?? "null"));
    }

    /// <summary>Names the line as editors do, which begin with 1.</summary>
    private static JsonNode? Parse(string json)
    {
        if (json.Length == 0)
            throw new JsonException("the file is empty or gone");
        try
        {
            return JsonNode.Parse(json, documentOptions: new() { AllowDuplicateProperties = false });
        }
        catch (JsonException slip) when (slip.LineNumber is { } line)
        {
            throw new JsonException($"line {line + 1}: {slip.Message.Split(" LineNumber: ")[0]}", slip);
        }
    }

    /// <summary>Returns the text, if the database would take it.</summary>
    private static string Check(string name, string json)
    {
        try
        {
            new IncomingData(before: null, now: 0).Read(name, Encoding.UTF8.GetBytes(json));
            return json;
        }
        catch (RefusalException refusal)
        {
            throw new JsonException(refusal.Message);
        }
    }

    private static IReadOnlyDictionary<string, string> ReadShipped()
    {
        using var file = typeof(OperatorNodes).Assembly.GetManifestResourceStream("database-nodes.json")!;
        return Read(new StreamReader(file).ReadToEnd());
    }
}
