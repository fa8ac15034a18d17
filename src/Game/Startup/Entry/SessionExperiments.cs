using Velmoor.Game.Experiments;

namespace Velmoor.Game.Startup.Entry;

/// <summary>Tells the experiments that the player is back. Nothing waits for them.</summary>
internal static class SessionExperiments
{
    /// <param name="isEntry">The save has just been loaded; otherwise the player has returned to the window.</param>
    public static void Record(bool isEntry)
    {
        ExperimentService.RecordStarterHeroSessionOutcomesAsync().Forget();
        ExperimentService.RecordPopupBundleFrequencySessionOutcomesAsync().Forget();
        if (isEntry)
            ExperimentService.ApplyStarterHeroCrashGuardrailAsync().Forget();
        ExperimentService.PrepareMission1EnrollmentAsync().Forget();
        ExperimentService.RetryMission1ExposureAsync().Forget();
        ExperimentService.RecordMission1SessionOutcomesAsync().Forget();
        ExperimentService.ApplyMission1CrashGuardrailAsync().Forget();
    }
}
