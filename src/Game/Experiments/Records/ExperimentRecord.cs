namespace Velmoor.Game.Experiments.Records;

/// <summary>What every record says that the game writes for an experiment: who, in which variant, with which game.</summary>
public abstract class ExperimentRecord(ExperimentAssignment assignment, string participantId)
{
    public string ExperimentId { get; } = assignment.ExperimentId;
    public int Revision { get; } = assignment.Revision;
    public string VariantId { get; } = assignment.VariantId;
    public string ParticipantId { get; } = participantId;
    public string AppVersion { get; } = App.Version;
    public string Platform { get; } = App.Platform;
}

/// <summary>The moment at which a player first met what is tested.</summary>
public sealed class ExperimentExposure(ExperimentAssignment assignment, string participantId) : ExperimentRecord(assignment, participantId)
{
    public int AssignedIntValue { get; } = assignment.IntValue;
    public required long ExposedAtUnix { get; init; }
}

/// <summary>Something that a player reaches once.</summary>
public sealed class ExperimentOutcome(ExperimentAssignment assignment, string participantId) : ExperimentRecord(assignment, participantId)
{
    public required string MetricId { get; init; }
    public required double Value { get; init; }
    public required long OccurredAtUnix { get; init; }
}

/// <summary>Something that may happen to a player any number of times.</summary>
public sealed class ExperimentEvent(ExperimentAssignment assignment, string participantId) : ExperimentRecord(assignment, participantId)
{
    public required string EventId { get; init; }
    public required string MetricId { get; init; }
    public required double Value { get; init; }
    public required string Detail { get; init; }
    public required long OccurredAtUnix { get; init; }
}

/// <summary>One paid transaction.</summary>
public sealed class ExperimentPurchase(ExperimentAssignment assignment, string participantId) : ExperimentRecord(assignment, participantId)
{
    public required string TransactionKey { get; init; }
    public required string ProductId { get; init; }
    public required string CurrencyCode { get; init; }
    public required long RevenueMicros { get; init; }
    public required long PurchasedAtUnix { get; init; }
}
