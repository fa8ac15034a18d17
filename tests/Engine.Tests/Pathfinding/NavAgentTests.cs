using Velmoor.Engine.Pathfinding;

namespace Velmoor.Engine.Tests.Pathfinding;

public class NavAgentTests
{
    [Fact]
    public void An_agent_walks_around_walls_at_full_speed_and_stops_in_time()
    {
        using var game = new GameHost();
        NavigationTests.Meadow(NavigationTests.Box(15f, 0f, 16f, 15f));
        var agent = At(10f, 5f);
        agent.StoppingDistance = 2f;
        agent.Speed = 5f;
        agent.Destination = new Vector3(20f, 0f, 5f);
        var length = agent.RemainingDistance;
        game.Run(1f);
        Assert.Equal(length - 5f, agent.RemainingDistance, 0.1f);
        Assert.Equal(5f, agent.Velocity.Length(), 0.01f);

        agent.IsStopped = true;
        game.Run(1f);
        Assert.Equal(length - 5f, agent.RemainingDistance, 0.1f);
        agent.IsStopped = false;
        game.Run(length / 5f);
        Assert.Equal((2f, Vector3.Zero), (MathF.Round(agent.RemainingDistance, 2), agent.Velocity));
        Assert.Equal(2f, Vector3.Distance(agent.Transform.Position, agent.Destination), 0.01f);
    }

    [Fact]
    public void An_agent_finds_another_way_when_a_barrier_appears_or_it_is_carried_off()
    {
        using var game = new GameHost();
        NavigationTests.Meadow(NavigationTests.Box(15f, 2f, 16f, 28f)); // two ways around
        var agent = At(10f, 14f);
        var goal = new Vector3(20f, 0f, 14f);
        agent.Destination = goal;
        game.Run(1f);
        Assert.True(agent.Transform.Position.Z < 13f);

        var gate = new SceneObject("Gate");
        gate.Transform.Position = new Vector3(15.5f, 0f, 1f);
        gate.Add(new NavObstacle { Size = new Vector2(1f, 3f) });
        game.Run(1f);
        Assert.True(agent.Velocity.Z > 0f);

        agent.Transform.Position = new Vector3(20f, 0f, 29f); // whoever moves the transform moves the agent
        game.RunUntil(() => agent.RemainingDistance < 0.1f, withinSeconds: 6f);
        Assert.Equal(0f, Vector3.Distance(goal, agent.Transform.Position), 0.1f);
    }

