using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Save;

/// <summary>Takes single things out of a stored account, as a damaged disk or an old version may have done.</summary>
public sealed partial class LackingRecordTests : IDisposable
{
    private const int Mission = 150;

    /// <summary>Without it nobody knows who plays, and support has to look.</summary>
    private const string Leader = "PartySave/PartySave/LeaderHeroID";

    private readonly EmbeddedServer _server = new(TimeProvider.System);
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    private GameOptions Device => Devices.On(_server) with { DataFolder = _folder.FullName };

    public void Dispose()
    {
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact(Explicit = true)] // it starts some hundred games: for changes to what records hold
    public void No_value_that_is_missing_closes_the_world()
    {
        var (uid, account) = PlayBefore();
        var failures = new List<string>();
        foreach (var path in ListPaths(account, "").Where(path => path != Leader).DistinctBy(path => Number().Replace(path, "/#")).ToList())
        {
            var lacking = account.DeepClone();
            Remove(lacking, path.Split('/'));
            _server.Publish($"users/{uid}", lacking.ToJsonString());
            if (Record.Exception(PlayOn) is { } failure)
                failures.Add($"{path}: {failure.Message.ReplaceLineEndings(" ")}");
        }

        Assert.True(failures.Count == 0, string.Join("\n", failures));
    }

    private void PlayOn()
    {
        using var game = new GameHost(Device);
        Scene.Load(BootScene.Name);
        game.RunUntil(() => Starting.OffersStart);
        game.Tap("Start");
        game.RunUntil(() => MissionScene.IsPlaying || CampCombatFeature.BlocksAutomaticPopups || Starting.Message.Length > 0);
        Assert.Equal("", Starting.Message);
        if (MissionScene.IsPlaying) // else a camp is to be chosen anew
            game.GoTo("Area0"); // open even to who has lost the story
    }

    private static IEnumerable<string> ListPaths(JsonNode? node, string path)
    {
        var children = node switch
        {
            JsonObject thing => thing.Select(child => (child.Key, child.Value)),
            JsonArray list => list.Select((child, i) => ($"{i}", child)),
            _ => [],
        };
        foreach (var (key, child) in children)
        {
            var place = path.Length == 0 ? key : $"{path}/{key}";
            if (place.Split('/').Length > 2)
                yield return place;
            foreach (var inner in ListPaths(child, place))
                yield return inner;
        }
    }

    private static void Remove(JsonNode node, ReadOnlySpan<string> path)
    {
        if (path.Length > 1)
            Remove(node is JsonArray list ? list[int.Parse(path[0])]! : node[path[0]]!, path[1..]);
        else if (node is JsonArray entries)
            entries[int.Parse(path[0])] = null;
        else
            node.AsObject().Remove(path[0]);
    }

    private (string Uid, JsonNode Account) PlayBefore()
    {
        using var game = MissionScene.Play(Mission, Device);
        game.Pass(seconds: 20);
        game.Await(SaveHandler.FlushPendingWritesAsync());
        return (SaveHandler.UserGuid, JsonNode.Parse(game.Await(Shop.Account().ReadAsync()).RawJson)!);
    }

    [GeneratedRegex("/[^/]*[0-9][^/]*")]
    private static partial Regex Number();
}
