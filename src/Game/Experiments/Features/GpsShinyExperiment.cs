/*
 * Handles the two variants of the pointer's shine: asking for one, checking it and recording that
 * the player got to the destination. The caller keeps the assignment and hands it back for the
 * outcome, where it is checked again.
 */
namespace Velmoor.Game.Experiments.Features;

/// <summary>Whether the pointer at the edge of the screen shines. Nothing is stored: the registry is asked each time.</summary>
internal static class GpsShinyExperiment
{
    public const int ControlValue = 0, TreatmentValue = 1;

    private const string Id = ExperimentService.GpsShinyExperimentId;

    public static Task<ExperimentAssignment> ResolveAssignmentAsync() => Participant.ResolveAsync(
        Id,
        fallback: ControlValue,
        IsValidGpsShinyAssignment,
        "gps_shiny_assignment_invalid",
        "[ExperimentService] GPS shiny registry read failed; using non-shiny control.",
        "GPS shiny experiment registry read timed out.");

    /// <summary>
    /// Id and value must match as a pair, so "treatment_shiny" with value 0 is refused.
    /// </summary>
    public static bool IsValidGpsShinyAssignment(ExperimentAssignment assignment) => assignment.IsFor(Id)
        && (assignment.VariantId, assignment.IntValue) is ("control_not_shiny", ControlValue) or ("treatment_shiny", TreatmentValue);

    public static async Task RecordDestinationReachedAsync(ExperimentAssignment assignment)
    {
        // The exposure must be stored before the outcome, so no outcome is written for a player
        // without one.
        if (!IsValidGpsShinyAssignment(assignment) || !await Participant.RecordExposureAsync(assignment, exposedAtUnix: 0))
            return;
        await Participant.RecordOutcomeAsync(
            assignment, "gps_destination_reached", 1d, "[ExperimentService] GPS destination outcome write failed without blocking gameplay.");
    }
}
