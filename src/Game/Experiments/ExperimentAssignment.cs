namespace Velmoor.Game.Experiments;

/// <summary>A player's variant in an experiment, or why there is none. <see cref="IntValue"/> can be applied either way.</summary>
public sealed record ExperimentAssignment(bool IsAssigned, string ExperimentId, int Revision, string VariantId, int IntValue, string Reason)
{
    public static ExperimentAssignment Assigned(string experimentId, int revision, string variantId, int intValue) =>
        new(IsAssigned: true, experimentId, revision, variantId, intValue, Reason: "");

    public static ExperimentAssignment Fallback(int fallbackIntValue, string reason) =>
        new(IsAssigned: false, ExperimentId: "", Revision: 0, VariantId: "", fallbackIntValue, reason);

    /// <summary>Whether it is a whole assignment to this experiment; one that is rebuilt from a record may not be.</summary>
    public bool IsFor(string experimentId) => IsAssigned && ExperimentId == experimentId && Revision > 0 && !string.IsNullOrWhiteSpace(VariantId);
}
