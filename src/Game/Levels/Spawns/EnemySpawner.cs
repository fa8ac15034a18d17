using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>The steps that camps, elites and waves share when they bring a foe into the world.</summary>
internal static class EnemySpawner
{
    /// <summary>By weight; null for an empty list.</summary>
    public static Template? Pick(List<EnemySpawnData> spawnDatas) =>
        spawnDatas.Count > 0 ? Dice.Pick(spawnDatas, entry => entry.Weight).Enemy : null;

    public static int LevelInCurrentArea(int additionalLevel) =>
        DifficultySystem.ApplyEnemyLevel((LevelManager.Instance?.CurrentAreaData?.AreaLevel ?? 0) + additionalLevel);

    public static Vector3 InRing(Vector3 center, float minRadius, float maxRadius) =>
        maxRadius > 0f ? NavmeshUltility.GenerateRandomPointAroundDonut(agent: null, center, minRadius, maxRadius) : center;

    public static Vector3 OnGround(Template enemy, Vector3 point) =>
        NavmeshUltility.GetClosestNavMeshPoint(enemy.Sample.Find<NavAgent>(), point);

    /// <summary>Takes a foe from the pool and wakes it on the nearest ground. It is not initialized yet.</summary>
    public static Enemy Place(Template template, Vector3 point, float degrees)
    {
        var ground = OnGround(template, point);
        var body = PoolingSystem.Instance.GetInactiveObjectFromPool(template, childOfPoolingSystem: true);
        body.Transform.Place(ground, Angle.AroundUp(degrees));
        body.Active = true;
        var enemy = body.Get<Enemy>();
        enemy.WarpTo(ground);
        enemy.SetSpawnOrigin(ground);
        return enemy;
    }

    /// <summary>Places one foe of a pack in a ring around a point, facing anywhere. Null for an empty pack.</summary>
    public static Enemy? PlaceInRing(List<EnemySpawnData> spawnDatas, Vector3 center, float minRadius, float maxRadius) =>
        Pick(spawnDatas) is { } template ? Place(template, InRing(center, minRadius, maxRadius), Dice.Range(0f, 360f)) : null;

    public static void ReportNoBioMass(EnemyGroupData group, EngineObject spawner) =>
        Log.Error($"Enemy {group.EnemyGroup} has 0 bio mass. This will cause infinite spawn loop. Please fix the data.", spawner);
}
