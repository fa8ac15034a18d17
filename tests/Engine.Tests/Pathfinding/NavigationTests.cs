using Velmoor.Engine.Pathfinding;
using Velmoor.Tests;

namespace Velmoor.Engine.Tests.Pathfinding;

public class NavigationTests
{
    private const float Size = 30f;

    /// <summary>
    /// Whatever lies in a clutter of overlapping, touching and turned boxes, an agent can stand exactly where no box is nearer than its radius.
    /// Only a gap no larger than itself, from which no way leads out, is no ground.
    /// </summary>
    [Fact]
    public void Agents_find_all_room_between_obstacles_and_none_inside()
    {
        using var game = new GameHost();
        for (var map = 0; map < 60; map++)
        {
            var crates = Enumerable.Range(0, Dice.Range(1, 60)).Select(_ => Crate.Any(onTiles: map % 3 == 0)).ToList();
            var surface = Meadow([.. crates.Select(crate => crate.Outline)]);
            for (var i = 0; i < 100; i++)
            {
                var place = new Vector2(Dice.Range(-1f, Size + 1f), Dice.Range(-1f, Size + 1f));
                var room = RoomAt(place);
                if (MathF.Abs(room) > 0.03f && (room < 0f || HasWayOut(place)))
                    Assert.Equal(room > 0f, Navigation.Sample(new Vector3(place.X, 0f, place.Y), within: 0.001f, out _));
            }

            surface.Object.Destroy();

            float RoomAt(Vector2 place)
            {
                var toRim = MathF.Min(MathF.Min(place.X, place.Y), Size - MathF.Max(place.X, place.Y));
                return crates.Append(null).Min(crate => crate?.RoomBeside(place) ?? toRim) - surface.AgentRadius;
            }

            bool HasWayOut(Vector2 place) => Enumerable.Range(0, 16).Select(i => Matrix3x2.CreateRotation(i * MathF.Tau / 16f))
                .Any(turn => Enumerable.Range(1, 20).All(step => RoomAt(place + Vector2.Transform(Vector2.UnitX * (step * 0.1f), turn)) > 0f));
        }
    }

    /// <summary>From and to any place, also one at a wall or on a corner, where agents often stand.</summary>
    [Fact]
    public void No_path_is_longer_than_the_shortest_or_leads_through_a_wall()
    {
        using var game = new GameHost();
        var path = new NavPath();
        for (var map = 0; map < 12; map++)
        {
            var surface = Meadow([.. Enumerable.Range(0, Dice.Range(1, 35)).Select(_ => Crate.Any(onTiles: map % 3 == 0).Outline)]);
            var ways = new ShortestWays(surface.Mesh!);
            for (var i = 0; i < 40; i++)
            {
                var (from, to) = (AnyPlace(), AnyPlace());
                Navigation.FindPath(from, to, path);
                if (path.Status == NavPathStatus.Partial)
                    continue; // on another island

                var shortest = ways.Measure(from.XZ(), to.XZ());
                Assert.True(MathF.Abs(path.Length - shortest) < 0.01f, $"map {map}: {path.Length} m from {from} to {to}, where {shortest} m are enough");
                var corner = path.Corners[^2];
                var back = path.Length - Vector3.Distance(corner, path.Corners[^1]);
                Navigation.FindPath(corner, from, path);
                Assert.True(MathF.Abs(path.Length - back) < 0.02f, $"map {map}: {path.Length} m from {corner} back to {from}, where {back} m are enough");
            }

            surface.Object.Destroy();
        }

        static Vector3 AnyPlace()
        {
            Navigation.Sample(new Vector3(Dice.Range(0f, Size), 0f, Dice.Range(0f, Size)), Size, out var nearest);
            return nearest.Position;
        }
    }

    [Fact]
    public void Who_runs_along_a_long_wall_is_never_sent_back()
    {
        using var game = new GameHost();
        new SceneObject("Meadow").Add(new NavSurface
        {
            Ground = [Box(60f, 60f, 90f, 90f)], // where a place is less exact than near zero
            Obstacles = [[new(64f, 64f), new(86f, 70.3f), new(86f, 91f), new(64f, 91f)]],
        });
        var (path, goal, last) = (new NavPath(), new Vector3(88f, 0f, 89f), float.PositiveInfinity);
        for (var place = new Vector3(62f, 0f, 80f); last > 1f; place = path.PlaceAfter(0.01f))
        {
            Navigation.FindPath(place, goal, path);
            Assert.InRange(path.Length, 0f, last + 0.01f);
            last = path.Length;
        }
    }

    [Fact]
    public void Nothing_lies_between_two_places_at_one_wall()
    {
        using var game = new GameHost();
        new SceneObject("Meadow").Add(new NavSurface
        {
            Ground = [Box(60f, 60f, 90f, 90f)],
            Obstacles = [[new(64f, 64f), new(86f, 70.3f), new(86f, 91f), new(64f, 91f)]],
        });
        for (var i = 0; i < 100; i++)
            Assert.False(Navigation.RayCast(AtWall(), AtWall(), out _));

        static Vector3 AtWall()
        {
            Navigation.Sample(Vector3.Lerp(new Vector3(65f, 0f, 64.5f), new Vector3(85f, 0f, 70.2f), Dice.Value), within: 2f, out var nearest);
            return nearest.Position;
        }
    }

    [Fact]
    public void A_hair_beside_a_corner_the_way_is_as_short()
    {
        using var game = new GameHost();
        var mesh = Meadow([.. Enumerable.Range(0, 30).Select(_ => Crate.Any(onTiles: false).Outline)]).Mesh!;
        var (path, goal) = (new NavPath(), mesh.OnGround(mesh.Corner(0)));
        for (var side = 0; side < mesh.TriangleCount * 3; side++)
        {
            var corner = mesh.OnGround(mesh.Corner(side));
            Navigation.FindPath(corner, goal, path);
            var length = path.Length;
            Navigation.FindPath(corner + new Vector3(Dice.Range(-2e-4f, 2e-4f), 0f, Dice.Range(-2e-4f, 2e-4f)), goal, path);
            Assert.Equal(length, path.Length, 0.01f);
        }
    }

