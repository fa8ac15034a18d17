using Velmoor.Game.Experiments.Features;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Experiments;

/// <summary>
/// The door to the four experiments: the first hero, how often offers pop up, the first mission's target, and the shine of the
/// pointer. None of its tasks fails, and only an assignment is worth waiting for, three seconds at most.
/// </summary>
public static class ExperimentService
{
    public const string StarterHeroExperimentId = "starter_hero_v1";
    public const string PopupBundleFrequencyExperimentId = "popup_bundle_frequency_v1";
    public const string Mission1TargetExperimentId = "onboarding_mission1_v1";
    public const string GpsShinyExperimentId = "gps_shiny_v1";

    public static readonly IReadOnlyList<string> KnownIds =
        [StarterHeroExperimentId, PopupBundleFrequencyExperimentId, Mission1TargetExperimentId, GpsShinyExperimentId];

    /// <summary>Whether the game can do what a variant asks for. Otherwise its players get what they would without the experiment.</summary>
    public static bool CanApply(ExperimentAssignment assignment) => assignment.ExperimentId switch
    {
        StarterHeroExperimentId => StarterHeroExperiment.CanApply(assignment),
        PopupBundleFrequencyExperimentId => PopupFrequencyExperiment.HasValidProfile(assignment),
        Mission1TargetExperimentId => Mission1Experiment.IsValidMission1Assignment(assignment),
        GpsShinyExperimentId => GpsShinyExperiment.IsValidGpsShinyAssignment(assignment),
        _ => false,
    };

    /// <param name="exposedAtUnix">0 is now.</param>
    /// <returns>Whether it is stored, by this call or an earlier one.</returns>
    public static Task<bool> RecordExposureAsync(ExperimentAssignment assignment, long exposedAtUnix = 0) =>
        Participant.RecordExposureAsync(assignment, exposedAtUnix);

    // The first hero

    /// <summary>Its value is the hero's ID.</summary>
    public static Task<ExperimentAssignment> ResolveStarterHeroAssignmentAsync() => StarterHeroExperiment.ResolveAssignmentAsync();

    public static Task RecordStarterHeroOutcomeAsync(string metricId, double value = 1d) => StarterHeroExperiment.RecordOutcomeAsync(metricId, value);

    public static Task RecordStarterHeroSessionOutcomesAsync() => StarterHeroExperiment.RecordSessionOutcomesAsync();

    public static Task RecordStarterHeroPurchaseAsync(PurchasedProduct product) => StarterHeroExperiment.RecordPurchaseAsync(product);

    public static Task ApplyStarterHeroCrashGuardrailAsync() => StarterHeroExperiment.ApplyCrashGuardrailAsync();

    // Offers

    /// <summary>Its value is the profile for this run. It needs the party, which a new save has from the game's start on.</summary>
    public static Task<ExperimentAssignment> EnsurePopupBundleFrequencyAssignmentAsync() => PopupFrequencyExperiment.EnsureAssignmentAsync();

    /// <summary>What the party has stored, whether or not it acts in this run; 0 without an assignment.</summary>
    public static int GetPopupBundleFrequencyProfile(PartySaveData? save) => PopupFrequencyExperiment.GetStoredProfile(save);

    public static Task RecordPopupBundleFrequencyEventAsync(string metricId, string? detail, double value = 1d) =>
        PopupFrequencyExperiment.RecordEventAsync(metricId, detail ?? "", value);

    public static Task RecordPopupBundleFrequencySessionOutcomesAsync() => PopupFrequencyExperiment.RecordSessionOutcomesAsync();

    public static Task RecordPopupBundleFrequencyPurchaseAsync(PurchasedProduct product) => PopupFrequencyExperiment.RecordPurchaseAsync(product);

    // The first mission

    public static Task<bool> PrepareMission1EnrollmentAsync() => Mission1Experiment.PrepareEnrollmentAsync();

    /// <summary>For every frame; it paces itself.</summary>
    public static void TickMission1EnrollmentRefresh() => Mission1Experiment.TickRefresh();

    /// <summary>For the moment in which mission 0 is claimed.</summary>
    /// <param name="exposedAtUnix">0 is now.</param>
    public static bool LockMission1EnrollmentForStart(long exposedAtUnix = 0) => Mission1Experiment.LockEnrollment(exposedAtUnix);

    /// <summary>Whether the party holds one of the two variants, locked or not.</summary>
    public static bool IsValidMission1PersistedAssignment(PartySaveData? party) =>
        party is not null && Mission1Experiment.TryCreateMission1Assignment(party, out _);

    /// <summary>Writes the exposure of a locked variant, unless that is done.</summary>
    public static Task<bool> RetryMission1ExposureAsync() => Mission1Experiment.RetryExposureAsync();

    public static Task RecordMission1OutcomeAsync(string metricId, double value = 1d) => Mission1Experiment.RecordOutcomeAsync(metricId, value);

    public static Task RecordMission1SessionOutcomesAsync() => Mission1Experiment.RecordSessionOutcomesAsync();

    public static Task ApplyMission1CrashGuardrailAsync() => Mission1Experiment.ApplyCrashGuardrailAsync();

    // The pointer

    public static Task<ExperimentAssignment> ResolveGpsShinyAssignmentAsync() => GpsShinyExperiment.ResolveAssignmentAsync();

    public static bool ShouldEnableGpsShiny(ExperimentAssignment? assignment) =>
        assignment is { IntValue: GpsShinyExperiment.TreatmentValue } && GpsShinyExperiment.IsValidGpsShinyAssignment(assignment);

    public static Task RecordGpsDestinationReachedAsync(ExperimentAssignment assignment) =>
        GpsShinyExperiment.RecordDestinationReachedAsync(assignment);
}
