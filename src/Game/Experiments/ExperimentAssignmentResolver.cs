/*
 * Decides from a definition, a player and a time which variant applies, or gives a fallback with
 * the reason. Both ways of choosing go through IsOpen, which runs TryValidate first, so the code
 * after it can rely on a complete definition. Resolve then hashes the player into buckets, while
 * ResolveForcedVariant looks the variant up by id. Nothing is stored, so changing the id, revision
 * or salt deals the players anew.
 */
using System.Diagnostics.CodeAnalysis;
using System.Text;
using Velmoor.Game.Experiments.Records;

namespace Velmoor.Game.Experiments;

/// <summary>Deals players into variants without chance or memory: the same player gets the same variant on every device.</summary>
public static class ExperimentAssignmentResolver
{
    public const int TotalBasisPoints = 10000;
    public const string RunningStatus = "running";

    public static bool TryValidate([NotNullWhen(true)] ExperimentDefinition? definition, out string error)
    {
        // The first fault found is the one reported, and the order matters: the null check has to
        // precede all reads of the definition. An end below 1 means no end, so it isn't compared
        // with the start.
        error = definition is null ? "definition_missing"
            : string.IsNullOrWhiteSpace(definition.ExperimentId) ? "experiment_id_missing"
            : definition.Revision < 1 ? "revision_invalid"
            : definition.TrafficAllocationBasisPoints is < 0 or > TotalBasisPoints ? "traffic_allocation_invalid"
            : definition.EndAtUnix >= 1 && definition.EndAtUnix <= definition.StartAtUnix ? "experiment_time_range_invalid"
            : definition.Variants is not { Length: >= 2 } variants ? "variants_missing"
            : FindFault(variants);
        return error.Length == 0;
    }

    public static ExperimentAssignment Resolve(ExperimentDefinition? definition, string? participantId, long nowUnix, int fallbackIntValue)
    {
        if (!IsOpen(definition, participantId, "participant_id_missing", nowUnix, out var reason))
            return ExperimentAssignment.Fallback(fallbackIntValue, reason);

        // Two buckets, so that more traffic leaves everybody who is inside in their variant.
        var unit = $"{definition.ExperimentId}:{definition.Revision}:{definition.Salt}:{participantId}";
        // An allocation of 2500 lets in buckets 0 to 2499; 0 lets in nobody and 10000 everybody.
        if (GetBucket(unit + ":traffic") >= definition.TrafficAllocationBasisPoints)
            return ExperimentAssignment.Fallback(fallbackIntValue, "outside_traffic_allocation");

        // Walks the weights in their listed order, so reordering variants moves players between
        // them. With weights 5000 and 5000, bucket 7200 falls to 2200 and then to -2800, which
        // picks the second. Validated weights total 10000 and a bucket is at most 9999, so one
        // variant always takes it.
        var bucket = GetBucket(unit + ":variant");
        foreach (var variant in definition.Variants!)
        {
            bucket -= variant!.WeightBasisPoints;
            if (bucket < 0)
                return Assign(definition, variant);
        }

        return ExperimentAssignment.Fallback(fallbackIntValue, "variant_resolution_failed");
    }

    /// <summary>Chooses the variant by its id, to try it out.</summary>
    public static ExperimentAssignment ResolveForcedVariant(ExperimentDefinition? definition, string? variantId, long nowUnix, int fallbackIntValue)
    {
        // Skips the traffic bucket, but the experiment must still be valid, running and within its
        // time.
        if (!IsOpen(definition, variantId, "forced_variant_id_missing", nowUnix, out var reason))
            return ExperimentAssignment.Fallback(fallbackIntValue, reason);
        return Array.Find(definition.Variants!, variant => variant!.Id == variantId) is { } forced
            ? Assign(definition, forced)
            : ExperimentAssignment.Fallback(fallbackIntValue, "forced_variant_not_found");
    }

    /// <summary>0 to 9999, by the 32-bit FNV-1a hash of the text in UTF-8.</summary>
    public static int GetBucket(string value)
    {
        var hash = 2166136261u;
        foreach (var part in Encoding.UTF8.GetBytes(value))
            hash = unchecked((hash ^ part) * 16777619u);
        // The remainder is taken while the hash is unsigned; casting first could give a negative
        // bucket.
        return (int)(hash % TotalBasisPoints);
    }

    private static bool IsOpen([NotNullWhen(true)] ExperimentDefinition? definition, string? id, string missingId, long nowUnix, out string reason)
    {
        if (!TryValidate(definition, out reason))
            return false;

        // The start is inclusive and the end exclusive: 100 to 200 is open from 100 to 199. A
        // bound of 0 or less doesn't limit.
        reason = string.IsNullOrWhiteSpace(id) ? missingId
            : !RunningStatus.Equals(definition.Status, StringComparison.OrdinalIgnoreCase) ? "experiment_not_running"
            : definition.StartAtUnix > 0 && nowUnix < definition.StartAtUnix ? "experiment_not_started"
            : definition.EndAtUnix > 0 && nowUnix >= definition.EndAtUnix ? "experiment_ended"
            : "";
        return reason.Length == 0;
    }

    private static string FindFault(ExperimentVariantDefinition?[] variants)
    {
        var ids = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        // A long, so that large int weights can't overflow into a total that happens to fit.
        var weights = 0L;
        foreach (var variant in variants)
        {
            if (string.IsNullOrWhiteSpace(variant?.Id) || variant.WeightBasisPoints < 1)
                return "variant_invalid";
            if (!ids.Add(variant.Id))
                return "variant_id_duplicate";
            weights += variant.WeightBasisPoints;
        }

        return weights == TotalBasisPoints ? "" : "variant_weights_must_total_10000";
    }

    private static ExperimentAssignment Assign(ExperimentDefinition definition, ExperimentVariantDefinition variant) =>
        ExperimentAssignment.Assigned(definition.ExperimentId!, definition.Revision, variant.Id!, variant.IntValue);
}
