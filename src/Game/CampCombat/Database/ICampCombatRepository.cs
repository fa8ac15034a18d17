using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Database;

/// <summary>Where memberships, rankings and totals are kept. No write is sent again here, and the caller sets the time limit.</summary>
public interface ICampCombatRepository
{
    Task<CampCombatMember?> GetMemberAsync(long season, string player);

    /// <summary>The player's memberships of all seasons, but for those that can't be read.</summary>
    Task<Dictionary<long, CampCombatMember>> GetMembershipsAsync(string player);

    /// <summary>Joins a camp, or changes to it and takes the price. The gold brought so far stays with the old camp.</summary>
    /// <param name="previous">The membership as this game knows it. When another is stored, nothing is written.</param>
    Task<CampCombatMember> SelectAsync(long season, string player, CampCombatMember? previous, string camp, string operationId);

    /// <summary>After a success the database holds exactly this score; after a failure it may or may not.</summary>
    Task SubmitAsync(string player, CampCombatPendingScore score, string name, int hero);

    /// <summary>Brings name and hero up to date. It writes the whole entry: an account that has moved to a login has none yet.</summary>
    Task RefreshEntryAsync(long season, string player, CampCombatMember member, string name, int hero);

    /// <summary>The player's id goes. Its places in weeks that are over stay, without a name, for others are paid by them.</summary>
    Task LeaveAsync(string player);

    Task<CampCombatTotals> GetTotalsAsync(long season);

    /// <summary>The best of a camp, in order.</summary>
    Task<List<CampCombatEntry>> GetTopAsync(long season, string camp, int? limit = null);

    /// <summary>Removes the first places whose players have gone, for those who look next. It takes a request for each place.</summary>
    Task ClearAsync(long season, string camp, List<CampCombatEntry> top);

    /// <summary>The result of a finished season. The first player who asks fixes it for everybody.</summary>
    /// <returns>Null for a season without gold.</returns>
    Task<CampCombatTotals?> FinalizeSeasonAsync(long season, long serverNow);

    /// <summary>Makes the next request for that result read it anew.</summary>
    void InvalidateSeasonResult(long season);
}
