using Velmoor.Engine.Areas;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors;

/// <summary>Knows every actor in play, who is near and who may attack whom.</summary>
public static class GameActorContainer
{
    /// <summary>In the order in which they came. The dead stay until they leave play.</summary>
    [field: ThreadStatic]
    public static List<GameActor> AllGameActors => field ??= [];

    public static void Register(GameActor actor)
    {
        if (!AllGameActors.Contains(actor))
            AllGameActors.Add(actor);
    }

    public static void UnRegister(GameActor actor) => AllGameActors.Remove(actor);

    public static float GetDistanceToTargetEdge(Vector3 origin, CharacterActor target) =>
        MathF.Max(Slopes.Distance(origin, target.Transform.Position) - target.GetNavmeshAgentRadius(), 0f);

    /// <summary>Everybody else, also the dead and the untouchable.</summary>
    public static List<GameActor> GetAllGameActorWithInRange(GameActor actor, float range) => AllGameActors.FindAll(other =>
        other != actor && other.Exists() && Slopes.Distance(actor.Transform.Position, other.Transform.Position) <= range);

    public static List<Pet> GetAllActivePets() => [.. AllGameActors.OfType<Pet>()];

    public static bool IsAttackableCharacterTarget(CharacterActor? candidate, CharacterActor? searcher) =>
        candidate.Exists() && searcher.Exists() && candidate != searcher && !candidate.IsDead && !candidate.IsUntouchable
        && searcher.CharacterData?.CanAttackTarget(candidate.CharacterData?.TargetTag) == true;

    /// <summary>Measured to their edges. Of two that are equally near, the one who came first.</summary>
    public static CharacterActor? GetClosestCharacterActor(Vector3 position, float range, CharacterActor? searcher)
    {
        CharacterActor? closest = null;
        var least = float.PositiveInfinity;
        foreach (var actor in AllGameActors)
        {
            if (actor is not CharacterActor candidate)
                continue;

            var distance = GetDistanceToTargetEdge(position, candidate);
            if (distance <= range && distance < least && IsAttackableCharacterTarget(candidate, searcher))
                (closest, least) = (candidate, distance);
        }

        return closest;
    }

    public static CharacterActor? GetClosestCharacterActorWithinNavmeshPath(Vector3 position, float range, CharacterActor? searcher) =>
        GetClosestCharacterActorWithinNavmeshPath(position, 0f, range, searcher);

    /// <summary>The one with the shortest walk from the searcher, if he is within the ranges of the position as the crow flies, too.</summary>
    public static CharacterActor? GetClosestCharacterActorWithinNavmeshPath(
        Vector3 position, float minRange, float range, CharacterActor? searcher)
    {
        if (!searcher.Exists() || !searcher.Agent.IsOnMesh)
            return null;

        CharacterActor? closest = null;
        var least = float.PositiveInfinity;
        foreach (var actor in AllGameActors)
        {
            if (actor is not CharacterActor candidate || !IsAttackableCharacterTarget(candidate, searcher)
                || GetDistanceToTargetEdge(searcher.Transform.Position, candidate) > range // no walk is shorter, and this is cheap
                || !NavmeshUltility.TryMeasureWayToward(searcher.Agent, candidate.Transform.Position, out var way))
                continue;

            var distance = MathF.Max(way - candidate.GetNavmeshAgentRadius(), 0f);
            if (IsInRange(distance) && distance < least)
                (closest, least) = (candidate, distance);
        }

        return closest is not null && IsInRange(GetDistanceToTargetEdge(position, closest)) ? closest : null;

        bool IsInRange(float distance) => distance >= minRange && distance <= range;
    }

    /// <summary>Those with a tag that the row may attack, in any letter case, dead or alive. A row that names none keeps all.</summary>
    public static List<GameActor> GetTaggedTargets(CharacterData attacker, List<GameActor> targets)
    {
        if (string.IsNullOrEmpty(attacker.AttackTargets))
        {
            Log.Info("NULL");
            return targets;
        }

        return targets.FindAll(target => target is CharacterActor { CharacterData: { } row } && attacker.TargetsAnyTagOf(row));
    }

    public static List<CharacterActor> GetAllAttackableCharactersWithinRange(CharacterActor character, float range) =>
    [
        .. from other in AllGameActors.OfType<CharacterActor>()
           where other != character && character.CharacterData?.CanAttackTarget(other.CharacterData?.TargetTag) == true
           where GetDistanceToTargetEdge(character.Transform.Position, other) <= range
           select other,
    ];

    public static GameActor? GetClosestGameActor(Vector3 position, float range, IEnumerable<GameActor> actors) => actors
        .Where(actor => actor.Exists() && !actor.IsUntouchable && Slopes.Distance(position, actor.Transform.Position) <= range)
        .MinBy(actor => Slopes.Distance(position, actor.Transform.Position));

    /// <summary>Puts a foe down somewhere in a ring around a point.</summary>
    public static Enemy SpawnEnemy(int id, int level, Vector3 spawnPoint, float minDonut, float maxDonut, SceneObject? parent)
    {
        var row = GameDataManager.Instance.GetGameDataWithID<CharacterData>(id)
            ?? throw new ArgumentException($"No character has the ID {id}", nameof(id));
        var template = Template.Named(row.PrefabPath);
        var around = NavmeshUltility.GenerateRandomPointAroundDonut(null, spawnPoint, minDonut, maxDonut);
        var point = NavmeshUltility.GetClosestNavMeshPoint(template.Sample.Get<NavAgent>(), around);

        var enemy = PoolingSystem.Instance.GetObjectFromPool(template, childOfPoolingSystem: false).Get<Enemy>();
        enemy.Transform.Place(point, Angle.AroundUp(Dice.Range(0f, 360f)));
        enemy.Object.SetParent(parent);
        enemy.Initialize(level);
        enemy.WarpTo(point);
        enemy.SetSpawnOrigin(point);
        return enemy;
    }

    /// <summary>Training dummies stay.</summary>
    public static void ForceDestroyAllEnemies()
    {
        foreach (var enemy in AllGameActors.OfType<Enemy>().Where(enemy => enemy is not Dummy).ToList()) // each one leaves the list
            enemy.ForceDestroy();
    }
}
