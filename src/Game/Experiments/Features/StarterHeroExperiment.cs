using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Experiments.Features;

/// <summary>Which hero a new save begins with. It is asked once, and the party remembers.</summary>
internal static class StarterHeroExperiment
{
    private const string Id = ExperimentService.StarterHeroExperimentId;

    private static PartySaveData Party => PartySaveData.GetPartySaveData();

    /// <summary>Null for a player who takes no part.</summary>
    private static ExperimentAssignment? Current =>
        ExperimentAssignment.Assigned(Party.StarterHeroABTestID, Party.StarterHeroABTestRevision, Party.StarterHeroABTestVariantID, Party.StarterHeroABTestHeroID)
            is var stored && stored.IsFor(Id) && Participant.CanWrite ? stored : null;

    public static Task<ExperimentAssignment> ResolveAsync() => Participant.ResolveAsync(
        Id,
        fallback: StarterHeroABTest.HeroHumanYoungId,
        accepts: static assignment => StarterHeroABTest.IsStarterHeroExperimentHero(assignment.IntValue),
        "starter_hero_value_invalid",
        "Registry read failed; using current starter-hero fallback.");

    public static async Task RecordOutcomeAsync(string metricId, double value = 1d)
    {
        if (Current is { } assignment && FirebaseExperimentRepository.IsValidFirebaseKey(metricId))
            await Participant.RecordOutcomeAsync(assignment, metricId, value, $"Outcome write failed without blocking gameplay. metric='{metricId}',");
    }

    public static async Task RecordSessionOutcomesAsync()
    {
        if (ExperimentTrackingUtility.GetUtcCohortDay(Party.StarterHeroABTestAssignedAtUnix, Participant.NowUnix) is var day and (1 or 7))
            await RecordOutcomeAsync($"d{day}_returned");
    }

    public static async Task RecordPurchaseAsync(PurchasedProduct product)
    {
        if (Current is not { } assignment || product.IsRestored)
            return;

        await RecordOutcomeAsync("first_purchase_completed");
        const string skipped = "Purchase conversion was recorded, but revenue was skipped because ";
        if (product.TransactionKey.Length == 0)
            Participant.Warn(skipped + "the store did not provide a stable transaction identifier.");
        else if (!product.HasPrice)
            Participant.Warn(skipped + "price or currency metadata is unavailable.");
        else
            await Participant.RecordPurchaseAsync(assignment, product, "Purchase revenue write failed without blocking the purchase.");
    }

    public static async Task ApplyCrashGuardrailAsync()
    {
        if (Current is { } assignment && !await Participant.TagCrashReportsAsync(assignment))
            Participant.Warn("Crash guardrail context was not applied because Crashlytics is unavailable.");
    }
}