    [Fact]
    public void Whoever_stands_where_a_barrier_appears_is_put_beside_it_and_walks_on()
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var agent = At(10f, 14f);
        agent.Destination = new Vector3(20f, 0f, 14f);
        var crate = new SceneObject("Crate");
        crate.Transform.Position = agent.Transform.Position;
        crate.Add(new NavObstacle { Size = new Vector2(3f) });
        game.Step();
        Assert.Equal(1.9f, Vector3.Distance(crate.Transform.Position, agent.Transform.Position), 0.1f);
        game.RunUntil(() => agent.RemainingDistance < 0.1f, withinSeconds: 5f);
        Assert.Equal(20f, agent.Transform.Position.X, 0.1f);
    }

    [Fact]
    public void Moves_slide_along_borders_and_a_switched_off_agent_frees_its_transform()
    {
        using var game = new GameHost();
        var ground = NavigationTests.Meadow(NavigationTests.Box(15f, 0f, 16f, 30f));
        var agent = At(10f, 5f);
        agent.Move(new Vector3(20f, 0f, 10f)); // far beyond the wall
        Assert.Equal(14.6f, agent.Transform.Position.X, 0.02f);
        Assert.Equal(15f, agent.Transform.Position.Z, 0.02f);

        agent.Destination = new Vector3(5f, 0f, 5f);
        agent.Enabled = false;
        agent.Transform.Position = new Vector3(15.5f, 3f, 15f);
        game.Run(0.1f);
        Assert.Equal((new Vector3(15.5f, 3f, 15f), false, false), (agent.Transform.Position, agent.IsOnMesh, agent.HasPath));
        agent.Enabled = true;
        Assert.False(agent.IsOnMesh); // too high above it
        Assert.True(agent.Warp(new Vector3(15.7f, 0f, 15f)));
        Assert.Equal(16.4f, agent.Transform.Position.X, 0.02f);
        Assert.False(agent.Warp(new Vector3(100f, 0f, 0f)));

        ground.Object.Destroy();
        Assert.False(agent.IsOnMesh);
    }

    [Fact]
    public void Whoever_sets_the_velocity_drives_the_agent()
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var agent = At(10f, 10f);
        agent.Destination = new Vector3(20f, 0f, 10f);
        game.Step();
        var start = agent.Transform.Position.X;
        for (var frame = 0; frame < 30; frame++)
        {
            agent.Velocity += new Vector3(-40f, 0f, 0f) * Time.Delta;
            agent.Move(agent.Velocity * Time.Delta);
            game.Step();
        }

        Assert.Equal(3.5f - 20f, agent.Velocity.X, 0.01f);
        Assert.True(agent.Transform.Position.X < start - 2f);
        game.Run(0.1f);
        Assert.Equal(3.5f, agent.Velocity.X, 0.01f); // on its way again
    }

    [Fact]
    public void Agents_pass_each_other_and_the_important_one_walks_straight()
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var boss = At(5f, 15f);
        boss.AvoidancePriority = 0;
        boss.Destination = new Vector3(25f, 0f, 15f);
        var others = Enumerable.Range(0, 6).Select(i => At(12f + i * 2f, 14.4f + i % 3 * 0.6f)).ToList();
        foreach (var other in others)
            other.Destination = new Vector3(5f, 0f, 15f);

        var closest = float.PositiveInfinity;
        for (var frame = 0; frame < 300; frame++)
        {
            game.Step();
            Assert.Equal(15f, boss.Transform.Position.Z, 0.001f);
            closest = others.Min(other => MathF.Min(closest, Vector3.Distance(other.Transform.Position, boss.Transform.Position)));
        }

        Assert.True(closest > 0.6f, $"came as close as {closest} m");
        Assert.All(others, other => Assert.True(other.Transform.Position.X < 10f));
    }

    [Theory]
    [InlineData(15f)]
    [InlineData(0f)] // at the border
    public void Whoever_avoids_nobody_stops_nobody(float z)
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var (foe, pet) = (At(5f, z), At(8f, z));
        (pet.AvoidsOthers, pet.Radius) = (false, 0.25f);
        game.Step();
        foe.Destination = new Vector3(12f, 0f, foe.Transform.Position.Z);
        game.RunUntil(() => foe.RemainingDistance < 0.1f, withinSeconds: 5f);
    }

    [Theory]
    [InlineData(15f, 15f, 15f, 16f)]
    [InlineData(15f, 0f, 15f, 1f)] // at a wall
    [InlineData(0f, 0f, 1f, 1f)] // in a corner
    public void Nobody_stands_in_a_solid_one(float x, float z, float solidX, float solidZ)
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var (hero, boss) = (At(x, z), At(solidX, solidZ));
        (hero.MakesRoom, hero.AvoidancePriority, boss.IsSolid, boss.Radius) = (true, 0, true, 1.3f);
        game.Run(0.5f);
        Assert.InRange(Vector3.Distance(hero.Transform.Position, boss.Transform.Position), 1.3f, 1.5f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Ten_get_through_a_narrow_gap_and_nobody_locks_another(int seed)
    {
        using var game = new GameHost(new GameOptions { Seed = seed });
        NavigationTests.Meadow(NavigationTests.Box(15f, 0f, 16f, 14.25f), NavigationTests.Box(15f, 15.75f, 16f, 30f));
        var agents = Enumerable.Range(0, 10).Select(_ => At(Dice.Range(8f, 13f), Dice.Range(11f, 19f))).ToList();
        agents.AddRange([At(5f, 25f), At(5.8f, 25f)]); // they touch, and each is straight in the other's way
        for (var i = 0; i < 10; i++)
            agents[i].Destination = new Vector3(25f, 0f, 5f + 2f * i);
        (agents[10].Destination, agents[11].Destination) = (new Vector3(10f, 0f, 25f), new Vector3(1f, 0f, 25f));

        game.RunUntil(() => agents.All(agent => agent.RemainingDistance < 0.1f), withinSeconds: 15f);
    }

    [Theory]
    [InlineData(1.4f, 1)]
    [InlineData(1.8f, 6)]
    [InlineData(3f, 15)]
    public void People_who_meet_in_a_lane_get_past_and_never_stand_in_each_other(float width, int perSide)
    {
        using var game = new GameHost();
        NavigationTests.Meadow(NavigationTests.Box(12f, 0f, 18f, 15f - width / 2f), NavigationTests.Box(12f, 15f + width / 2f, 18f, 30f));
        var people = new List<NavAgent>();
        for (var i = 0; i < perSide; i++)
        {
            people.AddRange([At(9f - i / 3, 14f + i % 3), At(21f + i / 3, 14f + i % 3)]);
            (people[^2].Destination, people[^1].Destination) = (new Vector3(27f, 0f, 1f + 2f * i), new Vector3(3f, 0f, 1f + 2f * i));
        }

        var closest = float.PositiveInfinity;
        game.RunUntil(() =>
        {
            closest = MathF.Min(closest, ClosestPair(people));
            return people.All(one => one.RemainingDistance < 0.1f);
        }, withinSeconds: 15f);
        Assert.True(closest > 0.3f, $"two were {closest} m apart");
    }

    [Fact]
    public void A_pack_around_its_prey_neither_jitters_nor_stands_in_each_other()
    {
        using var game = new GameHost();
        NavigationTests.Meadow();
        var pack = Enumerable.Range(0, 20).Select(i => At(3f + i % 5 * 1.2f, 12f + i / 5 * 1.3f)).ToList();
        foreach (var wolf in pack)
            (wolf.StoppingDistance, wolf.Destination) = (1.5f, new Vector3(15f, 0f, 15f));
        game.Run(8f);

        var reversals = 0;
        for (var frame = 0; frame < 120; frame++)
        {
            var before = pack.ConvertAll(wolf => wolf.Velocity);
            game.Step();
            reversals += pack.Where((wolf, i) => Vector3.Dot(wolf.Velocity, before[i]) < 0f).Count();
        }

        var closest = ClosestPair(pack);
        Assert.True(reversals < 20 && closest > 0.5f, $"{reversals} reversals in two seconds, two are {closest} m apart");
    }

    private static float ClosestPair(List<NavAgent> agents) =>
        agents.Min(one => agents.Where(other => other != one).Min(other => Vector3.Distance(one.Transform.Position, other.Transform.Position)));

    private static NavAgent At(float x, float z)
    {
        var walker = new SceneObject("Walker");
        walker.Transform.Position = new Vector3(x, 0f, z);
        return walker.Add(new NavAgent());
    }
}
