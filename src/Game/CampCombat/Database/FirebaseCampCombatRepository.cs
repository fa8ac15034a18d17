/*
 * Reads and writes the contest's memberships, ranking entries and totals. SelectAsync and
 * SubmitAsync each gather a map from paths to values, begun by BeginUpdate, and hand it to
 * WriteAndVerifyAsync, which adds the membership and sends it all as one update. If that update
 * throws, the OperationId and Sequence of the stored membership tell whether it arrived after all.
 * Rankings and season results are read over the public HTTP address instead, and _finalizedResults
 * gets both its reader and its closing transaction from here.
 */
using System.Text.Json;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Results;
using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.CampCombat.Database;

/// <summary>
/// The contest's way to the database. A choice and a score are one update each, which the access rules take only with the
/// membership's next sequence number.
/// </summary>
public sealed class FirebaseCampCombatRepository : ICampCombatRepository
{
    public const string ChangeLimitReached = "Camp change limit reached for this season.";

    private const int RankingTimeoutSeconds = 20;

    private readonly CampCombatServerResults _finalizedResults = new(ReadServerResultAsync, FinalizeTotalsTransactionAsync);

    public static DatabaseReference Root => HostedServices.Database.Root();

    public static string MemberPath(long season, string player) => $"{MembershipsPath(player)}/{CampCombatSeason.KeyString(season)}";

    /// <summary>In the account: names the last change that the database has taken.</summary>
    public static string ProofPath(long season) => $"CampCombatMembership/{CampCombatSeason.KeyString(season)}/OperationId";

    public static string SeasonPath(long season) => "campCombat/seasons/" + CampCombatSeason.KeyString(season);

    public static string EntriesPath(long season, string camp) => $"{SeasonPath(season)}/entries/{camp}";

    public Task<CampCombatMember?> GetMemberAsync(long season, string player) => ReadMemberAsync(Root, season, player);

    public async Task<Dictionary<long, CampCombatMember>> GetMembershipsAsync(string player)
    {
        var memberships = new Dictionary<long, CampCombatMember>();
        foreach (var node in (await Root.Child(MembershipsPath(player)).ReadAsync()).Children)
        {
            // Each season has its own try, so a broken membership costs only that season. A node
            // whose key is no number, or that names no camp, is passed over without a warning.
            try
            {
                if (long.TryParse(node.Key, out var season) && CampCombatJson.ReadMemberJson(node.RawJson) is { } member)
                    memberships[season] = member;
            }
            catch (Exception fault) when (fault is JsonException or InvalidOperationException)
            {
                Log.Warning($"[CampCombat] The membership of season {node.Key} was skipped: {fault.Message}");
            }
        }

        return memberships;
    }

    public async Task<CampCombatMember> SelectAsync(long season, string player, CampCombatMember? previous, string camp, string operationId)
    {
        if (!CampCombatSeason.IsCamp(camp))
            throw new ArgumentException("Unknown camp.");
        // This comes before the limit is checked, so choosing the same camp again costs nothing
        // and can't be refused for want of changes.
        if (previous?.CampKey == camp)
            return previous;
        if (!CampCombatSeason.HasCampChangesRemaining(previous))
            throw new InvalidOperationException(ChangeLimitReached);

        // Both are taken before the first wait: the reads, the update and its check then use one
        // root, and the session named is the one in which the change began.
        var (root, changes) = (Root, BeginUpdate(player));
        SameThread.FromHere(); // a game that quits waits for the answer, and its thread stands still
        var stored = await ReadMemberAsync(root, season, player);
        // Without a membership on either side all the values are null and equal, so a first choice
        // passes. Any difference in camp, revision or sequence means that the caller decided on
        // old data.
        if ((stored?.CampKey, stored?.Revision, stored?.Sequence) != (previous?.CampKey, previous?.Revision, previous?.Sequence))
            throw new InvalidOperationException("Camp membership changed. Refresh before switching.");

        var next = new CampCombatMember { CampKey = camp, Revision = 1, OperationId = operationId };
        if (previous is not null)
        {
            var gems = $"users/{player}/Currency/Gem/amount";
            // The pattern wants a long, so a missing amount or one of another type counts as too
            // few gems.
            if ((await root.Child(gems).ReadAsync()).Value is not (long and >= CampCombatSeason.CampChangeGemCost))
                throw new InvalidOperationException("Not enough gems to change camp.");

            // From revision 1, sequence 5 and switch count 0 a change makes 2, 6 and 1. Score
            // isn't copied, so the gold brought so far doesn't move to the new camp.
            next = next with { Revision = previous.Revision + 1, Sequence = previous.Sequence + 1, SwitchCount = previous.SwitchCount + 1 };
            // A null value deletes the path. The player's place in the old camp's ranking goes,
            // but that camp's total isn't touched and keeps the gold.
            changes[$"{EntriesPath(season, previous.CampKey)}/{player}"] = null;
            // The price travels in the same update as the membership, so the database stores both
            // or neither.
            changes[gems] = ServerValue.Increment(-CampCombatSeason.CampChangeGemCost);
        }

        await WriteAndVerifyAsync(root, season, player, next, changes);
        return next;
    }

