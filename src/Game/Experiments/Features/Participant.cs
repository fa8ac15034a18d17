using Velmoor.Game.Clock;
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
    public static long NowUnix => GameTimeUtlity.ToUnixSeconds(Time.UtcNow);

    private static string Id => SaveHandler.UserGuid;

    private static FirebaseExperimentRepository Repository => new(HostedServices.Database.Root());

    /// <summary>False without an account, as in test scenes. The save's id is that of the sign-in, so the two can't differ.</summary>
    public static bool CanCurrentUserWrite() => Id.Length > 0;

    /// <param name="accepts">Whether the feature can do what the registry has assigned.</param>
    /// <param name="refusal">The reason when it can't.</param>
    /// <param name="readWarning">What the log says when the registry is away, slow or unreadable.</param>
    public static async Task<ExperimentAssignment> ResolveAsync(
        string experimentId,
        int fallback,
        Func<ExperimentAssignment, bool> accepts,
        string refusal,
        string readWarning,
        string timeoutMessage = "Experiment registry read timed out.")
    {
        if (!CanCurrentUserWrite())
            return ExperimentAssignment.Fallback(fallback, "participant_id_missing");

        try
        {
            var definition = await Repository.GetDefinitionAsync(experimentId).Within(RegistryReadTimeoutSeconds, experimentId, timeoutMessage);
            var assignment = ExperimentAssignmentResolver.Resolve(definition, Id, NowUnix, fallback);
            return !assignment.IsAssigned || accepts(assignment) ? assignment : ExperimentAssignment.Fallback(fallback, refusal);
        }
        catch (Exception failure)
        {
            Log.Warning($"{readWarning} error='{failure.Message}'");
            return ExperimentAssignment.Fallback(fallback, "registry_read_failed");
        }
    }

    public static async Task<bool> RecordExposureAsync(ExperimentAssignment assignment, long exposedAtUnix)
    {
        if (!assignment.IsAssigned)
            return false;
        if (!CanCurrentUserWrite())
        {
            Log.Warning("[ExperimentService] Exposure was not written because Firebase Auth does not match the active save.");
            return false;
        }

        var exposure = new ExperimentExposure(assignment, Id) { ExposedAtUnix = exposedAtUnix >= 1 ? exposedAtUnix : NowUnix };
        return await TryAsync(
            () => Repository.RecordExposureOnceAsync(exposure), "[ExperimentService] Exposure write failed without blocking gameplay.");
    }

    public static Task RecordOutcomeAsync(ExperimentAssignment assignment, string metricId, double value, string warning)
    {
        var outcome = new ExperimentOutcome(assignment, Id) { MetricId = metricId, Value = value, OccurredAtUnix = NowUnix };
        return TryAsync(() => Repository.RecordOutcomeOnceAsync(outcome), warning);
    }

    /// <returns>Whether it is stored.</returns>
    public static Task<bool> RecordEventAsync(ExperimentAssignment assignment, string metricId, string detail, double value, string warning)
    {
        var happened = new ExperimentEvent(assignment, Id)
        {
            EventId = Guid.NewGuid().ToString("N"),
            MetricId = metricId,
            Detail = detail,
            Value = value,
            OccurredAtUnix = NowUnix,
        };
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
    /// <param name="unavailableWarning">Is logged when there is no crash reporter.</param>
    public static Task TagCrashReportsAsync(ExperimentAssignment assignment, string warning, string? unavailableWarning = null)
    {
        return TryAsync(TagAsync, warning);

        async Task TagAsync()
        {
            if (GameManager.Instance is { } game && await game.LoadCrashlyticsAsync())
            {
                HostedServices.Crashes.SetKey($"ab_{assignment.ExperimentId}_variant", assignment.VariantId);
                HostedServices.Crashes.SetKey($"ab_{assignment.ExperimentId}_revision", $"{assignment.Revision}");
            }
            else if (unavailableWarning is not null)
            {
                Log.Warning(unavailableWarning);
            }
        }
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
            Log.Warning($"{warning} error='{failure.Message}'");
            return false;
        }
    }
}
