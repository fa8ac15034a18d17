using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.Startup.Accounts;

/// <summary>
/// What everybody sees of a player outside of the account: the places on the season's board and in the camp. Left behind, they
/// would rank before others who are still there. They go first, for only the account's owner may remove them.
/// </summary>
internal static class PublicPlaces
{
    private const int FirstPlaces = 50;
    private const int PlayersAtOnce = 3; // each may take a connection, of which a shared database has few
    private const float TimeoutSeconds = 5f;

    /// <param name="newGuid">Where the save moves to; null when it is deleted.</param>
    public static Task LeaveAsync(string? newGuid = null) => Task.WhenAll(
        EndlessDungeonFeature.Leaderboard.LeaveAsync(newGuid), new FirebaseCampCombatRepository().LeaveAsync(SaveHandler.UserGuid));

    /// <summary>Removes those of players who have gone from the first places. Older versions leave them behind.</summary>
    /// <param name="players">Best first, and without the nameless ones, whose place is part of a result.</param>
    /// <returns>Whether there were any, so that the list must be read again.</returns>
    public static async Task<bool> ClearAsync(DatabaseReference entries, IEnumerable<string> players)
    {
        var gone = new List<string>();
        foreach (var some in players.Take(FirstPlaces).Where(player => player != SaveHandler.UserGuid).Chunk(PlayersAtOnce))
            gone.AddRange(some.Zip(await Task.WhenAll(some.Select(IsGoneAsync))).Where(asked => asked.Second).Select(asked => asked.First));
        await Task.WhenAll(gone.Select(player => entries.Child(player).RemoveAsync())).Within(TimeoutSeconds, "clear the list");
        return gone.Count > 0;
    }

    private static async Task<bool> IsGoneAsync(string player)
    {
        try
        {
            var save = HostedServices.Database.Root().Child(SavePaths.InAccount(player, "PlayerSave"));
            return !(await save.ReadAsync().Within(TimeoutSeconds, "look for a player")).Exists;
        }
        catch (Exception refusal) when (refusal is DatabaseException or TimeoutException)
        {
            return false; // a save that is there is closed to others
        }
    }
}
