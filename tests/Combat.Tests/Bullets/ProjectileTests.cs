/*
 * Drives a rented dart through launch, hit, end and return, in a game whose clock the tests
 * advance by hand. xUnit builds the class anew for each test case, so host, dart and target start
 * fresh, and Dispose closes the host afterwards. A life runs from Launch to an end, waits about a
 * second and goes back to the pool; Prepare opens the next one, even before that second is over.
 * LeaseVersion tells the lives apart, so that hits carrying an old one are refused.
 */
using QV.Bullets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;

namespace QV.Tests.Bullets;

/// <summary>Projectiles between their launch and the way back to the pool, also when others interfere.</summary>
public class ProjectileTests : IDisposable
{
    private readonly GameHost _game = new();
    private readonly Dart _dart = Dart.Rent();
    private readonly Fighter _target = Fighter.New();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_flight_ends_once_lets_its_trail_fade_and_returns()
    {
        var (body, trail) = (_dart.Object.GetInChildren<Surface>(), _dart.Object.GetInChildren<Trail>());
        var ends = 0;
        _dart.OnBulletEnd += _ => ends++;
        // The dart covers 10 units per second: 0.5 s take it from x 0 to 5. The length of the
        // direction does not set the pace, since the unit vectors in the limit tests give the
        // same.
        _dart.Launch(new Vector3(0f, 1f, 0f), new Vector3(5f, 0f, 0f));
        _game.Run(0.5f);
        Assert.True(Vector3.Distance(new Vector3(5f, 1f, 0f), _dart.Transform.Position) < 0.01f);
        Assert.True(Vector3.Distance(Vector3.UnitX, _dart.Transform.Forward) < 0.01f);

        _dart.EndBullet();
        // The second end must add nothing: one call of the listener, one closing pair in the
        // diary.
        _dart.EndBullet();
        Assert.Equal((1, false, false, false), (ends, _dart.CanHit, body.Enabled, trail.IsEmitting));
        Assert.Equal(["+Dart", "can hit", "-Dart", "stops"], _dart.Diary);
        Assert.Throws<InvalidOperationException>(() => _dart.Launch(Vector3.Zero, Vector3.UnitZ));
        // The return comes about one second after the end: not yet at 0.9 s, done at 1.1 s.
        _game.Run(0.9f);
        Assert.False(_dart.IsReturned);
        _game.Run(0.2f);
        Assert.True(_dart.IsReturned);

        _dart.Prepare();
        Assert.Equal((true, true), (body.ActiveAndEnabled, trail.IsEmitting));
        _dart.Launch(Vector3.Zero, Vector3.Zero); // no direction: straight on
        _game.Run(0.1f);
        Assert.True(_dart.Transform.Position.X > 0.9f);
        Assert.Equal(1, ends); // listeners go with the flight
    }

    /// <summary>
    /// Each case looks 0.05 s before and after the expected end. At 10 units per second a
    /// MaxDistance of 8 falls due at 0.8 s, so a lifetime of 0.5 s wins unless EndOnLifetime is
    /// off. The fall starts at height 5, which puts the height limit of 4 at 0.1 s.
    /// </summary>
    [Theory]
    [InlineData("lifetime", 0.5f)]
    [InlineData("distance", 0.8f)]
    [InlineData("lifetime off", 0.8f)]
    [InlineData("age", 0.3f)]
    [InlineData("spawn", 0.2f)]
    [InlineData("height", 0.1f)]
    [InlineData("none", 9f)] // limits of 0 are no limits
    public void The_first_limit_that_is_reached_ends_it(string limit, float seconds)
    {
        _dart.DartData = limit switch
        {
            "lifetime" => new DartData { Lifetime = 0.5f, MaxDistance = 8f },
            "lifetime off" => new DartData { Lifetime = 0.5f, EndOnLifetime = false, MaxDistance = 8f },
            "distance" => new DartData { MaxDistance = 8f },
            _ => new DartData(),
        };
        ProjectileEndRule? rule = limit switch
        {
            "age" => new ProjectileEndRule(ProjectileEndRuleKind.FlightAge, 0.3f),
            "spawn" => new ProjectileEndRule(ProjectileEndRuleKind.DistanceFromSpawn, 2f),
            "height" => new ProjectileEndRule(ProjectileEndRuleKind.HeightAtOrBelow, 4f),
            _ => null,
        };
        // Two entries that must not end the flight go in with the rule under test: a null, and an
        // impact rule waiting for a hit that does not come.
        _dart.Rules.AddRange([null, new ProjectileEndRule(ProjectileEndRuleKind.HitCount, 1f, ProjectileEndPhase.Impact), rule]);

        _dart.Launch(new Vector3(0f, 5f, 0f), -Vector3.UnitY);
        _game.Run(seconds - 0.05f);
        Assert.True(_dart.IsLaunched);
        _game.Run(0.1f);
        Assert.Equal(limit == "none", _dart.IsLaunched);
    }

