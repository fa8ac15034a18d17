namespace Velmoor.Game.Experiments.Records;

/// <summary>An experiment as its operators have entered it in the registry. Times are Unix seconds; 0 leaves that end open.</summary>
public sealed record ExperimentDefinition
{
    public string? ExperimentId { get; init; }

    /// <summary>A new one deals all players anew.</summary>
    public int Revision { get; init; }

    public string? Status { get; init; }
    public string? Salt { get; init; }
    public long StartAtUnix { get; init; }
    public long EndAtUnix { get; init; }

    /// <summary>The share of players who take part, of 10000.</summary>
    public int TrafficAllocationBasisPoints { get; init; } = 10000;

    public ExperimentVariantDefinition?[]? Variants { get; init; }

    // For those who evaluate it; the game acts on none of these.
    public string? PrimaryMetric { get; init; }
    public string[] SecondaryMetrics { get; init; } = [];
    public string[] GuardrailMetrics { get; init; } = [];
    public ExperimentAnalysisDefinition Analysis { get; init; } = new();
}

public sealed record ExperimentVariantDefinition
{
    public string? Id { get; init; }

    /// <summary>Its share of the participants; all of them add up to 10000.</summary>
    public int WeightBasisPoints { get; init; }

    /// <summary>What the game applies.</summary>
    public int IntValue { get; init; }
}

public sealed record ExperimentAnalysisDefinition
{
    public string? ControlVariantId { get; init; }
    public double BaselineConversionRate { get; init; }
    public double MinimumDetectableAbsoluteLift { get; init; }
    public double SignificanceLevel { get; init; } = 0.05;
    public double StatisticalPower { get; init; } = 0.8;
    public int MinimumExperimentDays { get; init; } = 14;
    public int MinimumParticipantsPerVariant { get; init; }
    public int AttributionWindowMinutes { get; init; }
    public int MaximumSummaryAgeHours { get; init; } = 48;
}
