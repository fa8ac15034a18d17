namespace Velmoor.Game.Experiments.Features;

/// <summary>Whether the pointer at the edge of the screen shines. Nothing is stored: the registry is asked each time.</summary>
internal static class GpsShinyExperiment
{
    private const string Id = ExperimentService.GpsShinyExperimentId;

    public static Task<ExperimentAssignment> ResolveAsync() => Participant.ResolveAsync(
        Id, fallback: 0, IsValid, "gps_shiny_assignment_invalid", "GPS shiny registry read failed; using non-shiny control.");

    public static bool IsValid(ExperimentAssignment? assignment) =>
        assignment is { VariantId: "control_not_shiny", IntValue: 0 } or { VariantId: "treatment_shiny", IntValue: 1 } && assignment.IsFor(Id);

    public static async Task RecordDestinationReachedAsync(ExperimentAssignment assignment)
    {
        if (!IsValid(assignment) || !await Participant.RecordExposureAsync(assignment, exposedAtUnix: 0))
            return;
        await Participant.RecordOutcomeAsync(
            assignment, "gps_destination_reached", 1d, "GPS destination outcome write failed without blocking gameplay.");
    }
}
