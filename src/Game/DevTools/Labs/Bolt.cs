/*
 * A pooled projectile that flies straight and strikes duellists near it. Shoot rents one, ties it
 * to the shooter and launches it; from then on OnFrameUpdate feeds time to Tick, ProcessBullet
 * moves the shot and OnStepCompleted looks for hurt boxes. BoltData holds speed and end
 * conditions, and Build makes the template that the pool copies. The bolt is its own attack
 * binding, whose methods are empty because Shoot and OnStepCompleted do that work.
 */
using QV.Bullets;
using QV.Pooling;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>A glowing shot that hits whoever it touches, once.</summary>
public sealed class Bolt : ProjectileBase<Bolt, Duellist, BoltData>, IProjectileAttackBinding<Duellist>
{
    private const float Reach = 0.3f;

    private static readonly int HurtBoxes = Layers.Mask("HurtBox");

    /// <summary>
    /// Reused at each step to spare an allocation. Entries from the returned count onwards are left
    /// over from earlier steps and must not be read.
    /// </summary>
    private readonly Collider[] _touched = new Collider[4];

    public override BoltData Data { get; } = new();

    /// <summary>
    /// Relies on Build adding Body as the first child; another child before it would become the
    /// root instead.
    /// </summary>
    protected override Transform Root => Object.Children[0].Transform;
    protected override float EndDelay => 0.4f;
    protected override ProjectileWallResponse WallResponse => ProjectileWallResponse.End;
    protected override int WallLayers => Layers.Mask("Wall");

    public static void Shoot(Duellist shooter, Vector3 from, Quaternion aim)
    {
        // Rented inactive, so that the state of its last flight is reset and the owner is set
        // before it wakes. Launch comes last, when the bolt is active.
        var bolt = PoolingSystem.Instance!.GetObjectFromPoolAtPosition<Bolt>(Template.Named("combat-lab/Bolt"), childOfPoolingSystem: true, from, aim, activate: false)!;
        bolt.ResetForRent();
        bolt.SetOwner(shooter);
        bolt.InitializeLaunchContext(shooter);
        bolt.Object.Active = true;
        // Turns the forward axis by the aim to get the direction of flight.
        bolt.Launch(from, Vector3.Transform(Vector3.UnitZ, aim));
    }

    public void Reset() { }
    public void AssignContext(Duellist? owner, float? damage, Vector3? target) { }
    /// <summary>
    /// Answers the binding without doing anything; Shoot calls the overload that takes a position
    /// and a direction.
    /// </summary>
    public void Launch() { }
    public void Stop() { }

    protected override void OnFrameUpdate() => Tick(Time.Delta);
    /// <summary>
    /// At speed 7 a step of 0.02 seconds moves it 0.14.
    /// </summary>
    protected override void ProcessBullet() => MoveTo(GetCurrentPosition() + MoveDirection * (Data.Speed * StepDeltaTime));

    protected override void OnStepCompleted()
    {
        // Read once before the loop, so that claim and count name the same rental even if a hit
        // ends the bolt and changes its version.
        var lease = LeaseVersion;
        var count = Physics.OverlapSphere(GetCurrentPosition(), Reach, _touched, HurtBoxes);
        for (var i = 0; i < count; i++)
        {
            // The claim comes last, so boxes without a duellist and the shooter's own never use
            // one up. A refused claim means no hit, which matters when one duellist has several
            // boxes in reach.
            if (_touched[i].FindInParents<Duellist>() is not { } target || target == Owner || !TryClaimHit(target, lease))
                continue;
            // Shoot has set the owner before the launch, so it isn't null here.
            Owner!.Hit(target, Lesson.Hit);
            AddHitCountForLease(lease, target);
        }
    }

    protected override IProjectileAttackBinding<Duellist> CreateAttackBinding() => this;
    protected override void ResetGameComponents() { }
    protected override void RegisterSimulation() { }
    protected override void UnregisterSimulation() { }
    protected override void RegisterGameProjectile(Duellist? owner, string key) { }
    protected override void UnregisterGameProjectile(Duellist? owner, string key) { }
    protected override bool RollPierceChance() => false;
    protected override void ReturnToPool() => PoolingSystem.Instance!.ReturnObjectToPool(Object, 0f, childOfPoolingSystem: true);

    [Template("combat-lab/Bolt")]
    private static void Build(SceneObject root)
    {
        // The bolt and the trail sit on the root itself, which leaves Body as child 0.
        root.Add<Bolt>();
        root.AddChild("Body", new ParticleSystem
        {
            Settings = new ParticleSettings
            {
                Loops = true,
                Rate = 40f,
                Life = new(0.1f, 0.16f),
                Speed = Vector2.Zero,
                Size = new(0.3f, 0.42f),
                Space = ParticleSpace.Local,
                From = Color.Hex(0xD9A8FF),
                To = Color.Hex(0x8A4FF0),
                Adds = 0.3f,
            },
        });
        root.Add(new Trail { Color = Color.Hex(0xA66BF5), Width = 0.24f, Seconds = 0.3f, Adds = 0.2f });
    }
}

/// <summary>
/// Describes a shot that ends on a hit or after its distance: 7.5 at speed 7 is a flight of about
/// 1.07 seconds. The lifetime of 0 has no say, as EndOnLifetime is false.
/// </summary>
public sealed class BoltData : IProjectileData
{
    public string Name => "Bolt";
    public float Speed => 7f;
    public bool FaceMoveDirection => true;
    public bool EndOnHit => true;
    public bool EndOnLifetime => false;
    public bool EndOnDistance => true;
    public float Lifetime => 0f;
    public float MaxDistance => 7.5f;
}
