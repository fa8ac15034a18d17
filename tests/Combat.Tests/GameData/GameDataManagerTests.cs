/*
 * Checks how game data tables are loaded, looked up and validated. A factory supplies the table
 * text, Initialize makes the first store the shared instance, and a table has to be loaded before
 * its rows can be found. Failures come back as null or false along with a report, so the first
 * test collects the reports and compares them in order at the end.
 */
using System.Diagnostics.CodeAnalysis;
using QV.Buffs;
using QV.GameData;

namespace QV.Tests.GameData;

public class GameDataManagerTests
{
    /// <summary>
    /// Knows a single table, BuffData, and answers false with null for any other key.
    /// </summary>
    private sealed class OneTable(string text) : IGameDataSource
    {
        public bool TryGetText(string tableKey, [NotNullWhen(true)] out string? found)
        {
            found = tableKey == nameof(BuffData) ? text : null;
            return found is not null;
        }
    }

    [Fact]
    public void The_first_store_serves_the_framework()
    {
        using var game = new GameHost();
        var reports = new List<string>();
        GameDataDiagnostics.Error += reports.Add;
        // Two rows share the key "Song": the lookup by key finds the first, with its 1.5, while
        // the buff group holds both. The null between them does not stop the load.
        GameDataManager.DefaultSourceFactory = () => new OneTable("""[{"ID":1,"Key":"Song","Duration":"1.5"},null,{"ID":2,"Key":"Song"}]""");
        var store = new GameDataManager();
        store.Initialize();

        Assert.Null(store.GetGameDataWithKey<BuffData>("Song"));
        Assert.True(store.LoadGameData("BuffData"));
        Assert.False(store.LoadGameData("Nothing"));
        // A second store is reported and does not replace the first as Instance.
        new GameDataManager().Initialize();

        Assert.Same(store, GameDataManager.Instance);
        Assert.Equal(1.5f, store.GetGameDataWithKey<BuffData>("Song")!.Duration);
        Assert.Equal(2, store.GetGameDataWithID<BuffData>(1)!.GetBuffGroup().Count);
        Assert.Equal("Song", store.LoadGameData<BuffData>("BuffData", id: 2)!.Key);
        Assert.Collection(
            reports,
            report => Assert.Equal("BuffData can't be found, use LoadGameData first", report),
            report => Assert.Equal("Nothing does not match any loaded game data type.", report),
            report => Assert.StartsWith("Multiple instances of GameDataManager detected!", report));
    }

    /// <summary>
    /// Indexes count from 0. Unlike the load above, this check refuses a null row.
    /// </summary>
    [Theory]
    [InlineData("""[{"ID":1,"Key":"a"},{"ID":2,"Key":"b"}]""", "")]
    [InlineData("[]", "BuffData contains no rows.")]
    [InlineData("[null]", "BuffData contains an invalid row at index 0.")]
    [InlineData("""[{"ID":1}]""", "BuffData contains a row with no Key at index 0.")]
    [InlineData("""[{"ID":3,"Key":"a"},{"ID":3,"Key":"b"}]""", "BuffData contains duplicate ID 3.")]
    public void A_table_is_checked_before_it_is_used(string json, string expected)
    {
        GameDataManager.TryValidateGameDataArray("BuffData", json, out var error);
        Assert.Equal(expected, error);
    }
}
