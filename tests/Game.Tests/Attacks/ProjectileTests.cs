using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Attacks;

public sealed class ProjectileTests : IDisposable
{
    private static readonly ProjectilePlan Shot = new(FlightKind.Shot, "Wolf_Bite", new(LookFamily.Arrow, Color.White));

    private readonly GameHost _game = new();

    public ProjectileTests() => Arena.Open();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("", 0)]
    [InlineData("PierceChance=100", 100)]
    public void A_shot_stops_in_its_first_victim_unless_it_pierces_and_is_as_new_when_it_flies_again(string stats, int damageToSecond)
    {
        var (striker, first, second) = (Striker.Enter(stats), Striker.AddVictim(0f, 3f), Striker.AddVictim(0f, 7f));

        var arrow = Launch(Shot.Template, striker);
        _game.Run(2.5f);
        Assert.Same(arrow, Launch(Shot.Template, striker));
        _game.Run(2.5f);

        Assert.Equal((200, 2 * damageToSecond), (Striker.DamageTo(first), Striker.DamageTo(second)));
        Assert.False(arrow.Object.Active);
    }

    [Theory]
    [InlineData(FlightKind.Lob)]
    [InlineData(FlightKind.Rain)]
    public void What_lands_hurts_where_its_warning_lay_and_spares_who_has_left(FlightKind flight)
    {
        var (striker, leaves, stays) = (Striker.Enter(), Striker.AddVictim(0f, 6f), Striker.AddVictim(1.2f, 6f));
        striker.SetTarget(leaves);
        var plan = Shot with { Flight = flight, Radius = 1.5f };
        var bullet = PoolingSystem.LaunchBullet(plan.Template, flight == FlightKind.Lob ? Vector3.UnitY : leaves.Transform.Position, Quaternion.Identity, striker);

        _game.Run(0.45f);
        leaves.WarpTo(new Vector3(-4f, 0f, 6f));
        _game.Step();
        var warning = bullet.FindInChildren<DynamicAttackIndicataor_Sphere>()!;
        Assert.True(Vector3.Distance(new Vector3(0f, 0f, 6f), warning.Transform.Position) < 0.05f);
        Assert.InRange(warning.Fill, 0.4f, 0.6f);
        _game.Run(0.6f);

        Assert.Equal((0, 100), (Striker.DamageTo(leaves), Striker.DamageTo(stays)));
        Assert.False(warning.Object.Active);
    }

    [Fact]
    public void A_parried_shot_changes_sides_and_flies_back_faster()
    {
        var (striker, wolf) = (Striker.Enter(), Striker.AddVictim(0f, 6f));
        var arrow = Launch(Shot.Template, striker);
        _game.Run(0.3f);

        arrow.OnParried(wolf);

        Assert.Same(wolf, arrow.Owner);
        Assert.Equal(15f, arrow.Speed);
        Assert.Equal(-1f, arrow.Transform.Forward.Z, 0.01f);
    }

    [Theory]
    [InlineData("return")]
    [InlineData("orbit")]
    [InlineData("zigzag")]
    [InlineData("chaser")]
    [InlineData("thrown")]
    public void Every_flight_ends_also_when_its_owner_and_its_target_vanish(string kind)
    {
        var (striker, wolf) = (Striker.Enter(), Striker.AddVictim(5f, 5f));
        striker.SetTarget(wolf);
        var bullet = Launch(new Template(kind, root => root.Add<Bullet>(kind switch
        {
            "return" => new BulletReturn { ReturnToOwner = true },
            "orbit" => new BulletOrbit { OrbitAroundOwner = true, EndConditions = [new(EndCondition.DistanceTraveled, 2f)] },
            "zigzag" => new BulletZigZag { AttackRange = 8f, EndConditions = [new(EndCondition.AttackRange)] },
            "chaser" => new BulletChaser { RotationSpeed = 5f, EndConditions = [new(EndCondition.LifeTime, 2f)] },
            _ => new Bullet_ThrownWeapon(),
        })), striker);
        var ends = 0;
        bullet.EndEvents.Add(() => ends++);

        _game.Run(0.5f);
        Assert.True(bullet.IsActive && bullet.Transform.Position != Vector3.UnitY);
        striker.Object.Destroy();
        wolf.Object.Destroy();
        _game.Run(4f);

        Assert.Equal((1, false), (ends, bullet.Object.Active));
    }

    [Theory]
    [InlineData(false, 3, 60f, 1, "-30 -10 10")]
    [InlineData(false, 4, 200f, 1, "0 90 180 -90")]
    [InlineData(false, 1, 0f, 0, "0")] // a pattern fires one wave at least
    [InlineData(true, 3, 30f, 2, "75 85 95 75 85 95")] // a foe's fan, at a target on its right
    [InlineData(true, 2, 30f, 0, "")]
    public void Launchers_lay_their_shots_out(bool isFoe, int count, float arc, int waves, string yaws)
    {
        var data = new BulletLauncherData { BulletCount = (count, count), ArcAngle = arc, LaunchCount = waves };
        var launcher = Striker.Enter().Arm<BulletLauncher>(isFoe ? new BulletLauncherProjectile() : new BulletLauncherScatter());
        (launcher.BulletLauncherData, launcher.BulletTemplate) = (data, Shot.Template);
        if (isFoe)
        {
            var wolf = Striker.AddVictim(0f, 20f);
            wolf.SetTarget(Striker.AddVictim(9f, 20f));
            wolf.Enabled = false; // keeps its target and its place
            launcher.SetOwner(wolf);
        }

        var seen = new List<int>();
        launcher.OnBulletLaunched += bullet => seen.Add(((int)MathF.Round(bullet.Transform.Angles.Y) + 179) % 360 - 179);
        launcher.Execute();
        _game.Run(1.5f);

        Assert.Equal(yaws, string.Join(' ', seen));
    }

    [Fact]
    public void Volleys_of_one_launcher_run_side_by_side_and_a_cancelled_one_is_whole_when_it_is_used_again()
    {
        var launcher = Striker.Enter().Arm(new BulletLauncherScatter
        {
            BulletTemplate = Shot.Template,
            BulletLauncherData = new() { BulletCount = (3, 3), FireInterval = 0.5f },
        });
        var shots = 0;
        launcher.OnBulletLaunched += _ => shots++;

        launcher.Execute();
        launcher.Execute();
        _game.Run(0.7f);
        launcher.CancelLaunch();
        _game.Run(2f);
        Assert.Equal(2 * 2, shots);

        launcher.Execute();
        _game.Run(2f);
        Assert.Equal(2 * 2 + 3, shots);
    }

    [Fact]
    public void A_previewed_volley_begins_exactly_at_its_moved_points()
    {
        var launcher = Striker.Enter().Arm(new BulletLauncherScatter
        {
            BulletTemplate = Shot.Template,
            BulletLauncherData = new() { FirePointType = SpawnPointType.Target, LaunchCount = 2, BulletCount = (3, 3), SpawnPointRadiusOffset = new(1f, 3f) },
        });
        var begun = new List<Vector3>();
        launcher.OnBulletLaunched += bullet => begun.Add(bullet.Transform.Position);

        Assert.True(launcher.PrepareTargetPreview(Vector3.Zero));
        launcher.MoveTargetPreview(new Vector3(20f, 0f, 0f));
        var shown = launcher.TargetPreviewPoints.Select(point => point.SpawnPosition).ToList();
        launcher.Execute();
        _game.Run(1f);

        Assert.Equal(6, shown.Count(point => point.X > 16f));
        Assert.Equal(shown, begun);
    }

    private static Bullet Launch(Template template, GameActor owner) => PoolingSystem.LaunchBullet(template, Vector3.UnitY, Quaternion.Identity, owner);
}
