/*
 * Checks the operators' settings, a JSON text, and returns a message for each mistake it finds.
 * The public FindMistakes makes sure the game's tables are loaded, lets OperatorNodes read the
 * text, and then walks the tree. Nodes with fields go through CheckFolder, CheckEach or Check,
 * which put the place before each message, so the methods that judge a gift, an experiment or a
 * switch say only what is wrong. The sequences are largely lazy, and the list that the public
 * method builds is what runs them.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Experiments;
using Velmoor.Game.Experiments.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Startup.ServerGate;

/// <summary>Finds what operators have got wrong before players meet it: what would shut them out, and what it would offer in vain.</summary>
public static class OperatorNodesCheck
{
    public const string File = "settings/database-nodes.json";

    private const string SecondsExpected = "found a time in milliseconds, expected Unix seconds";
    private const string FieldsExpected = "expected fields in braces";

    /// <summary>Needs a running game, for it looks things up in tables and terms.</summary>
    public static List<string> FindMistakes(string json)
    {
        // Tables that are loaded already are left alone; a second load would be wasted work.
        if (!GameDataManager.IsInitialized)
        {
            var tables = new GameDataManager();
            tables.Initialize();
            tables.LoadAll();
        }

        try
        {
            OperatorNodes.Read(json); // throws where the database would refuse it
            // The list is filled inside the try, so an exception from a lazy check also ends up as
            // a message here.
            return [.. FindMistakes(JsonNode.Parse(json)!.AsObject()).Select(mistake => $"{File}, {mistake}")];
        }
        catch (Exception unreadable) when (unreadable is JsonException or InvalidOperationException)
        {
            return [$"{File}, {unreadable.Message}"];
        }
    }

    /// <summary>
    /// A missing file is checked as an empty object, not skipped.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => FindMistakes(Content.Text(File) ?? "{}");

    private static IEnumerable<string> FindMistakes(JsonObject root)
    {
        if (!OperatorNodes.SaysWhetherOpen(root["ServerStatus"]?.ToJsonString()))
            yield return "ServerStatus: expected 200 for open, 0 for closed, or the end of a maintenance in Unix milliseconds";
        // If GameVersion isn't an object, the cast gives null and this is reported; CheckFolder
        // then adds that fields in braces were expected.
        if (GameVersion.Parse((root["GameVersion"] as JsonObject)?["Android"]?.ToString()) is null)
            yield return "GameVersion/Android: expected three numbers such as \"1.2.0\"";

        var experiments = root["experiments"];
        // The order here is the order of the messages. The last entry looks for unknown names at
        // the root, where a name that is a path counts by the part before its first slash.
        IEnumerable<string>[] others =
        [
            CheckFolder("GameVersion", root["GameVersion"], static version => FindUnknown(version, ["Android"])),
            CheckFolder("experiments", experiments, static folder => FindUnknown(folder, ["registry"])),
            CheckFolder("FeatureFlags", root["FeatureFlags"], static flags => FindMistakesOfSwitches("", flags)),
            Check<RemoteAnnouncementConfig>("Announcement", root["Announcement"], JsonFormat.Records, static news => news.FindMistakes()),
            CheckEach<GlobalGiftCampaignData>("GlobalGiftCampaigns", root["GlobalGiftCampaigns"], "gift", JsonFormat.Records, static (_, gift) => FindMistakes(gift)),
            CheckEach<ExperimentDefinition>("experiments/registry", (experiments as JsonObject)?["registry"], "experiment", JsonFormat.Rows, FindMistakes),
            FindUnknown(root, OperatorNodes.Names.Select(static name => name.Split('/')[0])),
        ];
        foreach (var mistake in others.SelectMany(static mistakes => mistakes))
            yield return mistake;
    }

    private static IEnumerable<string> FindMistakesOfSwitches(string path, JsonNode? node)
    {
        // Folders are walked to their leaves, and the path grows on the way: from "" to "a", then
        // to "a/b". The trim removes the slash that the empty start would leave in front.
        if (node is JsonObject folder)
            return folder.SelectMany(inner => FindMistakesOfSwitches($"{path}/{inner.Key}".Trim('/'), inner.Value));

        // A whole number is passed on as a long and anything else as text, so true and "true" are
        // judged alike.
        object? value = node is JsonValue number && number.TryGetValue(out long whole) ? whole : node?.ToString();
        // A null is no mistake. The path is judged before the value, so a switch gets one message
        // at most.
        return node is null ? []
            : !PassSwitches.Paths.Contains(path) ? [$"{path}: expected {PassSwitches.Paths[0]}, or one such as {PassSwitches.Paths[1]}"]
            : PassSwitches.ParseRemoteValue(value) is null ? [$"{path}: found {node.ToJsonString()}, expected true or false"]
            : [];
    }

    /// <summary>
    /// Stops at the first mistake, as the later tests build on the earlier ones: the variants are
    /// read without null checks only because TryValidate has passed.
    /// </summary>
    private static IEnumerable<string> FindMistakes(string key, ExperimentDefinition experiment)
    {
        if (!ExperimentService.KnownIds.Contains(key))
            return [$"the game knows only {string.Join(", ", ExperimentService.KnownIds)}"];
        if (!ExperimentAssignmentResolver.TryValidate(experiment, out var error))
            return [error];
        if (experiment.ExperimentId != key)
            return [$"ExperimentId: found \"{experiment.ExperimentId}\", expected \"{key}\""];
        // The larger of the two times is enough to show that either is in milliseconds.
        if (Math.Max(experiment.StartAtUnix, experiment.EndAtUnix) >= OperatorNodes.FirstMillisecond)
            return [SecondsExpected];
        // Each variant is tried as if a player had been assigned to it, and those that the game
        // can't apply are reported.
        return experiment.Variants!
            .Where(variant => !ExperimentService.CanApply(ExperimentAssignment.Assigned(key, experiment.Revision, variant!.Id!, variant.IntValue)))
            .Select(static variant => $"Variants: the game has no variant \"{variant!.Id}\" with IntValue {variant.IntValue}");
    }

    /// <summary>
    /// Goes on after a mistake, unlike the check of an experiment, so one gift can yield several
    /// messages.
    /// </summary>
    private static IEnumerable<string> FindMistakes(GlobalGiftCampaignData gift)
    {
        if (Math.Max(gift.CreatedAtUnix, Math.Max(gift.StartAtUnix, gift.ExpireAtUnix)) >= OperatorNodes.FirstMillisecond)
            yield return SecondsExpected;
        // An end of 0 is not compared with the start. An end equal to the start is a mistake: 500
        // and 500 is reported, 0 and 0 is not.
        if (gift.ExpireAtUnix > 0 && gift.ExpireAtUnix <= gift.StartAtUnix)
            yield return "it ends before it starts";
        // Compares what the mail's parser keeps with the full list: if the rewards name five items
        // and the parser returns three, the gift is reported.
        if (MailRewards.Parse(gift.ResolveRewardItems()).Count < GetItemsData.FetchGetItemList(gift.ResolveRewardItems()).Count)
            yield return "it holds more than games take out of one letter";
        if (gift.RewardKey.Length > 0 && gift.ResolveRewardData() is null)
            yield return $"RewardKey: found \"{gift.RewardKey}\", expected a key of GetItemsData";
        if (gift.ResolveRewardItems().Length == 0)
            yield return "it holds nothing: expected a RewardKey or RewardItems";
        foreach (var entry in DelimitedStringParser.SplitEntries(gift.RewardItems))
        {
            // The form of an entry is tested first, and only a well-formed one is looked up. One
            // item that can be granted is enough for the entry to pass.
            if (new RewardAttribute().Expect(entry) is { } expected)
                yield return $"RewardItems: found \"{entry}\", expected {expected}";
            else if (!GetItemsData.FetchGetItemList(entry).Exists(GetItemHandler.CanGrant))
                yield return $"RewardItems: found \"{entry}\", which the game doesn't give";
        }

        foreach (var text in (string[])[gift.Title, gift.Desc])
        {
            // Only a text that starts with "MailBox/", in just this case, is looked up as a term;
            // other texts are let through.
            if (text.StartsWith("MailBox/", StringComparison.Ordinal) && Terms.Find(text) is null)
                yield return $"there is no term \"{text}\"";
        }
    }

    /// <summary>
    /// A missing folder is handed on as null, and the callback decides whether that is a mistake.
    /// </summary>
    private static IEnumerable<string> CheckFolder(string place, JsonNode? node, Func<JsonNode?, IEnumerable<string>> findMistakes) =>
        node is null or JsonObject ? findMistakes(node).Select(mistake => $"{place}, {mistake}") : [$"{place}: {FieldsExpected}"];

    /// <summary>
    /// The key of each entry becomes part of its place, as in: gift "spring", RewardKey: ... A
    /// missing folder has no entries and so no mistakes.
    /// </summary>
    private static IEnumerable<string> CheckEach<T>(
        string folder, JsonNode? node, string kind, JsonFormat format, Func<string, T, IEnumerable<string>> findMistakes) where T : new() => node switch
        {
            null => [],
            JsonObject entries => entries.SelectMany(entry =>
                Check<T>($"{kind} \"{entry.Key}\"", entry.Value, format, data => findMistakes(entry.Key, data))),
            _ => [$"{folder}: {FieldsExpected}"],
        };

    /// <summary>What is wrong with a node that has fields, with its place before each mistake.</summary>
    private static IEnumerable<string> Check<T>(string place, JsonNode? node, JsonFormat format, Func<T, IEnumerable<string>> findMistakes) where T : new()
    {
        if (node is not (null or JsonObject))
            return [$"{place}: {FieldsExpected}"];

        try
        {
            // The names come from the serializer's own contract, so they are the ones it uses in
            // JSON.
            var known = format.Options.GetTypeInfo(typeof(T)).Properties.Select(static member => member.Name);
            // The node is read at once, inside the try, though the result is lazy. A missing node
            // is judged by the defaults of a new T.
            return FindUnknown(node, known).Concat(findMistakes(format.Read<T>(node) ?? new T())).Select(mistake => $"{place}, {mistake}");
        }
        catch (JsonException misfit)
        {
            // The path moves to the front: "$.StartAtUnix" becomes "StartAtUnix", and the message
            // is cut where it would repeat the path.
            return [$"{place}, {misfit.Path?.TrimStart('$', '.')}: {misfit.Message.Split(" Path: ")[0]}"];
        }
    }

    /// <summary>
    /// Names are compared by exact case. A node that isn't an object has no names, so nothing is
    /// reported for it.
    /// </summary>
    private static IEnumerable<string> FindUnknown(JsonNode? node, IEnumerable<string> known) =>
        (node as JsonObject ?? []).Select(static field => field.Key).Except(known)
            .Select(name => $"{name}: expected one of {string.Join(", ", known)}");
}
