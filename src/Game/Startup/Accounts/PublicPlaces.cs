using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Save;

namespace Velmoor.Game.Startup.Accounts;

/// <summary>
/// What everybody sees of a player outside of the account: the places on the season's board and in the camp. Left behind, they
/// would rank before others who are still there. They go first, for only the account's owner may remove them.
/// </summary>
internal static class PublicPlaces
{
    /// <param name="newGuid">Where the save moves to; null when it is deleted.</param>
    public static Task LeaveAsync(string? newGuid = null) => Task.WhenAll(
        EndlessDungeonFeature.Leaderboard.LeaveAsync(newGuid), new FirebaseCampCombatRepository().LeaveAsync(SaveHandler.UserGuid));
}
