using Velmoor.Game.Experiments.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Experiments.Features;

/// <summary>
/// The player, as all experiments deal with them: assigned by the registry, and written about. Nothing here throws; what goes
/// wrong ends in a fallback and one warning.
/// </summary>
internal static class Participant
{
    private const float RegistryReadTimeoutSeconds = 3f;

    /// <summary>By the device's clock.</summary>
    public static long NowUnix => new DateTimeOffset(Time.UtcNow).ToUnixTimeSeconds();

    /// <summary>False without an account, as in test scenes.</summary>
    public static bool CanWrite => Id.Length > 0;

    private static string Id => SaveHandler.UserGuid;

    private static FirebaseExperimentRepository Repository => new(HostedServices.Database.Root());

    public static void Warn(string text) => Log.Warning($"[ExperimentService] {text}");

    /// <param name="accepts">Whether the feature can do what the registry has assigned.</param>
    /// <param name="refusal">The reason when it can't.</param>
    /// <param name="readWarning">What the log says when the registry is away, slow or unreadable.</param>
    public static async Task<ExperimentAssignment> ResolveAsync(
        string experimentId, int fallback, Func<ExperimentAssignment, bool> accepts, string refusal, string readWarning)
    {
        if (!CanWrite)
            return ExperimentAssignment.Fallback(fallback, "participant_id_missing");

        try
        {
            var definition = await Repository.GetDefinitionAsync(experimentId)
                .Within(RegistryReadTimeoutSeconds, $"Experiment registry read timed out. {experimentId}");
            var assignment = ExperimentAssignmentResolver.Resolve(definition, Id, NowUnix, fallback);
            return !assignment.IsAssigned || accepts(assignment) ? assignment : ExperimentAssignment.Fallback(fallback, refusal);
        }
        catch (Exception failure)
        {
            Warn($"{readWarning} error='{failure.Message}'");
            return ExperimentAssignment.Fallback(fallback, "registry_read_failed");
        }
    }

    public static async Task<bool> RecordExposureAsync(ExperimentAssignment assignment, long exposedAtUnix)
    {
        if (!assignment.IsAssigned)
            return false;
        if (!CanWrite)
        {
            Warn("Exposure was not written because Firebase Auth does not match the active save.");
            return false;
        }

        var exposure = new ExperimentExposure(assignment, Id) { ExposedAtUnix = exposedAtUnix >= 1 ? exposedAtUnix : NowUnix };
        return await TryAsync(() => Repository.RecordExposureOnceAsync(exposure), "Exposure write failed without blocking gameplay.");
    }

    public static Task RecordOutcomeAsync(ExperimentAssignment assignment, string metricId, double value, string warning)
    {
        var outcome = new ExperimentOutcome(assignment, Id) { MetricId = metricId, Value = value, OccurredAtUnix = NowUnix };
        return TryAsync(() => Repository.RecordOutcomeOnceAsync(outcome), warning);
    }

    public static Task RecordEventAsync(ExperimentAssignment assignment, string metricId, string detail, double value, string warning)
    {
        var happened = new ExperimentEvent(assignment, Id) { MetricId = metricId, Detail = detail, Value = value, OccurredAtUnix = NowUnix };
        return TryAsync(() => Repository.RecordEventOnceAsync(happened), warning);
    }

    public static Task RecordPurchaseAsync(ExperimentAssignment assignment, PurchasedProduct product, string warning)
    {
        var purchase = new ExperimentPurchase(assignment, Id)
        {
            TransactionKey = product.TransactionKey,
            ProductId = product.ProductId,
            CurrencyCode = product.CurrencyCode!.Trim().ToUpperInvariant(),
            RevenueMicros = product.RevenueMicros,
            PurchasedAtUnix = NowUnix,
        };
        return TryAsync(() => Repository.RecordPurchaseOnceAsync(purchase), warning);
    }

    /// <summary>Lets crash reports name the variant, so that one which breaks the game is found out.</summary>
    /// <returns>False when there is no crash reporter.</returns>
    public static async Task<bool> TagCrashReportsAsync(ExperimentAssignment assignment)
    {
        if (GameManager.Instance is not { } game || !await game.LoadCrashlyticsAsync())
            return false;
        HostedServices.Crashes.SetKey($"ab_{assignment.ExperimentId}_variant", assignment.VariantId);
        HostedServices.Crashes.SetKey($"ab_{assignment.ExperimentId}_revision", $"{assignment.Revision}");
        return true;
    }

    private static async Task<bool> TryAsync(Func<Task> write, string warning)
    {
        try
        {
            await write();
            return true;
        }
        catch (Exception failure)
        {
            Warn($"{warning} error='{failure.Message}'");
            return false;
        }
    }
}