    public async Task SubmitAsync(string player, CampCombatPendingScore score, string name, int hero)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(score.Delta, 1, nameof(score));
        var (season, camp, next) = (score.SeasonKey, score.CampKey, score.ToMember());
        // The entry is written whole, but the total is only raised by Delta: other players add to
        // the same number at the same time, and a total computed here would overwrite theirs.
        var changes = new Dictionary<string, object?>(BeginUpdate(player))
        {
            [$"{SeasonPath(season)}/lastContribution/{camp}"] = new { PlayerGuid = player, score.Sequence, score.Delta },
            [$"{TotalsPath(season)}/{camp}"] = ServerValue.Increment(score.Delta),
            [$"{EntriesPath(season, camp)}/{player}"] = EntryValue(player, next, name, hero),
        };
        try
        {
            await WriteAndVerifyAsync(Root, season, player, next, changes);
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            // A refusal is put down to the total only when the camp has no room for the delta.
            // With room left it has another cause and goes to the caller.
            if ((await GetTotalsAsync(season)).HasRoomFor(camp, score.Delta))
                throw;
            // WriteAndVerifyAsync has found by now that the first update isn't stored, so nothing
            // counts twice. Sent again without the total, the player's own score and place still
            // move on while the camp's total stays as it is.
            changes.Remove($"{TotalsPath(season)}/{camp}");
            await WriteAndVerifyAsync(Root, season, player, next, changes);
        }
    }

    public Task RefreshEntryAsync(long season, string player, CampCombatMember member, string name, int hero) =>
        Root.Child($"{EntriesPath(season, member.CampKey)}/{player}").SetValueAsync(EntryValue(player, member, name, hero));

    public async Task LeaveAsync(string player)
    {
        // The offset turns the device's time into the server's, so a device clock that runs wrong
        // doesn't decide which seasons are over.
        var now = GameTimeUtlity.ToUnixSeconds(Time.UtcNow + await Root.ReadServerTimeOffsetAsync());
        // Memberships without a score are left out, and the rest go by season, oldest first. In a
        // finished season only the name is emptied; in any other the null deletes the whole place.
        await PublicPlaces.ChangeAsync(
            from joined in await GetMembershipsAsync(player)
            where joined.Value.Score > 0
            orderby joined.Key
            let place = $"{EntriesPath(joined.Key, joined.Value.CampKey)}/{player}"
            select CampCombatSeason.IsFinished(joined.Key, now) ? KeyValuePair.Create<string, object?>(place + "/PlayerName", "") : new(place, null));
    }

    public async Task<CampCombatTotals> GetTotalsAsync(long season) =>
        CampCombatJson.ReadTotalsJson((await Root.Child(TotalsPath(season)).ReadAsync()).RawJson, season) ?? new();

    public async Task<List<CampCombatEntry>> GetTopAsync(long season, string camp, int? limit = null)
    {
        // The order by Score is ascending, so limitToLast picks the highest scores, and
        // ParseRankingJson then puts the best first. A limit of 0 or less becomes 1, and no limit
        // reads the whole camp.
        var query = limit is { } most ? $"?orderBy=%22Score%22&limitToLast={Math.Max(1, most)}" : "";
        var json = await ReadCampSnapshotFromServerAsync(EntriesPath(season, camp), query, RankingTimeoutSeconds);
        var entries = CampCombatJson.ParseRankingJson(json);
        Log.Info($"[CampCombat] Ranking server snapshot: database={Root}, season={season}, camp={camp}, entries={entries.Count}, "
            + $"highestScore={entries.FirstOrDefault()?.Score ?? 0}.");
        return entries;
    }

    /// <summary>
    /// Places with an empty name are left out, because LeaveAsync keeps those of finished seasons
    /// that way on purpose.
    /// </summary>
    public Task ClearAsync(long season, string camp, List<CampCombatEntry> top) => PublicPlaces.ClearAsync(
        Root.Child(EntriesPath(season, camp)), top.Where(entry => entry.PlayerName.Length > 0).Select(entry => entry.PlayerGuid));

    public Task<CampCombatTotals?> FinalizeSeasonAsync(long season, long serverNow) => _finalizedResults.GetAsync(season, serverNow);

    public void InvalidateSeasonResult(long season) => _finalizedResults.Invalidate(season);

    private static string MembershipsPath(string player) => $"users/{player}/CampCombatMembership";

    private static string TotalsPath(long season) => SeasonPath(season) + "/totals";

    private static object EntryValue(string player, CampCombatMember member, string name, int hero) =>
        new { PlayerGuid = player, PlayerName = name, HeroId = hero, member.Score };

    /// <summary>Names this game's session, so that all of the update is refused once another device plays the account.</summary>
    private static Dictionary<string, object?> BeginUpdate(string player) =>
        AccountSessionManager.CurrentSessionId is { } session ? new() { [$"users/{player}/Session/Writer"] = session } : [];

    private static async Task<CampCombatMember?> ReadMemberAsync(DatabaseReference root, long season, string player) =>
        CampCombatJson.ReadMemberJson((await root.Child(MemberPath(season, player)).ReadAsync()).RawJson);

    /// <summary>
    /// Returns normally if the update succeeds or turns out to be stored, and otherwise rethrows
    /// the first exception. If sequence 7 was sent and the answer got lost, a stored 7 with the
    /// same OperationId is a success, while a stored 6 is a failure. The membership is put into the
    /// caller's map, so a second call with that map just replaces it.
    /// </summary>
    private static async Task WriteAndVerifyAsync(
        DatabaseReference root, long season, string player, CampCombatMember next, Dictionary<string, object?> changes)
    {
        changes[MemberPath(season, player)] =
            new { next.CampKey, next.Revision, next.Sequence, next.Score, next.SwitchCount, next.OperationId, SeasonKey = season };
        try
        {
            await root.UpdateAsync(changes);
        }
        catch (DatabaseException)
        {
            // Only the answer may have been lost, or this very write has arrived before.
            var stored = await ReadMemberUntilAnsweredAsync(root, season, player);
            if ((stored?.OperationId, stored?.Sequence) != (next.OperationId, next.Sequence))
                throw;
        }
    }

    /// <summary>
    /// Tries again without a limit while the connection is the trouble; any other error ends the
    /// loop. A caller that can't wait that long has to set its own limit.
    /// </summary>
    private static async Task<CampCombatMember?> ReadMemberUntilAnsweredAsync(DatabaseReference root, long season, string player)
    {
        while (true)
        {
            try
            {
                return await ReadMemberAsync(root, season, player);
            }
            catch (DatabaseException away) when (away.Error is DatabaseError.NetworkError or DatabaseError.Disconnected or DatabaseError.Unavailable)
            {
                // A read gives up within a minute. To give up with it would call a change failed that has taken its price.
            }
        }
    }

    private static async Task<CampCombatTotals?> ReadServerResultAsync(long season) => CampCombatJson.ReadTotalsJson(
        await ReadCampSnapshotFromServerAsync(TotalsPath(season), "", CampCombatResultLoading.ServerReadTimeoutSeconds), season);

    private static async Task FinalizeTotalsTransactionAsync(long season)
    {
        try
        {
            await Root.Child(TotalsPath(season)).TransactAsync(Close);
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            // Somebody else was first, or it is too early. The caller reads which.
        }

        // Works on the value that the transaction hands in and may run again on a newer one, so it
        // must depend on nothing else. Without totals, or with totals already final, it aborts,
        // and a fixed result is never overwritten.
        Transaction Close(DatabaseSnapshot stored) =>
            CampCombatJson.ReadTotalsJson(stored.RawJson, season) is { Finalized: false } totals && totals.FinalizeResult() is var result
                ? Transaction.Commit(new { red = result.Red, blue = result.Blue, Finalized = true, SeasonKey = season })
                : Transaction.Abort;
    }

    /// <summary>Reads as everybody may, past the writes that wait on this device.</summary>
    private static async Task<string> ReadCampSnapshotFromServerAsync(string path, string query, int timeoutSeconds)
    {
        var answer = await HostedServices.Database.ReadPublicAsync($"{Root.Child(path).Url}.json{query}", TimeSpan.FromSeconds(timeoutSeconds));
        // The kind of exception tells callers whether to try again. Status 0 and 500 upwards carry
        // an IOException inside, which CampPopups takes, like a timeout, for a lost line; a 404
        // carries none and counts as a lasting failure.
        return answer.IsSuccess ? answer.Body
            : answer.HasTimedOut ? throw new TimeoutException("Camp snapshot server read timed out. Please retry.")
            : throw new InvalidOperationException(
                $"Camp snapshot server read failed (HTTP {answer.Status}): {answer.Error}", answer.Status is 0 or >= 500 ? new IOException() : null);
    }
}
