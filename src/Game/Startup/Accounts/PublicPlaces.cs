using Velmoor.Engine.Storage;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.Clock;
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
    /// <returns>Whose places were removed.</returns>
    public static async Task<IReadOnlyList<string>> ClearAsync(DatabaseReference entries, IEnumerable<string> players)
    {
        var removed = new List<string>();
        foreach (var some in players.Take(FirstPlaces).Where(player => player != SaveHandler.UserGuid).Chunk(PlayersAtOnce))
        {
            var areRemoved = await Task.WhenAll(some.Select(player => TryRemoveAsync(entries, player)));
            removed.AddRange(some.Where((_, i) => areRemoved[i]));
        }

        return removed;
    }

    /// <summary>Whether a list that is only looked at may be cleared now: once a day, for that asks about each of its players.</summary>
    public static bool TakeTurnToClear(string list)
    {
        var (key, today) = ("PlacesCleared." + list, (int)(GameTimerManager.UtcNow - DateTime.UnixEpoch).TotalDays);
        if (Preferences.GetInt(key) == today)
            return false;

        Preferences.SetInt(key, today);
        return true;
    }

    private static async Task<bool> TryRemoveAsync(DatabaseReference entries, string player)
    {
        try
        {
            var save = HostedServices.Database.Root().Child(SavePaths.InAccount(player, "PlayerSave"));
            if ((await save.ReadAsync().Within(TimeoutSeconds, "look for a player")).Exists)
                return false;

            await entries.Child(player).RemoveAsync().Within(TimeoutSeconds, "remove a place");
            return true;
        }
        catch (Exception refusal) when (refusal is DatabaseException or TimeoutException)
        {
            return false; // a save that is there is closed to others, and so is the place of somebody who has come back
        }
    }
}