    [Fact]
    public void It_flies_on_through_what_it_pierces_and_claims_each_target_once()
    {
        _dart.Launch(Vector3.Zero, Vector3.UnitZ);
        var impacts = 0;
        _dart.OnBulletImpact += (_, _) => impacts++;
        Assert.True(_dart.TryClaimHit(_target, _dart.LeaseVersion));
        Assert.False(_dart.TryClaimHit(_target, _dart.LeaseVersion));

        _dart.Pierces = true;
        _dart.AddHitCount(_target);
        Assert.True(_dart.CanHit);
        // AddHitCount takes the same target again, unlike TryClaimHit: both calls count, and the
        // second ends the flight because piercing is off.
        _dart.Pierces = false;
        _dart.AddHitCount(_target);
        Assert.Equal((false, 2, 2), (_dart.CanHit, _dart.HitCount, impacts));

        Assert.False(_dart.AddHitCountForLease(_dart.LeaseVersion, _target));
        Assert.True(_dart.Acknowledge(_dart.LeaseVersion, _target)); // an explosion hits after the end
        // Acknowledge raised the count to 3 without calling the impact listeners.
        Assert.Equal((3, 2), (_dart.HitCount, impacts));
    }

    [Fact]
    public void Late_hits_of_an_earlier_life_do_nothing()
    {
        _dart.Launch(Vector3.Zero, Vector3.UnitZ);
        var old = _dart.LeaseVersion;
        _dart.EndBullet();
        _dart.Prepare();
        _dart.Launch(Vector3.Zero, Vector3.UnitZ);

        Assert.False(_dart.IsCurrentLease(old));
        Assert.False(_dart.TryClaimHit(_target, old));
        Assert.False(_dart.AddHitCountForLease(old, _target));
        Assert.False(_dart.Acknowledge(old, _target));
        _dart.HandleWorldCollision(Wall(layer: 4), old);
        Assert.Equal((true, 0), (_dart.CanHit, _dart.HitCount));
        _game.Run(1.5f);
        Assert.False(_dart.IsReturned); // nor does the return that the first end had planned
    }

    /// <summary>
    /// AddHitCount is still running when the listener or rule prepares and launches the dart. What
    /// remains of that call must leave the new flight alone: it can hit, has no hits yet and is the
    /// second flight.
    /// </summary>
    [Theory]
    [InlineData("end")]
    [InlineData("impact")]
    [InlineData("rule")]
    public void Whoever_hears_of_it_may_send_it_off_again(string moment)
    {
        void SendOff()
        {
            _dart.Prepare();
            _dart.Launch(Vector3.Zero, Vector3.UnitZ);
        }

        if (moment == "rule")
            _dart.Rules.Add(new ProjectileEndRule(ProjectileEndRuleKind.HitCount, 1f, ProjectileEndPhase.Impact, SendOff));
        _dart.Launch(Vector3.Zero, Vector3.UnitX);
        if (moment == "end")
            _dart.OnBulletEnd += _ => SendOff();
        else if (moment == "impact")
            _dart.OnBulletImpact += (_, _) => SendOff();
        _dart.AddHitCount(_target);

        Assert.Equal((true, 0, 2u), (_dart.CanHit, _dart.HitCount, _dart.FlightVersion));
        // 1.5 s outlast the wait for a return, so one left over from the first flight would show.
        _game.Run(1.5f);
        Assert.True(_dart.CanHit);
    }

    [Theory]
    [InlineData(4, false, true)]
    [InlineData(4, true, false)]
    [InlineData(5, false, false)]
    public void Only_solid_walls_stop_it(int layer, bool isTrigger, bool ends)
    {
        _dart.Launch(Vector3.Zero, Vector3.UnitZ);
        var wall = Wall(layer);
        wall.IsTrigger = isTrigger;
        _dart.HandleWorldCollision(wall, _dart.LeaseVersion);
        Assert.Equal(ends, !_dart.IsLaunched);
    }

    [Fact]
    public void Without_data_it_is_filed_under_the_name_of_its_object()
    {
        // The clone suffix and the trailing space are both cut off, so "Shard(Clone) " becomes
        // "Shard".
        var shard = Dart.Rent("Shard(Clone) ");
        shard.DartData = null;
        shard.Launch(Vector3.Zero, Vector3.UnitZ);
        Assert.Equal("+Shard", shard.Diary[0]);
    }

    private static BoxCollider Wall(int layer) => new SceneObject("Wall") { Layer = layer }.Add(new BoxCollider());
}
