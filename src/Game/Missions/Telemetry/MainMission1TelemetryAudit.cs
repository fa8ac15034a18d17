namespace Velmoor.Game.Missions.Telemetry;

/// <summary>Compares how many saves hold a milestone with how many players' events of it arrived.</summary>
public static class MainMission1TelemetryAudit
{
    public const float TrustedGapExclusivePercentage = 1f;

    public static bool TryCalculateGapPercentage(int savedUsers, int gameplayEventUsers, out float gapPercentage)
    {
        var canCalculate = savedUsers >= 1 && gameplayEventUsers >= 0;
        gapPercentage = canCalculate ? (float)(Math.Abs(savedUsers - gameplayEventUsers) * 100.0 / savedUsers) : 0f;
        return canCalculate;
    }

    /// <summary>Whether both counts agree so well that a drop in them means lost players, not lost events.</summary>
    public static bool IsTrueLossCandidate(int savedUsers, int gameplayEventUsers) =>
        TryCalculateGapPercentage(savedUsers, gameplayEventUsers, out var gap) && gap < TrustedGapExclusivePercentage;

    public static bool WasNewlyAdded(int previousMask, int currentMask, Mission1TelemetryMilestone milestone) =>
        (~previousMask & currentMask & (int)milestone) != 0;
}
