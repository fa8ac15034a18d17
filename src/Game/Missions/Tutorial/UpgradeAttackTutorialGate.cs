namespace Velmoor.Game.Missions.Tutorial;

/// <summary>When the player is led through the first upgrades of Attack.</summary>
public static class UpgradeAttackTutorialGate
{
    public const int RequiredCompletedMissionId = 1;
    public const int AttackUpgradeMissionId = 2;

    public static bool ShouldShow(int currentMissionId, bool tutorialCompleted, bool objectiveReached) =>
        currentMissionId == AttackUpgradeMissionId && !tutorialCompleted && !objectiveReached;

    /// <summary>Who finds the upgrades before the lesson needs none.</summary>
    public static bool ShouldCompleteBeforeAttackMission(int currentMissionId) => currentMissionId < AttackUpgradeMissionId;

    public static bool ShouldGuideCloseButton(int currentMissionId, bool objectiveReached) =>
        currentMissionId == AttackUpgradeMissionId && objectiveReached;

    public static bool CanAffordNextUpgrade(long currentGold, int nextUpgradeCost) => nextUpgradeCost >= 0 && currentGold >= nextUpgradeCost;

    public static bool ShouldCompleteForInsufficientGold(int currentAttackLevel, long currentGold, int nextUpgradeCost) =>
        !CanAffordNextUpgrade(currentGold, nextUpgradeCost) && currentAttackLevel > 0;
}
