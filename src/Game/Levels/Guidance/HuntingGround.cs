using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>
/// Where a hunt goes on: at the mission's own camp, or at the nearest other one while that is empty. When all are, it is the one whose pack is
/// back first.
/// </summary>
internal static class HuntingGround
{
    /// <returns>The mission's own place where there is no better one.</returns>
    public static Transform Find(MissionData mission, Transform place, GpsWay way)
    {
        var task = mission.GetMissionObjective();
        if (task is not (MissionObjective.DefeatEnemy or MissionObjective.DefeatSpecificEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw)
            || CampAt(place) is not { IsEmptied: true } || PartyManager.Instance?.LeaderHeroPlayer is not { ActiveAndEnabled: true } hero)
            return place;

        return Scene.InPlay<EnemySpawnPoint_ProjectBase>()
            .Where(camp => task != MissionObjective.DefeatSpecificEnemy || camp.SpawnsEnemy(mission.DataID))
            .OrderBy(static camp => camp.SecondsEmpty)
            .ThenBy(camp => Vector3.Distance(hero.Transform.Position, camp.Transform.Position))
            .FirstOrDefault(camp => way.IsWithin(float.PositiveInfinity, hero, camp.Transform.Position))?.Transform ?? place;
    }

    public static EnemySpawnPoint_ProjectBase? CampAt(Transform? place) => place?.Object.Find<EnemySpawnPoint_ProjectBase>();
}
