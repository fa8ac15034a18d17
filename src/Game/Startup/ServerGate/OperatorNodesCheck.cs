using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;
using Velmoor.Game.Data;
using Velmoor.Game.Experiments;
using Velmoor.Game.Experiments.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Finds what would shut players out of a fresh database, or what it would offer in vain.</summary>
internal static class OperatorNodesCheck
{
    private const string File = "settings/database-nodes.json";

    [ContentCheck]
    private static IEnumerable<string> FindMistakes()
    {
        try
        {
            return [.. FindMistakes(JsonNode.Parse(Content.Text(File) ?? "{}")!).Select(mistake => $"{File}, {mistake}")];
        }
        catch (Exception unreadable) when (unreadable is JsonException or InvalidOperationException)
        {
            return [$"{File}: {unreadable.Message}"];
        }
    }

    private static IEnumerable<string> FindMistakes(JsonNode root)
    {
        if (root["ServerStatus"]?.GetValueKind() != JsonValueKind.Number)
            yield return "ServerStatus: expected 200, or the end of a maintenance in Unix milliseconds";
        if (GameVersion.Parse(root["GameVersion"]?["Android"]?.ToString()) is not { } newest || newest > GameVersion.Parse(App.Version))
            yield return $"GameVersion/Android: expected three numbers, at most {App.Version}";
        _ = JsonFormat.Records.Read<RemoteAnnouncementConfig>(root["Announcement"]);

        foreach (var (key, gift) in root["GlobalGiftCampaigns"]?.AsObject() ?? [])
        {
            if (gift?["RewardKey"]?.ToString() is { } reward && ShippedTables.RowsOf<GetItemsData>("GetItemsData").All(row => row.Key != reward))
                yield return $"gift \"{key}\", RewardKey: found \"{reward}\", expected a key of GetItemsData";
            foreach (var text in (string?[])[gift?["Title"]?.ToString(), gift?["Desc"]?.ToString()])
            {
                if (text?.StartsWith("MailBox/", StringComparison.Ordinal) == true && Terms.Find(text) is null)
                    yield return $"gift \"{key}\": there is no term \"{text}\"";
            }
        }

        foreach (var (key, definition) in root["experiments"]?["registry"]?.AsObject() ?? [])
        {
            if (!ExperimentAssignmentResolver.TryValidate(JsonFormat.Rows.Read<ExperimentDefinition>(definition), out var error))
                yield return $"experiment \"{key}\": {error}";
        }
    }
}
