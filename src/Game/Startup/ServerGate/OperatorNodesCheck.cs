using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Experiments;
using Velmoor.Game.Experiments.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Finds what operators have got wrong before players meet it: what would shut them out, and what it would offer in vain.</summary>
public static class OperatorNodesCheck
{
    public const string File = "settings/database-nodes.json";

    private const string SecondsExpected = "found a time in milliseconds, expected Unix seconds";

    /// <summary>Needs a running game, for it looks things up in tables and terms.</summary>
    public static List<string> FindMistakes(string json)
    {
        if (!GameDataManager.IsInitialized)
        {
            var tables = new GameDataManager();
            tables.Initialize();
            tables.LoadAll();
        }

        try
        {
            OperatorNodes.Read(json); // throws where the database would refuse it
            return [.. FindMistakes(JsonNode.Parse(json)!.AsObject()).Select(mistake => $"{File}, {mistake}")];
        }
        catch (Exception unreadable) when (unreadable is JsonException or InvalidOperationException)
        {
            return [$"{File}, {unreadable.Message}"];
        }
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => FindMistakes(Content.Text(File) ?? "{}");

    private static IEnumerable<string> FindMistakes(JsonObject root)
    {
        if (!OperatorNodes.SaysWhetherOpen(root["ServerStatus"]?.ToJsonString()))
            yield return "ServerStatus: expected 200 for open, 0 for closed, or the end of a maintenance in Unix milliseconds";
        if (GameVersion.Parse(root["GameVersion"]?["Android"]?.ToString()) is null)
            yield return "GameVersion/Android: expected three numbers such as \"1.2.0\"";

        var gifts = root["GlobalGiftCampaigns"] as JsonObject ?? [];
        var experiments = root["experiments"]?["registry"] as JsonObject ?? [];
        var unknown = FindUnknown("", root, OperatorNodes.Names.Select(static name => name.Split('/')[0]))
            .Concat(FindUnknown<RemoteAnnouncementConfig>("Announcement", root["Announcement"], JsonFormat.Records))
            .Concat(gifts.SelectMany(gift => FindUnknown<GlobalGiftCampaignData>($"gift \"{gift.Key}\"", gift.Value, JsonFormat.Records)))
            .Concat(experiments.SelectMany(one => FindUnknown<ExperimentDefinition>($"experiment \"{one.Key}\"", one.Value, JsonFormat.Rows)));
        foreach (var mistake in unknown.Concat(gifts.SelectMany(static gift => FindMistakes(gift.Key, gift.Value))))
            yield return mistake;

        foreach (var (key, node) in experiments)
        {
            var definition = JsonFormat.Rows.Read<ExperimentDefinition>(node);
            if (!ExperimentAssignmentResolver.TryValidate(definition, out var error))
                yield return $"experiment \"{key}\": {error}";
            else if (Math.Max(definition.StartAtUnix, definition.EndAtUnix) >= OperatorNodes.FirstMillisecond)
                yield return $"experiment \"{key}\": {SecondsExpected}";
        }
    }

    private static IEnumerable<string> FindMistakes(string key, JsonNode? node)
    {
        var gift = JsonFormat.Records.Read<GlobalGiftCampaignData>(node) ?? new();
        if (Math.Max(gift.CreatedAtUnix, Math.Max(gift.StartAtUnix, gift.ExpireAtUnix)) >= OperatorNodes.FirstMillisecond)
            yield return $"gift \"{key}\": {SecondsExpected}";
        if (gift.ExpireAtUnix > 0 && gift.ExpireAtUnix <= gift.StartAtUnix)
            yield return $"gift \"{key}\": it ends before it starts";
        if (MailRewards.Parse(gift.ResolveRewardItems()).Count < GetItemsData.FetchGetItemList(gift.ResolveRewardItems()).Count)
            yield return $"gift \"{key}\": it holds more than games take out of one letter";
        if (gift.RewardKey.Length > 0 && gift.ResolveRewardData() is null)
            yield return $"gift \"{key}\", RewardKey: found \"{gift.RewardKey}\", expected a key of GetItemsData";
        if (gift.ResolveRewardItems().Length == 0)
            yield return $"gift \"{key}\" holds nothing: expected a RewardKey or RewardItems";
        foreach (var entry in DelimitedStringParser.SplitEntries(gift.RewardItems))
        {
            if (new RewardAttribute().Expect(entry) is { } expected)
                yield return $"gift \"{key}\", RewardItems: found \"{entry}\", expected {expected}";
        }

        foreach (var text in (string[])[gift.Title, gift.Desc])
        {
            if (text.StartsWith("MailBox/", StringComparison.Ordinal) && Terms.Find(text) is null)
                yield return $"gift \"{key}\": there is no term \"{text}\"";
        }
    }

    private static IEnumerable<string> FindUnknown<T>(string place, JsonNode? node, JsonFormat format)
    {
        _ = format.Read<T>(node); // throws where a value does not fit
        return FindUnknown(place + ", ", node, format.Options.GetTypeInfo(typeof(T)).Properties.Select(static member => member.Name));
    }

    private static IEnumerable<string> FindUnknown(string place, JsonNode? node, IEnumerable<string> known) =>
        (node as JsonObject ?? []).Select(static field => field.Key).Except(known)
            .Select(name => $"{place}{name}: expected one of {string.Join(", ", known)}");
}
