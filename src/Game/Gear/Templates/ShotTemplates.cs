/*
 * Defines the projectiles of bows, staffs and pets as named templates. A launcher asks for one by
 * its constant, and the same constant stands in the attribute above the method that builds it, so
 * the two can't drift apart. Arrows, sparks and bolts share the homing flight of AddHomingShot and
 * differ in speed, look and what a hit sets off. The pumpkin flies in an arc instead and does its
 * harm where it ends.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Gear.Weapons;

namespace Velmoor.Game.Gear.Templates;

/// <summary>What weapons and pets send flying.</summary>
internal static class ShotTemplates
{
    public const string Arrow = "GearShots/Arrow";
    public const string PetSpark = "GearShots/PetSpark";
    public const string Pumpkin = "GearShots/Pumpkin";

    private const string ArcaneBolt = "GearShots/ArcaneBolt";
    private const string FireBolt = "GearShots/FireBolt";
    private const string IceBolt = "GearShots/IceBolt";

    /// <summary>
    /// Creates a new object at each read, so launchers don't share settings and one can be changed
    /// without the others.
    /// </summary>
    public static BulletLauncherData OneShot => new() { AimMode = KivBulletAimMode.OwnerTarget, FireInterval = 0f };

    /// <summary>
    /// A staff that isn't named gets the arcane bolt, so a new staff works without an entry here.
    /// </summary>
    public static string BoltOf(string staff) => staff switch
    {
        "CandleStaff" => FireBolt,
        "LongIcicle" or "BrokenUmbrella" => IceBolt,
        _ => ArcaneBolt,
    };

    [Template(Arrow)]
    private static void BuildArrow(SceneObject root)
    {
        // The shot comes back with an empty VisualRoot for the caller to fill, which is why the
        // null check is waived below.
        var (arrow, hit) = AddHomingShot(root, "Weapon_Bow", speed: 22f);
        arrow.VisualRoot!.Object.Add(new Model { Recipe = "HeroArrow", KeepsColours = true });
        arrow.VisualRoot.Object.Add(new Trail { Seconds = 0.12f, Width = 0.1f, Color = Color.Hex(0xFFF6E0, 170), Adds = 0.4f });
        // Wired to the hit, so the chance to pierce is rolled for each target struck and not once
        // at launch.
        hit.AttackHitEvents.Wire(arrow.RollPierceChance);
    }

    [Template(ArcaneBolt)]
    private static void BuildArcaneBolt(SceneObject root) => BuildBolt(root, "Weapon_Staff", Color.Hex(0xC77DFF));

    [Template(FireBolt)]
    private static void BuildFireBolt(SceneObject root) => BuildBolt(root, "Weapon_FireStaff", Color.Hex(0xFF8A2A));

    [Template(IceBolt)]
    private static void BuildIceBolt(SceneObject root) => BuildBolt(root, "Weapon_IceStaff", Color.Hex(0x6FD6FF));

    [Template(PetSpark)]
    private static void BuildPetSpark(SceneObject root)
    {
        var (spark, hit) = AddHomingShot(root, "Pet_Spark", speed: 16f);
        new AttackLook(LookFamily.Bolt, Color.Hex(0xFFE45A), Size: 0.6f).AddTo(spark.VisualRoot!.Object);
        hit.AttackHitEvents.Wire(spark.RollPierceChance);
    }

    [Template(Pumpkin)]
    private static void BuildPumpkin(SceneObject root)
    {
        var look = root.AddChild("Look", new Model { Recipe = "PumpkinBomb", KeepsColours = true });
        // Both parts of each vector are equal, so height and distance come out the same for every
        // throw.
        var bomb = root.Add(new BulletParabola
        {
            VisualRoot = look.Transform,
            TravelTime = 0.65f,
            ParabolaHeight = new Vector2(4f),
            Distance = new Vector2(3f),
        });
        // The flight itself has no collider or attack. The blast, with a radius of 2.5, is the one
        // source of damage and is set off by the end of the flight.
        bomb.EndEvents.Wire(root.AddChild("Blast", new AttackAOE { SourceKey = "Pet_Pumpkin", SphereRadius = 2.5f }).InitAttack);
        bomb.EndEvents.Wire(root.Add(new Burst { Effect = "Gear/PumpkinBlast", Sound = "hits/Burst" }).Play);
    }

    /// <summary>It ends on the first touch, before that becomes a hit: the splash alone hurts, so nobody is hit twice.</summary>
    private static void BuildBolt(SceneObject root, string attackKey, Color color)
    {
        var (bolt, touch) = AddHomingShot(root, attackKey, speed: 13f);
        new AttackLook(LookFamily.Bolt, color, Size: 0.85f).AddTo(bolt.VisualRoot!.Object);
        // Touch and splash use the same attack key, so one row of attack data serves both. The
        // splash starts first and the bolt is ended by the last of the three wirings.
        touch.OnAttackHitEvent.Wire(root.AddChild("Splash", new AttackAOE { SourceKey = attackKey, SphereRadius = 1.2f }).InitAttack);
        touch.OnAttackHitEvent.Wire(root.Add(new Burst { Effect = "Gear/BoltSplash" }).Play);
        touch.OnAttackHitEvent.Wire(bolt.EndBullet);
    }

    /// <summary>
    /// Returns the flight and its attack together, since callers wire events of the one to methods
    /// of the other.
    /// </summary>
    private static (Bullet Shot, Attack Hit) AddHomingShot(SceneObject root, string attackKey, float speed)
    {
        // Either end condition is enough. At their starting speeds an arrow covers the 11 units in
        // 0.5 seconds, a spark in about 0.7 and a bolt in about 0.85, so distance normally decides
        // and the 2 seconds catch a shot that makes no headway.
        var shot = root.Add(new BulletProjectile
        {
            VisualRoot = root.AddChild("Look").Transform,
            InitSpeed = speed,
            ChaseTarget = true,
            ChaseRate = 8f,
            ChaseTargetYOffset = 0.9f,
            PreventTargetOrbit = true,
            EndConditions = [new EndConditions(EndCondition.DistanceTraveled, 11f), new EndConditions(EndCondition.LifeTime, 2f)],
        });
        // A trigger reports overlaps without pushing what it touches; the attack added next acts
        // on such an overlap.
        root.Add(new SphereCollider { Radius = 0.3f, IsTrigger = true });
        return (shot, root.Add(new AttackOnOverlapBegin { SourceKey = attackKey }));
    }
}
