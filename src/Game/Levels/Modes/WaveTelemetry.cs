using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Levels.Modes;

/// <summary>Tells analytics how far new players get in the first fight. Waves count from 1.</summary>
public static class TutorialWaveTelemetry
{
    public static bool ShouldTrack(string areaKey, int missionId, int waveNumber) =>
        missionId == 0 && areaKey == LevelManager.TutorialAreaKey && waveNumber > 0;

    public static string GetWaveCompletedEventName(int waveNumber) =>
        waveNumber < 1 ? throw new ArgumentOutOfRangeException(nameof(waveNumber)) : $"Mission:0:Wave:{waveNumber}:Completed";

    internal static void TrackCompletedTutorialWave(string areaKey, int waveNumber)
    {
        if (ShouldTrack(areaKey, MainMissionSaveData.CurrentMissionId, waveNumber))
            GameAnalyticEventHandler.SendDesignEvent(GetWaveCompletedEventName(waveNumber));
    }
}

/// <summary>Tells analytics how far players get in the fort at the end of the first act. Waves count from 1.</summary>
public static class OrcStrongholdWaveTelemetry
{
    private const int Waves = 4;

    public static bool ShouldTrack(string areaKey, int missionId, string waveKey, int waveNumber) =>
        areaKey == "OrcStronghold" && waveNumber is >= 1 and <= Waves && missionId is 13 or 14
        && waveKey.Equals($"wave{waveNumber}", StringComparison.OrdinalIgnoreCase);

    public static string GetWaveClearedEventName(int waveNumber) => waveNumber is < 1 or > Waves
        ? throw new ArgumentOutOfRangeException(nameof(waveNumber))
        : $"MainMission:14:OrcStronghold:Wave{waveNumber}:Cleared";

    internal static void TrackClearedOrcStrongholdWave(string areaKey, string waveKey, int waveNumber)
    {
        if (ShouldTrack(areaKey, MainMissionSaveData.CurrentMissionId, waveKey, waveNumber))
            GameAnalyticEventHandler.SendDesignEvent(GetWaveClearedEventName(waveNumber));
    }
}
