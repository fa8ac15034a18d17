/*
 * Collects frame times from the first hit on a wolf in mission 1 until enough seconds are
 * gathered, then has them judged and recorded. Enabled doubles as the sign that a sample is
 * running: BeginSample sets it once the save has accepted the entry, OnFrameUpdate fills the list,
 * and Complete clears it and passes the sample on.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup.Settings;

namespace Velmoor.Game.Missions.Telemetry;

/// <summary>Times a few seconds of frames when a new player meets the first wolf. It is switched off between samples.</summary>
public sealed class Mission1PerformanceTracker : Component
{
    /// <summary>
    /// A longer frame counts as one second, in the list as well as in the sampled duration.
    /// </summary>
    private const float MaximumRecordedFrameSeconds = 1f;
    [KeyOf(typeof(CharacterData))] private const string WolfKey = "Wolf";

    private readonly List<float> _frameDurations = new(360);
    private bool _ignoreNextFrame;
    private float _sampledDuration;
    private string _variantId = "";
    private int _targetFps;

    public float SampleDurationSeconds { get; set; } = 5f;
    public float StutterThresholdSeconds { get; set; } = Mission1PerformanceTelemetry.DefaultStutterThresholdSeconds;

    protected override void OnCreated()
    {
        Enabled = false;
        Enemy.OnEnemyHit += BeginAtWolf;
    }

    protected override void OnFrameUpdate()
    {
        if (TimeScale.Current <= 0f)
            return;
        // The frame after an interruption would contain the time away, so it is left out. While
        // time stands still the mark is kept for the next running frame.
        if (_ignoreNextFrame)
        {
            _ignoreNextFrame = false;
            return;
        }

        var seconds = MathF.Min(Time.UnscaledDelta, MaximumRecordedFrameSeconds);
        _frameDurations.Add(seconds);
        _sampledDuration += seconds;
        if (_sampledDuration >= SampleDurationSeconds)
            Complete();
    }

    protected override void OnAppPause(bool paused) => _ignoreNextFrame = true;

    /// <summary>
    /// Regaining focus must not clear a mark that is already set, hence the |=.
    /// </summary>
    protected override void OnAppFocus(bool focused) => _ignoreNextFrame |= !focused;

    /// <summary>
    /// Without this the static event would keep calling a component that is gone.
    /// </summary>
    protected override void OnTeardown() => Enemy.OnEnemyHit -= BeginAtWolf;

    public void BeginSample()
    {
        if (Enabled || MainMissionSaveData.GetSave() is not { } save || MainMissionSaveData.FindMission1Assignment() is not { } party)
            return;

        _variantId = party.Mission1ABTestVariantID;
        _targetFps = FpsPreference.GetPreferredFps();
        if (!Mission1PerformanceTelemetry.IsSupportedContext(_variantId, _targetFps))
            return;
        // The entry must be on record first, since RecordMission1PerformanceSample takes no sample
        // without one. Once a sample is captured, further hits on wolves end here.
        if (!save.Telemetry.TryRecordMission1PerformanceEntry(_variantId, _targetFps))
            return;

        _sampledDuration = 0f;
        _frameDurations.Clear();
        // Pauses between samples may have set this.
        _ignoreNextFrame = false;
        Enabled = true;
    }

    private void BeginAtWolf(Enemy enemy)
    {
        if (enemy.CharacterData?.Key == WolfKey && MainMissionSaveData.CurrentMissionId == MainMissionSaveData.Mission1Id)
            BeginSample();
    }

    private void Complete()
    {
        Enabled = false;
        // The save is fetched anew after the seconds of sampling; if there is none, the sample is
        // dropped.
        if (Mission1PerformanceTelemetry.TryBuildSample(_frameDurations, _variantId, _targetFps, StutterThresholdSeconds, out var sample))
            MainMissionSaveData.GetSave()?.Telemetry.RecordMission1PerformanceSample(sample);
    }
}
