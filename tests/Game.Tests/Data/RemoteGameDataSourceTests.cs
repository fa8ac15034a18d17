/*
 * Plays both sides of publishing tables. Publish puts a manifest and its files into a dictionary
 * of addresses, and Prepare lets a RemoteGameDataSource fetch them through Answer, so no network
 * is needed. The dictionary, the request count and the cache folder belong to one test case, as
 * xUnit creates a new instance for each. Calling Prepare again within a case therefore acts as a
 * later start of the game over the same disk cache.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Velmoor.Engine.Assets;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Sources;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Tests.Data;

/// <summary>A host that publishes tables, and games that fetch them.</summary>
public sealed class RemoteGameDataSourceTests : IDisposable
{
    private static readonly Uri Manifest = new("https://tables.example/any/manifest.json");

    private readonly DirectoryInfo _disk = Directory.CreateTempSubdirectory("velmoor-tables");
    private readonly Dictionary<Uri, byte[]> _host = [];
    private int _requests;

    public void Dispose() => _disk.Delete(recursive: true);

    [Fact]
    public void A_published_set_is_fetched_once_and_outlasts_the_host()
    {
        using var game = new GameHost();
        var version = Publish(gateCost: 70);

        var first = Prepare(game);
        // 31 requests are the manifest and one file for each of the 30 tables.
        Assert.Equal((version, 31), (first.ActiveDataVersion, _requests));
        Assert.Equal(70, CostOf(first));

        // With the host emptied, the second start asks once, for the manifest, gets nothing and
        // falls back on the set kept on disk.
        _host.Clear();
        _requests = 0;
        var later = Prepare(game);
        Assert.Equal((version, 1), (later.ActiveDataVersion, _requests));
        Assert.True(later.TryGetText("equipmentdata", out var equipment)); // published under its older name
        Assert.Equal("[]", equipment);
        Assert.False(later.TryGetText("BuffData", out _));
    }

    [Fact]
    public void A_whole_game_loads_from_a_published_set_with_the_shipped_tables_behind_it()
    {
        using var game = new GameHost();
        // The other tables need real rows here, because LoadAll reads the whole set and not just
        // the gates.
        Publish(gateCost: 70, hasShippedRows: true);
        var tables = new GameDataManager { Source = new LayeredGameDataSource(Prepare(game)) };

        tables.LoadAll();

        // Single proves that a published table replaces the shipped one as a whole; merged rows
        // would make more than one gate.
        Assert.Equal(70, tables.GetAllGameData<GateData>()!.Single().UnlockCost);
        Assert.NotEmpty(tables.GetAllGameData<KivBuffData>()!);
    }

    [Fact]
    public void A_set_that_arrives_damaged_leaves_the_last_good_one()
    {
        using var game = new GameHost();
        var good = Publish(gateCost: 70);
        Prepare(game);

        var bad = Publish(gateCost: 80);
        // "[]" is a valid list of rows, so only the length and hash in the manifest can give the
        // damage away. The new cost gives this set a version of its own, and the good set stays on
        // disk beside it.
        _host[FileOf(bad, "GateData")] = "[]"u8.ToArray();
        game.Expect("Validation failed for table 'GateData'");
        var source = Prepare(game);

        Assert.Equal((good, 70), (source.ActiveDataVersion, CostOf(source)));
        // A failed download must leave no half-finished set behind in staging.
        Assert.Empty(Directory.EnumerateFileSystemEntries(Path.Combine(_disk.FullName, "staging")));

        // A trailing space keeps the JSON readable but changes its length and hash. As the host is
        // empty too, no usable set is left and the version is null.
        File.AppendAllText(Path.Combine(_disk.FullName, "versions", good, "GateData.json"), " ");
        _host.Clear();
        Assert.Null(Prepare(game).ActiveDataVersion); // nor is a set used that the disk has damaged
    }

    /// <summary>
    /// Each case swaps a piece of text wherever it occurs in the manifest. The quotes around
    /// "AreaData" limit that swap to the tableKey and leave the path alone, and "gatedata" counts
    /// as a duplicate of GateData despite its case.
    /// </summary>
    [Theory]
    [InlineData("\"schemaVersion\":1", "\"schemaVersion\":2", "Unsupported schemaVersion '2'.")]
    [InlineData("v1.0.3", "v1.0.4", "Manifest appVersion 'v1.0.4' does not match expected 'v1.0.3'.")]
    [InlineData("v1.0.3", "", "Manifest appVersion '<missing>' does not match expected 'v1.0.3'.")]
    [InlineData("AreaData", "gatedata", "Duplicate tableKey 'GateData'.")]
    [InlineData("\"AreaData\"", "\"BuffData\"", "Unexpected tableKey 'BuffData'.")]
    [InlineData("/AreaData.json", "/../AreaData.json", "Path traversal is not allowed.")]
    [InlineData("/AreaData.json", "/Areas.json", "/AreaData.json'.")]
    public void A_manifest_that_does_not_fit_is_refused(string right, string wrong, string expected)
    {
        using var game = new GameHost();
        Publish(gateCost: 70);
        _host[Manifest] = Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(_host[Manifest]).Replace(right, wrong));
        game.Expect(expected);
        // Nothing was cached before, so a refused manifest leaves no set to fall back on.
        Assert.Null(Prepare(game, "1.0.3").ActiveDataVersion);
    }

    /// <summary>
    /// The one form has a small v, no blanks around it and keeps a suffix such as -rc.1. A single
    /// number, five numbers or an empty text give null.
    /// </summary>
    [Theory]
    [InlineData("V1.2.3", "v1.2.3")]
    [InlineData(" 1.2.3-rc.1 ", "v1.2.3-rc.1")]
    [InlineData("1", null)]
    [InlineData("1.2.3.4.5", null)]
    [InlineData("", null)]
    public void Versions_have_one_form(string version, string? expected)
    {
        AppVersion.TryNormalizeAppVersion(version, out var normalized);
        Assert.Equal(expected, normalized);
    }

    /// <summary>
    /// Only the host of the given address is kept: "/any/" gives way to the folder of the app
    /// version, whose number gains its v. Without a choice there is no address at all.
    /// </summary>
    [Theory]
    [InlineData(null, null)]
    [InlineData("TEST", "https://test.example/app-versions/v1.0.3/manifest.json")]
    [InlineData("anything else", "https://tables.example/app-versions/v1.0.3/manifest.json")]
    public void A_designer_chooses_the_host_and_only_the_test_host_has_a_cache_apart(string? choice, string? expected)
    {
        using var game = new GameHost();
        if (choice is not null)
            EditorEnvironments.Chosen = choice;
        var hosts = new EditorEnvironments(Manifest, new Uri("https://test.example/manifest.json"));

        Assert.Equal(expected, hosts.ResolveEditorManifestUrl(EditorEnvironments.Chosen, "1.0.3")?.AbsoluteUri);
        Assert.Equal(choice == "TEST", EditorEnvironments.ResolveEditorCacheRoot(EditorEnvironments.Chosen) is not null);
    }

    /// <summary>
    /// Six missing tables leave 24 files, one leaves 29. The two messages tell a bundle that is too
    /// small from one that is large enough but lacks a required table.
    /// </summary>
    [Theory]
    [InlineData(true, 0, "")]
    [InlineData(false, 0, "")]
    [InlineData(false, 6, "Fallback bundle must contain the registered required files.")]
    [InlineData(false, 1, "Fallback bundle is missing required tables.")]
    public void The_bundle_is_whole_or_nothing(bool isPacked, int missing, string expected)
    {
        var files = GameDataTableRegistry.TableKeys.Skip(missing).Select(key => new { tableKey = key, text = "[]" });
        var bytes = JsonSerializer.SerializeToUtf8Bytes(new { files });
        if (isPacked)
        {
            using var packed = new MemoryStream();
            // The gzip stream must be closed before the bytes are taken, since closing writes the
            // last block and the trailer. ToArray still works on the closed memory stream.
            using (var gzip = new GZipStream(packed, CompressionMode.Compress))
                gzip.Write(bytes);
            bytes = packed.ToArray();
        }

        Assert.Equal(expected.Length == 0, GameDataFallback.TryDecode(bytes, out var bundle, out var error));
        Assert.Equal((expected, expected.Length == 0 ? 30 : null), (error, bundle?.Files.Count));
    }

    private RemoteGameDataSource Prepare(GameHost game, string? appVersion = null)
    {
        // Each call makes a new source over the same folder, so whatever carries over comes from
        // the disk. Without an appVersion the manifest's own is not compared.
        var source = new RemoteGameDataSource(Manifest, cacheFolder: _disk.FullName, download: Answer, expectedAppVersion: appVersion);
        game.Await(source.PrepareAsync());
        return source;
    }

    private Task<byte[]?> Answer(Uri address)
    {
        // Requests for unknown addresses count too; they are answered with null, as if the host
        // had nothing there.
        _requests++;
        return Task.FromResult(_host.GetValueOrDefault(address));
    }

    private static int CostOf(RemoteGameDataSource source)
    {
        var tables = new GameDataManager { Source = source };
        return tables.LoadGameData<GateData>("GateData")[0].UnlockCost;
    }

    /// <summary>Publishes a set in which only one gate differs, and gives its version.</summary>
    private string Publish(int gateCost, bool hasShippedRows = false)
    {
        // EquipmentData goes out under its older name, so each published set also tests that this
        // name is accepted. Shipped rows are still looked up under the registry's key.
        var tables = GameDataTableRegistry.TableKeys.ToDictionary(
            key => key == "EquipmentData" ? "UniqueEquipmentData" : key,
            key => key == "GateData" ? $$"""[{"ID":1,"Key":"a","UnlockCost":{{gateCost}}}]"""
                : hasShippedRows ? Content.Text($"tables/{key}.json")!
                : "[]");
        // The version is computed from the texts, so a cost of 70 and one of 80 give different
        // versions. It must be known before the files are stored, as it is part of their
        // addresses.
        var version = RemoteGameDataManifest.ComputeDataVersion(tables);
        foreach (var (key, text) in tables)
            _host[FileOf(version, key)] = Encoding.UTF8.GetBytes(text);
        // Hash and length are taken from the same UTF-8 bytes that the host serves, or validation
        // would reject the set.
        _host[Manifest] = JsonSerializer.SerializeToUtf8Bytes(new
        {
            schemaVersion = 1,
            appVersion = "v1.0.3",
            dataVersion = version,
            files = tables.Select(table => new
            {
                tableKey = table.Key,
                path = $"/versions/{version}/{table.Key}.json",
                sha256 = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(table.Value))),
                byteLength = Encoding.UTF8.GetByteCount(table.Value),
            }),
        });
        return version;
    }

    /// <summary>
    /// Must agree with the path that Publish writes into the manifest, or the files would not be
    /// found.
    /// </summary>
    private static Uri FileOf(string version, string tableKey) => new($"https://tables.example/versions/{version}/{tableKey}.json");
}
