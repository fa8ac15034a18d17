using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Storage;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Startup.Settings;

/// <summary>
/// 30 frames a second, or 60 with the richer picture. For a player who never chooses, the tutorial's fight is played at 60 and
/// measured, and the device keeps what it has managed.
/// </summary>
public static class FpsPreference
{
    public const int Fps30 = 30, Fps60 = 60;

    private const string FpsPrefKey = "PreferredFPS", FpsSelectionSourceKey = "PreferredFPSSelectionSource";
    private const float TutorialEvaluationMinimumSeconds = 10f;
    private const float TutorialEvaluationMinimumAverageFps = 51f;
    private const float MaximumEvaluationFrameSeconds = 1f; // longer is a hitch, not the device's pace

    [ThreadStatic] private static (int Frames, float Seconds)? _evaluation;

    private enum SelectionSource
    {
        None = 0,
        Manual = 1,
        LegacyRandom = 2,
        Automatic = 3,
    }

    private static SelectionSource Source => (SelectionSource)Preferences.GetInt(FpsSelectionSourceKey);

    public static int GetPreferredFps() => NormalizeFps(Preferences.GetInt(FpsPrefKey, Fps30));

    /// <summary>A rate without a source was chosen before there were sources.</summary>
    public static bool HasManualFpsPreference() =>
        Source == SelectionSource.Manual || (Source == SelectionSource.None && Preferences.Has(FpsPrefKey));

    /// <summary>The player's own choice, which counts for good.</summary>
    public static void SetPreferredFps(int fps)
    {
        _evaluation = null;
        Choose(NormalizeFps(fps), SelectionSource.Manual);
    }

    public static void ApplyPreferredFps()
    {
        ApplyFps(GetPreferredFps());
        if (Source == SelectionSource.Automatic)
            SettingView.ApplyAutomaticCameraShakePreferenceIfUnset(GetPreferredFps() == Fps60);
    }

    public static void BeginTutorialFpsEvaluation(string? currentAreaKey)
    {
        if (currentAreaKey != LevelManager.TutorialAreaKey || HasManualFpsPreference() || Source == SelectionSource.Automatic)
            return;
        _evaluation = (0, 0f);
        ApplyFps(Fps60);
    }

    public static void RecordTutorialFpsFrame(float unscaledDeltaTime)
    {
        if (_evaluation is var (frames, seconds) && unscaledDeltaTime is > 0f and <= MaximumEvaluationFrameSeconds)
            _evaluation = (frames + 1, seconds + unscaledDeltaTime);
    }

    /// <returns>Whether it has chosen a rate.</returns>
    public static bool TryApplyAutomaticFpsAfterTutorial(string? previousAreaKey, string? currentAreaKey)
    {
        if (previousAreaKey != LevelManager.TutorialAreaKey)
            return false;

        var (fps, selectionReason) = ResolveAutomaticFpsFromTutorialPerformance();
        _evaluation = null;
        if (GetAutomaticFpsSelectionSkipReason(currentAreaKey) is { } skipReason)
        {
            Log.Info($"[FpsPreference] No automatic frame rate: {skipReason}");
            return false;
        }

        Log.Info($"[FpsPreference] Automatic frame rate {fps}: {selectionReason}");
        Choose(fps, SelectionSource.Automatic);
        return true;
    }

    private static (int Fps, string Reason) ResolveAutomaticFpsFromTutorialPerformance() =>
        _evaluation is not (var frames, >= TutorialEvaluationMinimumSeconds and var seconds) ? (Fps30, "tutorial_sample_insufficient")
        : frames / seconds >= TutorialEvaluationMinimumAverageFps ? (Fps60, "tutorial_average_fps_at_least_51")
        : (Fps30, "tutorial_average_fps_below_51");

    private static string? GetAutomaticFpsSelectionSkipReason(string? currentAreaKey) =>
        string.IsNullOrWhiteSpace(currentAreaKey) ? "current_area_missing"
        : currentAreaKey == LevelManager.TutorialAreaKey ? "still_in_tutorial_map"
        : HasManualFpsPreference() ? "manual_preference"
        : Source == SelectionSource.Automatic ? "already_automatically_assigned"
        : null;

    private static int NormalizeFps(int fps) => fps == Fps30 ? Fps30 : Fps60;

    private static void Choose(int fps, SelectionSource source)
    {
        Preferences.SetInt(FpsPrefKey, fps);
        Preferences.SetInt(FpsSelectionSourceKey, (int)source);
        Preferences.Save();
        ApplyPreferredFps();
    }

    private static void ApplyFps(int fps)
    {
        Time.TargetFrameRate = fps;
        (CameraController.Instance?.MainCamera ?? Camera.Main)?.HasFilm = fps == Fps60;
    }
}
