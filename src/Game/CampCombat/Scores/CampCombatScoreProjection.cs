/*
 * Works on lists that belong to the caller and changes them in place; saving them is left to the
 * caller. An entry counts for a membership of the same season, camp and revision, and only while
 * its sequence is above the confirmed one. Both displayed scores rest on that same test through
 * PendingGold, so gold isn't counted twice once it is confirmed.
 */
using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Scores;

/// <summary>How gold joins the scores that wait for the database, and what the player sees meanwhile.</summary>
public static class CampCombatScoreProjection
{
    /// <summary>Adds to the newest entry while that has not left; else a new one goes on from its sequence and score.</summary>
    public static void QueueGold(List<CampCombatPendingScore> pending, long season, CampCombatMember member, int gold)
    {
        var latest = pending.FindLast(score => score.BelongsTo(season, member));
        // An entry at or below the confirmed sequence no longer counts as pending, so gold added
        // to it would not show.
        if (latest is { SubmissionStarted: false } && latest.Sequence > member.Sequence)
        {
            // Gold above the cap is dropped: 9,999,999,990 + 25 becomes 10,000,000,000.
            latest.Delta = Math.Min(latest.Delta + gold, CampCombatPendingScore.MostGold);
            return;
        }

        // With 100 gold confirmed at sequence 4 and a sent entry of 30 at sequence 5, the new
        // entry gets sequence 6 and starts from 130.
        var before = latest?.ToMember() ?? member;
        pending.Add(new CampCombatPendingScore
        {
            SeasonKey = season,
            CampKey = member.CampKey,
            Revision = member.Revision,
            Sequence = before.Sequence + 1,
            ScoreBefore = before.Score,
            Delta = gold,
            SwitchCount = member.SwitchCount,
            OperationId = CampCombatMember.NewOperationId(),
        });
    }

    public static bool IsPendingFor(CampCombatPendingScore score, long season, CampCombatMember member) =>
        score.BelongsTo(season, member) && member.Sequence < score.Sequence && score.Delta > 0;

    public static bool IsExpired(CampCombatPendingScore score, long now) => CampCombatSeason.IsFinished(score.SeasonKey, now);

    public static CampCombatTotals WithPending(
        CampCombatTotals confirmed, long season, CampCombatMember? member, List<CampCombatPendingScore> pending) =>
        member is null ? confirmed : confirmed.Plus(member.CampKey, PendingGold(season, member, pending));

    /// <summary>
    /// Added as Int128, so a sum too large for a long stops at its maximum and doesn't turn
    /// negative.
    /// </summary>
    public static long PersonalScore(long season, CampCombatMember? member, List<CampCombatPendingScore> pending) =>
        member is null ? 0 : long.CreateSaturating((Int128)member.Score + PendingGold(season, member, pending));

    /// <returns>How many have moved.</returns>
    public static int ArchiveExpiredPendingScores(List<CampCombatPendingScore> pending, List<CampCombatPendingScore> expired, long now)
    {
        // Copied before the removal, and by the same test and time, so no score is lost or left in
        // both lists.
        expired.AddRange(pending.Where(score => IsExpired(score, now)));
        return pending.RemoveAll(score => IsExpired(score, now));
    }

    /// <summary>Drops the scores of memberships that the database does not have.</summary>
    /// <returns>How many.</returns>
    public static int DiscardOrphanedPendingScores(List<CampCombatPendingScore> pending, IReadOnlyDictionary<long, CampCombatMember> confirmed) =>
        pending.RemoveAll(score => !confirmed.Any(membership => score.BelongsTo(membership.Key, membership.Value)));

    private static long PendingGold(long season, CampCombatMember member, List<CampCombatPendingScore> pending) =>
        pending.Where(score => IsPendingFor(score, season, member)).Sum(score => score.Delta);
}
