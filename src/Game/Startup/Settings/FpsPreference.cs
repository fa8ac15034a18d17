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

    private static bool IsUndecided => !HasManualFpsPreference() && Source != SelectionSource.Automatic;

    public static int GetPreferredFps() => NormalizeFps(Preferences.GetInt(FpsPrefKey, Fps30));

    /// <summary>A rate without a source was chosen before there were sources.</summary>
    public static bool HasManualFpsPreference() => Source == SelectionSource.Manual || (Source == SelectionSource.None && Preferences.Has(FpsPrefKey));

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
        if (currentAreaKey != LevelManager.TutorialAreaKey || !IsUndecided)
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

        var isQuick = _evaluation is (var frames, >= TutorialEvaluationMinimumSeconds and var seconds)
            && frames / seconds >= TutorialEvaluationMinimumAverageFps;
        _evaluation = null;
        if (string.IsNullOrWhiteSpace(currentAreaKey) || currentAreaKey == LevelManager.TutorialAreaKey || !IsUndecided)
            return false;
        Choose(isQuick ? Fps60 : Fps30, SelectionSource.Automatic);
        return true;
    }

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