    [Theory]
    [InlineData(10f, 25f, NavPathStatus.Complete, 20f)] // straight on
    [InlineData(20f, 5f, NavPathStatus.Complete, 24.2f)] // around the long wall
    [InlineData(25f, 25f, NavPathStatus.Partial, 0f)] // into the closed yard
    [InlineData(15.5f, 10f, NavPathStatus.Complete, 0f)] // into the wall itself: beside it is good enough
    [InlineData(10f, 50f, NavPathStatus.Partial, 24.6f)] // beyond the edge of the world
    public void A_path_leads_as_far_as_there_is_ground(float x, float z, NavPathStatus status, float length)
    {
        using var game = new GameHost();
        Meadow(Box(15f, 0f, 16f, 15f), Box(20f, 20f, 30f, 20.5f), Box(20f, 20f, 20.5f, 30f));
        var path = new NavPath();
        Assert.True(Navigation.FindPath(new Vector3(10f, 0f, 5f), new Vector3(x, 0f, z), path));
        Assert.Equal(status, path.Status);
        if (length > 0f)
            Assert.Equal(length, path.Length, 0.1f);
        for (var i = 1; i < path.Corners.Count; i++)
            Assert.True(!Navigation.RayCast(path.Corners[i - 1], path.Corners[i], out var end) || Vector3.Distance(end, path.Corners[i]) < 0.01f);

        Assert.False(Navigation.FindPath(new Vector3(-5f, 0f, 0f), Vector3.Zero, path));
        Assert.Equal((NavPathStatus.Invalid, 0f), (path.Status, path.Length));
    }

    [Fact]
    public void Areas_heights_and_barriers_count_and_removed_ground_is_gone()
    {
        using var game = new GameHost();
        const int swamp = 2;
        var surface = Meadow();
        surface.HeightAt = place => place.X * 0.5f;
        surface.Zones.Add(new NavZone(Box(10f, -5f, 20f, 35f), swamp)); // right across
        surface.Rebuild();
        Vector3 left = new(5f, 2.5f, 15f), middle = new(15f, 7.5f, 15f), right = new(25f, 12.5f, 15f);
        var path = new NavPath();

        Assert.True(Navigation.Sample(middle, 1f, out var point));
        Assert.Equal((swamp, 7.5f), (point.Area, point.Position.Y));
        Assert.True(Navigation.Sample(middle, 9f, out point, NavAreas.Walkable));
        Assert.Equal(NavAreas.Walkable, point.Area);
        Assert.False(Navigation.Sample(middle, 2f, out _, NavAreas.Walkable));
        Assert.False(Navigation.Sample(middle + Vector3.UnitY * 2f, 1f, out _)); // too high above
        Assert.True(Navigation.RayCast(left, right, out var border, NavAreas.Walkable));
        Assert.Equal(10f, border.X, 0.01f);
        Navigation.FindPath(left, right, path, NavAreas.Walkable);
        Assert.Equal(NavPathStatus.Partial, path.Status);
        Navigation.FindPath(left, right, path);
        Assert.Equal(NavPathStatus.Complete, path.Status);

        var gate = new SceneObject("Gate");
        gate.Transform.Position = middle;
        var barrier = gate.Add(new NavObstacle { Size = new Vector2(1f, 40f) });
        Navigation.FindPath(left, right, path);
        Assert.Equal(NavPathStatus.Partial, path.Status);
        barrier.Enabled = false;
        Navigation.FindPath(left, right, path);
        Assert.Equal(NavPathStatus.Complete, path.Status);

        surface.Enabled = false;
        Assert.False(Navigation.Sample(left, 100f, out _));
    }

    internal static NavSurface Meadow(params Vector2[][] obstacles) => new SceneObject("Meadow").Add(
        new NavSurface { Ground = [Box(0f, 0f, Size, Size)], Obstacles = [.. obstacles] });

    internal static Vector2[] Box(float left, float bottom, float right, float top) =>
        [new(left, bottom), new(right, bottom), new(right, top), new(left, top)];

    private sealed record Crate(Vector2 Center, Vector2 Half, float Degrees)
    {
        public Vector2[] Outline =>
            [Corner(-Half.X, -Half.Y), Corner(Half.X, -Half.Y), Corner(Half.X, Half.Y), Corner(-Half.X, Half.Y)];

        public static Crate Any(bool onTiles)
        {
            var center = new Vector2(Dice.Range(0f, Size), Dice.Range(0f, Size));
            return onTiles
                ? new Crate(new Vector2(MathF.Round(center.X), MathF.Round(center.Y)), new Vector2(0.5f), 0f)
                : new Crate(center, new Vector2(Dice.Range(0.2f, 2f), Dice.Range(0.2f, 2f)), Dice.Range(0f, 90f));
        }

        /// <summary>How much a box must grow on all sides to reach a place. Corners stay sharp, as those of the ground do.</summary>
        public float RoomBeside(Vector2 place)
        {
            var local = Vector2.Abs(Vector2.Transform(place - Center, Matrix3x2.CreateRotation(-Degrees * Angle.ToRadians))) - Half;
            return MathF.Max(local.X, local.Y);
        }

        private Vector2 Corner(float x, float y) =>
            Center + Vector2.Transform(new Vector2(x, y), Matrix3x2.CreateRotation(Degrees * Angle.ToRadians));
    }
}
