/*
 * Numbers the kinds of goal that a mission can set; MissionCheck.FindMistake chooses by them what
 * a mission's DataID must name.
 */
namespace Velmoor.Game.Missions;

/// <summary>What a mission asks for.</summary>
public enum MissionObjective
{
    None = 0,
    DefeatEnemy = 1,
    FindNPC = 2,
    ReachArea = 3,
    ReturnToHome = 4,
    CollectGold = 5,
    CollectRaw = 6,
    DefeatSpecificEnemy = 7,
    UpgradeSpecificStat = 8,
    ReachPoint = 9,
    UnlockGate = 10,
    ReachWaystone = 11,
    OpenAnyChest = 12,
    CraftAnyItem = 13,
    LoginGame = 14,
    PlayerDie = 15,
}
