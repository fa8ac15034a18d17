namespace Velmoor.Services.Database.Server;

/// <summary>
/// Games read a board by its index only where an operator has vouched that every entry has a rank key. The embedded database
/// is its own operator, and its rules take no entry without one, so it vouches for each board that has grown long.
/// </summary>
internal static class LongBoards
{
    /// <summary>What a game asks for. A shorter board is read whole anyway.</summary>
    private const int TopCount = 50;

    public static IEnumerable<Change> FindFlagsToSet(IEnumerable<Change> changes, StoredData data)
    {
        foreach (var change in changes)
        {
            if (!change.Path.StartsWith("leaderboards/", StringComparison.Ordinal)
                || change.Path.Split('/') is not [_, var board, var season, "entries", _])
                continue;

            var flag = $"leaderboards/{board}/{season}/meta/rankKeyBackfillComplete";
            if (!data.Exists(flag) && data.ListKeys(DataPath.Parent(change.Path)).Skip(TopCount - 1).Any())
                yield return new Change(flag, new DataNode(true));
        }
    }
}
