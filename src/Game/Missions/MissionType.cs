/*
 * Tells missions of the main story from daily ones.
 */
namespace Velmoor.Game.Missions;

public enum MissionType
{
    MainMission = 0,
    DailyMission = 1,
}
