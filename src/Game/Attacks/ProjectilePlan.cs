using System.Collections.Concurrent;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks;

public enum FlightKind
{
    /// <summary>Flies straight, and hits whom it touches.</summary>
    Shot,

    /// <summary>Flies in an arc to where its target stood, and hits all around where it lands.</summary>
    Lob,

    /// <summary>Falls from the sky onto the spot at which it is launched, and hits all around it.</summary>
    Rain,

    /// <summary>Lies where it is launched, and hurts those inside at each tick of its attack row.</summary>
    Field,
}

/// <summary>A whole projectile in a few values, from code or from a design file: its flight, its attack and its look.</summary>
/// <example>
/// <code>
/// launcher.BulletTemplate = new ProjectilePlan(FlightKind.Lob, "OrcKettler_Kettle", new(LookFamily.Thrown, copper, Prop: "ThrownKettle"))
///     { Radius = 1.6f }.Template;
/// </code>
/// </example>
/// <param name="Attack">The key of its row in AttackData.</param>
public sealed record ProjectilePlan(FlightKind Flight, string Attack, AttackLook Look)
{
    private const float ArcHeight = 7f;
    private const float RainHeight = 9f;

    [SharedByAllGames] private static readonly ConcurrentDictionary<ProjectilePlan, Template> Templates = new();

    /// <summary>Multiplies the damage.</summary>
    public float Multiplier { get; init; } = 1f;

    /// <summary>Metres around it in which it hurts. A field's look gets this size.</summary>
    public float Radius { get; init; } = 0.35f;

    /// <summary>How much less far it hurts than it shows. With half the width of a victim, it hurts those whose middle is inside.</summary>
    public float Margin { get; init; }

    /// <summary>What each hit leaves on its victim.</summary>
    public string Status { get; init; } = "";

    /// <summary>Each hit drags its victim to the attacker.</summary>
    public bool Pulls { get; init; }

    /// <summary>Of a shot, in metres a second.</summary>
    public float Speed { get; init; } = 10f;

    /// <summary>How far a shot flies, and a lob that has no target.</summary>
    public float Range { get; init; } = 12f;

    /// <summary>How long a lob or a fall takes, or a field lasts.</summary>
    public float Seconds { get; init; } = 0.9f;

    /// <summary>A shot goes through everybody.</summary>
    public bool Pierces { get; init; }

    /// <summary>A shot curves after its target.</summary>
    public bool Homes { get; init; }

    /// <summary>A shot shows on the ground how far it will fly.</summary>
    public bool ShowsWay { get; init; }

    /// <summary>A lob or a fall shows on the ground where it will land. Switch it off for the hero's own.</summary>
    public bool Warns { get; init; } = true;

    public string LandingSound { get; init; } = "hits/Stone";

    /// <summary>What a lob or a fall leaves behind.</summary>
    public ProjectilePlan? Leaves { get; init; }

    /// <summary>Equal plans share it, and so their pool.</summary>
    public Template Template => Templates.GetOrAdd(this, static plan => new Template($"{plan.Flight}/{plan.Attack}", root => plan.Build(root)));

    /// <summary>For a template of your own that adds to it: gives the attack, whose hit event can carry a status.</summary>
    public Attack Build(SceneObject root)
    {
        var look = (Flight == FlightKind.Field ? Look with { Size = Radius } : Look).AddTo(root).Transform;
        var attack = Flight switch
        {
            FlightKind.Shot => BuildShot(root, look),
            FlightKind.Lob => AddLanding(root, BuildLob(root, look)),
            FlightKind.Rain => AddLanding(root, BuildRain(root, look)),
            _ => BuildField(root, look),
        };
        attack.SourceKey = Attack;
        attack.AttackMultiplier = Multiplier;
        attack.AddAftereffects(Status, Pulls);
        return attack;
    }

    private static Transform AddShadow(SceneObject root) =>
        root.AddChild("Shadow", new GroundMark { Form = MarkForm.Spot, Color = Color.Hex(0x1A1428, 150), Radius = 0.6f, SortingOrder = 1 }).Transform;

    private Attack BuildShot(SceneObject root, Transform look)
    {
        var bullet = root.Add(new BulletProjectile
        {
            VisualRoot = look,
            InitSpeed = Speed,
            AllowPenetration = Pierces,
            ChaseTarget = Homes,
            ChaseRate = 6f,
            ChaseTargetYOffset = 0.9f,
            PreventTargetOrbit = true,
            EndConditions = [new(EndCondition.DistanceTraveled, Range), new(EndCondition.LifeTime, 2f * Range / Speed)],
        });
        if (ShowsWay)
            WayAhead.Add(look.Object, bullet, Radius);
        var attack = AddTrigger(root).Add<AttackOnOverlapBegin>();
        attack.AttackHitEvents.Wire(bullet.RollPierceChance);
        return attack;
    }

    private BulletParabola BuildLob(SceneObject root, Transform look) => root.Add(new BulletParabola
    {
        VisualRoot = look,
        Shadow = AddShadow(root),
        TravelTime = Seconds,
        ParabolaHeight = new Vector2(ArcHeight * Seconds),
        Distance = new Vector2(Range),
        FollowsTarget = false,
    });

    private BulletRaindown BuildRain(SceneObject root, Transform look)
    {
        var shadow = AddShadow(root);
        look.LocalAngles = new Vector3(90f, 0f, 0f); // point first
        return root.Add(new BulletRaindown
        {
            VisualRoot = look,
            Shadow = shadow,
            ShadowRoot = shadow,
            LaunchHeight = RainHeight,
            InitSpeed = RainHeight / Seconds,
            EndConditions = [new(EndCondition.HitGround)],
        });
    }

    private Attack BuildField(SceneObject root, Transform look)
    {
        root.Add(new Bullet { VisualRoot = look, EndConditions = [new(EndCondition.LifeTime, Seconds)] });
        return AddTrigger(root).Add<AttackDamageOverTime>();
    }

    private SceneObject AddTrigger(SceneObject root)
    {
        var trigger = root.AddChild("Hit", new SphereCollider { Radius = Radius - Margin, IsTrigger = true });
        root.Get<Bullet>().HitBox = trigger;
        return trigger.Object;
    }

    private AttackAOE AddLanding(SceneObject root, Bullet bullet)
    {
        var landing = root.Add(new Landing
        {
            Bullet = bullet,
            Blow = root.Add(new AttackAOE { SphereRadius = Radius - Margin }),
            Effect = new AttackLook(LookFamily.ShockRing, Look.Colour, Radius).Effect,
            Sound = LandingSound,
            Warning = Warns ? DynamicAttackIndicataor_Sphere.Add(root, Radius) : null,
            Leaves = Leaves?.Template,
        });
        bullet.EndEvents.Wire(landing.Land);
        return landing.Blow;
    }
}
