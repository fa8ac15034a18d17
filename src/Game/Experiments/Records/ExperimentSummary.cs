/*
 * Holds the finished figures for one experiment, as FirebaseExperimentRepository reads them from
 * the summaries node. The root record has a list of variants, each with its own metrics, retention
 * and revenue, and next to them the external guardrails. These types only carry data: nothing in
 * them calculates or checks a value. Strings and arrays start out empty and numbers at 0, so a 0
 * may also mean that the value was not set.
 */
namespace Velmoor.Game.Experiments.Records;

/// <summary>What operators have made of an experiment's records so far. The game only reads it.</summary>
public sealed record ExperimentSummary
{
    public string ExperimentId { get; init; } = "";
    public int Revision { get; init; }
    public string Status { get; init; } = "";
    public long GeneratedAtUnix { get; init; }
    public int ExposureCount { get; init; }
    public int RecentExposureCount { get; init; }
    public long FirstExposureAtUnix { get; init; }
    public long LastExposureAtUnix { get; init; }
    public int IgnoredInvalidRecordCount { get; init; }
    /// <summary>
    /// Arrays in a record are compared by reference, so two summaries with equal contents but
    /// separate arrays are not equal.
    /// </summary>
    public ExperimentVariantSummary[] Variants { get; init; } = [];
    public ExperimentExternalGuardrailSummary[] ExternalGuardrails { get; init; } = [];
}

public sealed record ExperimentVariantSummary
{
    public string VariantId { get; init; } = "";
    public int ParticipantCount { get; init; }
    public int RecentParticipantCount { get; init; }
    public ExperimentMetricSummary[] Metrics { get; init; } = [];
    public ExperimentRetentionSummary[] Retention { get; init; } = [];
    public ExperimentRevenueSummary[] Revenue { get; init; } = [];
}

public sealed record ExperimentMetricSummary
{
    public string MetricId { get; init; } = "";
    public int ParticipantCount { get; init; }
    public int ConvertedParticipantCount { get; init; }
    public int EventCount { get; init; }
    public double TotalValue { get; init; }
    public double MeanValue { get; init; }
    /// <summary>
    /// Taken as it was read; it is not worked out from the counts above, so the two can disagree.
    /// </summary>
    public double ConversionRate { get; init; }
}

public sealed record ExperimentRetentionSummary
{
    public int Day { get; init; }
    public int EligibleParticipantCount { get; init; }
    public int ReturnedParticipantCount { get; init; }
    public double RetentionRate { get; init; }
    public double ChurnRate { get; init; }
}

/// <summary>
/// Each entry has its own currency, so amounts from two entries can't simply be added up.
/// </summary>
public sealed record ExperimentRevenueSummary
{
    public string CurrencyCode { get; init; } = "";
    public int PurchaseCount { get; init; }
    public int PayerCount { get; init; }
    public long RevenueMicros { get; init; }
}

public sealed record ExperimentExternalGuardrailSummary
{
    public string MetricId { get; init; } = "";
    public string Provider { get; init; } = "";
    public string Status { get; init; } = "";
    public string[] SegmentationKeys { get; init; } = [];
}
