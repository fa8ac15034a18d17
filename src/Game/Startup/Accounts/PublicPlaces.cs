using Velmoor.Engine.Storage;
using Velmoor.Game.CampCombat;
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
    private const int ChangesAtOnce = 100; // a database may refuse more
    private const float TimeoutSeconds = 5f;

    /// <param name="newGuid">Where the save moves to; null when it is deleted.</param>
    public static Task LeaveAsync(string? newGuid = null)
    {
        CampCombatFeature.Instance?.TotalsReader.ForgetWritten(); // who stays after all takes the place again
        return Task.WhenAll(
            EndlessDungeonFeature.Leaderboard.LeaveAsync(newGuid), new FirebaseCampCombatRepository().LeaveAsync(SaveHandler.UserGuid));
    }

    /// <summary>
    /// Changes the player's own places in one update: on a slow line, one after the other would never reach the last. It is refused where a
    /// place isn't there, for those from before the save moved to a login are the old id's. Then halves find out which are.
    /// </summary>
    /// <param name="changes">Paths with their new values, the oldest places first.</param>
    public static async Task ChangeAsync(IEnumerable<KeyValuePair<string, object?>> changes)
    {
        foreach (var some in changes.Chunk(ChangesAtOnce))
            await ChangeSomeAsync(some);
    }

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

    private static async Task ChangeSomeAsync(KeyValuePair<string, object?>[] changes)
    {
        if (await TryChangeAsync(changes))
            return;

        var half = changes.Length / 2;
        if (half == 0 || !(await TryChangeAsync(changes[..1]) || await TryChangeAsync([changes[half]]) || await TryChangeAsync(changes[^1..])))
        {
            Log.Warning($"{changes.Length} places stay as they are, from {changes[0].Key} on."); // where those three aren't there, the others aren't either
            return;
        }

        await ChangeSomeAsync(changes[..half]);
        await ChangeSomeAsync(changes[half..]);
    }

    private static async Task<bool> TryChangeAsync(KeyValuePair<string, object?>[] changes)
    {
        try
        {
            await HostedServices.Database.Root().UpdateAsync(changes.ToDictionary());
            return true;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            return false;
        }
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
