/*
 * Instantiates each area on each of three tiers and asks the pathfinding what a hero can reach.
 * FindMistakes yields one sentence per fault, and the test fails with the whole list, so a single
 * run shows everything that is wrong. The checks change the area as they go: first all is closed,
 * then the gates open, then the missions' barriers, and at last the waystone's band is blocked.
 * Their order therefore matters. Gap and Apart do the measuring, the first along the ground and
 * the second in a straight line.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;

namespace Velmoor.Game.Tests.Levels;

/// <summary>Builds every area on every tier, and asks the ground where the hero can get to.</summary>
public class AreaLayoutTests
{
    /// <summary>
    /// Added to a trigger's radius, since the hero touches it with his edge before his centre gets
    /// there.
    /// </summary>
    private const float HeroRadius = 0.4f;
    private const float BossSight = 11f;
    private const float PackSight = 10f;

    /// <summary>Landmarks that nobody can walk up to.</summary>
    private static readonly string[] SeenFromAfar = ["giant cap", "drowned street lamp", "frozen fountain", "crane", "chimneys", "sea"];

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void All_places_are_reached_once_the_gates_are_open_and_no_gate_can_be_walked_round(int tier)
    {
        using var game = new GameHost();
        var mistakes = new List<string>();
        foreach (var template in Assets.WithLabel("Area"))
        {
            var area = Area.Instantiate(template);
            area.FindAllInChildren<AreaDifficultyContent>().ForEach(content => content.Apply(tier));
            area.FindAllInChildren<StoryProp>(includeInactive: true).ForEach(static prop => prop.Stage.Active = true);
            // AddRange runs the lazy checks to their end here. They must be through before the
            // area is switched off below.
            mistakes.AddRange(FindMistakes(area).Select(mistake => $"{template.Name}: {mistake}"));
            // Areas share one scene, so each is switched off before the next is built and
            // measured.
            area.Object.Active = false;
        }

        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }

    /// <summary>
    /// A lazy iterator that opens and blocks things between its yields: a check that is moved sees
    /// the area in another state.
    /// </summary>
    private static IEnumerable<string> FindMistakes(Area area)
    {
        var entry = area.SpawnPoint.Position;
        var barriers = area.FindAllInChildren<Roadblock>();
        var passages = area.GetAreaSwitchTriggers();
        foreach (var barrier in barriers)
        {
            // Points 1.2 m before and behind the barrier. While it is closed, no way may lead from
            // one to the other, nor from the entry to the far one.
            var (near, far) = (barrier.Transform.PointToWorld(Vector3.UnitZ * 1.2f), barrier.Transform.PointToWorld(Vector3.UnitZ * -1.2f));
            if (Gap(near, far) < 1f)
                yield return $"\"{PlaceOf(barrier)}\" can be walked round";
            if (Gap(entry, far) < 1f)
                yield return $"\"{PlaceOf(barrier)}\" is turned away from those who come";
        }

        var fights = area.FindAllInChildren<EnemySpawnPoint>(includeInactive: true); // those of rings sleep
        foreach (var person in area.FindAllInChildren<NPC>() // who stands in the middle of one asks for help
            .Where(person => fights.Exists(fight => Apart(person, fight) is > 1f and < BossSight)))
            yield return $"who talks with \"{PlaceOf(person)}\" is attacked";
        // A bystander should stand off the walkable ground; with ground within 1.2 m the hero
        // could walk right into them.
        foreach (var person in area.FindAllInChildren<Bystander>().Where(person => Navigation.Sample(person.Transform.Position, 1.2f, out _)))
            yield return $"who talks with \"{PlaceOf(person)}\" stands in them";
        foreach (var passage in passages.Where(passage => fights.Exists(fight => Apart(passage.ReturnPoint.Object, fight) < PackSight)))
            yield return $"who comes through \"{passage.Object.Name}\" is attacked";

        foreach (var prop in area.FindAllInChildren<MapPropBase>().Where(prop => prop is AreaSwitchTrigger or InteractiveProp))
        {
            var reach = prop.Get<SphereCollider>().Radius + HeroRadius;
            // The way ends more than 1.5 m short, so the prop is shut off, yet the hero's reach
            // covers the rest. With a radius of 2 the reach is 2.4, and a gap of 2 is reported. An
            // infinite gap never is.
            if (Gap(entry, prop.Transform.Position) is > 1.5f and var gap && gap < reach)
                yield return $"\"{PlaceOf(prop)}\" can be touched through its barrier";
        }

        // Gold opens a gate from either side. A mission's barrier must never stand between a hero who comes back and the waystone.
        Open(area.FindAllInChildren<MapProp_Gate>());
        // Without a waystone the entry counts as home. Gates are open by now, but missions'
        // barriers are still closed.
        var home = area.WaystonePosition ?? entry;
        foreach (var passage in passages.Where(passage => Gap(passage.ReturnPoint.Position, home) > 1f && Gap(passage.ReturnPoint.Position, entry) > 1f))
            yield return $"who comes through \"{passage.Object.Name}\" is shut in";

        Open(barriers);
        // With everything open, each named place and each return point has to be reached, except
        // the landmarks.
        var goals = area.GPSPoints.Where(place => !SeenFromAfar.Contains(place.Object.Name))
            .Concat(passages.Select(passage => passage.ReturnPoint));
        foreach (var goal in goals.Where(goal => Gap(entry, goal.Position) > 1.5f))
            yield return $"\"{goal.Object.Name}\" stays {Gap(entry, goal.Position):0.0} m away";

        // Gates were switched off above, so they are found only when inactive ones are included.
        foreach (var gate in area.FindAllInChildren<MapProp_Gate>(includeInactive: true).Where(gate => TakesGoldFromPassersBy(gate, area)))
            yield return $"\"{PlaceOf(gate)}\" takes gold from who passes by";

        if (area.GetWaystone() is not { } waystone)
            yield break;
        if (Gap(entry, home) > 0.9f)
            yield return "who comes by waystone stands off the ground";

        var band = waystone.Object.GetInChildren<WaystoneSaveTrigger>().Get<BoxCollider>();
        // The band where the waystone saves becomes an obstacle. A camp that can still be reached
        // has a way round the save. This comes last because the obstacle stays in the area.
        band.Object.Add(new NavObstacle { Size = new Vector2(band.Size.X, band.Size.Z) });
        foreach (var camp in area.FindAllInChildren<EnemySpawnPoint>().Where(camp => Gap(entry, camp.Transform.Position) < 1.5f).Take(1))
            yield return $"\"{PlaceOf(camp)}\" is reached without a save at the waystone";
    }

    /// <summary>Whether a way between other places leads through the ring of this gate while it is the only one closed.</summary>
    private static bool TakesGoldFromPassersBy(MapProp_Gate gate, Area area)
    {
        var (ring, reach) = (gate.Transform.Position, gate.Get<SphereCollider>().Radius + HeroRadius);
        var path = new NavPath();
        // Eight starting points around the gate, 45 degrees apart and 1 m beyond its reach; those
        // without ground are left out.
        var aside = Enumerable.Range(0, 8).Select(i => ring + Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(45f * i)) * (reach + 1f))
            .Where(place => Navigation.Sample(place, 0.3f, out _));
        // The gate and its own roadblock are closed again, while all others stay open, so the
        // paths found are those of someone who has not paid here.
        List<SceneObject> barrier = [gate.Object, gate.FindAllInChildren<Roadblock>(includeInactive: true)[0].Object];
        barrier.ForEach(static part => part.Active = true);
        // Goals inside the ring do not count, for who goes there means to use the gate. Otherwise
        // one leg of a complete way that comes nearer than the reach is enough.
        var isInTheWay = aside.Append(area.SpawnPoint.Position).Any(from => area.GPSPoints.Any(goal =>
            Vector3.Distance(goal.Position, ring) > reach && Navigation.FindPath(from, goal.Position, path) && path.Status == NavPathStatus.Complete
            && path.Corners.Zip(path.Corners.Skip(1)).Any(leg => Vector3.Distance(ring, new Segment(leg.First, leg.Second).ClosestPoint(ring)) < reach)));
        // Open again, because the next gate and the checks after it expect that.
        barrier.ForEach(static part => part.Active = false);
        return isInTheWay;
    }

    private static void Open(IEnumerable<Component> things)
    {
        foreach (var thing in things)
            thing.Object.Active = false;
    }

    /// <summary>How many metres short of a goal the best way ends.</summary>
    private static float Gap(Vector3 from, Vector3 goal)
    {
        var path = new NavPath();
        // Without any path the gap is infinite: it fails every test for "near enough" and passes
        // every test for "too far".
        return Navigation.FindPath(from, goal, path) ? (path.Corners[^1] - goal).Flat().Length() : float.PositiveInfinity;
    }

    private static float Apart(Component one, Component other) => Apart(one.Object, other);

    private static float Apart(SceneObject one, Component other) => Vector3.Distance(one.Transform.Position, other.Transform.Position);

    private static string PlaceOf(Component part)
    {
        var thing = part.Object;
        // Climbs to the thing directly below "Places" or "Things", whose name a reader can find in
        // the area. The part must lie beneath one of the two, or the climb runs out of parents.
        while (thing.Parent!.Name is not ("Places" or "Things"))
            thing = thing.Parent;
        return thing.Name;
    }
}
