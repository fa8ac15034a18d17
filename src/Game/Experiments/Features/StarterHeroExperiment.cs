/*
 * Asks the registry for a new save's hero, and later reports returns, purchases and crash tags for
 * the hero that was dealt. ResolveAssignmentAsync does not store its answer; the other methods
 * read the assignment from the party save, so they do nothing until it has been put there. No
 * exposure is written here, and the registry is not asked again before recording.
 */
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Experiments.Features;

/// <summary>Which hero a new save begins with. It is asked once, and the party remembers.</summary>
internal static class StarterHeroExperiment
{
    private const string Id = ExperimentService.StarterHeroExperimentId;
    private const string RevenueSkipped = "[ExperimentService] Purchase conversion was recorded, but revenue was skipped because ";
    private const string RevenueFailed = "[ExperimentService] Purchase revenue write failed without blocking the purchase.";

    private static PartySaveData Party => PartySaveData.GetPartySaveData();

    public static Task<ExperimentAssignment> ResolveAssignmentAsync() => Participant.ResolveAsync(
        Id,
        fallback: StarterHeroABTest.HeroHumanYoungId,
        CanApply,
        "starter_hero_value_invalid",
        "[ExperimentService] Registry read failed; using current starter-hero fallback.");

    /// <summary>
    /// Also serves as the check in ResolveAssignmentAsync, where a refused hero is replaced by the
    /// fallback hero.
    /// </summary>
    public static bool CanApply(ExperimentAssignment assignment) => StarterHeroABTest.IsStarterHeroExperimentHero(assignment.IntValue);

    public static async Task RecordOutcomeAsync(string metricId, double value = 1d)
    {
        if (!TryGetStarterHeroContext(out var assignment) || !FirebaseExperimentRepository.IsValidFirebaseKey(metricId))
            return;
        await Participant.RecordOutcomeAsync(
            assignment, metricId, value, $"[ExperimentService] Outcome write failed without blocking gameplay. metric='{metricId}',");
    }

    public static async Task RecordSessionOutcomesAsync()
    {
        // The pattern both names the day and tests it: day 1 gives "d1_returned", day 7
        // "d7_returned", and other days write nothing.
        if (ExperimentTrackingUtility.GetUtcCohortDay(Party.StarterHeroABTestAssignedAtUnix, Participant.NowUnix) is var day and (1 or 7))
            await RecordOutcomeAsync($"d{day}_returned");
    }

    public static async Task RecordPurchaseAsync(PurchasedProduct product)
    {
        // A restored product was paid for earlier, so it counts neither as a conversion nor as
        // revenue.
        if (!TryGetStarterHeroContext(out var assignment) || product.IsRestored)
            return;

        // Goes before the revenue checks, so that a missing price or key doesn't cost the
        // conversion. It is sent with each purchase, but the repository keeps only the first
        // record per participant and metric.
        await RecordOutcomeAsync("first_purchase_completed");
        if (product.TransactionKey.Length == 0)
            Log.Warning(RevenueSkipped + "the store did not provide a stable transaction identifier.");
        else if (!product.HasPrice)
            Log.Warning(RevenueSkipped + "price or currency metadata is unavailable.");
        else
            await Participant.RecordPurchaseAsync(assignment, product, RevenueFailed);
    }

    public static async Task ApplyCrashGuardrailAsync()
    {
        if (!TryGetStarterHeroContext(out var assignment))
            return;
        await Participant.TagCrashReportsAsync(
            assignment,
            "[ExperimentService] Crash guardrail context failed without blocking gameplay.",
            "[ExperimentService] Crash guardrail context was not applied because Crashlytics is unavailable.");
    }

    /// <returns>False for a player who takes no part.</returns>
    private static bool TryGetStarterHeroContext(out ExperimentAssignment assignment)
    {
        // The four values are read from one party object, so they belong together.
        var party = Party;
        assignment = ExperimentAssignment.Assigned(
            party.StarterHeroABTestID, party.StarterHeroABTestRevision, party.StarterHeroABTestVariantID, party.StarterHeroABTestHeroID);
        // The participant's id is a step of each record's path, so without one there is nowhere to
        // write.
        return assignment.IsFor(Id) && Participant.CanCurrentUserWrite();
    }
}
