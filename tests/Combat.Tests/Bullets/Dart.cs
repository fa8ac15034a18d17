/*
 * Fills in ProjectileBase with small, predictable parts, so that tests can watch the base class at
 * work. Rent builds the scene object and calls Prepare, which readies the dart; a test then
 * launches it, lets frames pass and reads Diary and IsReturned. The dart is its own attack
 * binding, so binding calls and game registration land in one diary, in order. No pool or
 * scheduler stands behind it: frames step it, and a return merely sets a flag and switches the
 * object off.
 */
using QV.Bullets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;

namespace QV.Tests.Bullets;

/// <summary>The plainest projectile: it flies straight on, 10 metres a second, and writes down what happens to it.</summary>
public sealed class Dart : ProjectileBase<Dart, Fighter, DartData>, IProjectileAttackBinding<Fighter>
{
    public override DartData? Data => DartData;
    /// <summary>
    /// May be set to null, which Data then reports to the base class.
    /// </summary>
    public DartData? DartData { get; set; } = new();
    public List<ProjectileEndRule?> Rules { get; } = [];
    public List<string> Diary { get; } = [];
    public bool Pierces { get; set; }
    public bool IsReturned { get; private set; }
    /// <summary>
    /// Hides the base member to make the direction readable for tests.
    /// </summary>
    public new Vector3 MoveDirection => base.MoveDirection;

    /// <summary>
    /// Relies on "Body" being the first child, as Rent adds it.
    /// </summary>
    protected override Transform Root => Object.Children[0].Transform;
    protected override float EndDelay => 1f;
    protected override ProjectileWallResponse WallResponse => ProjectileWallResponse.End;
    protected override int WallLayers => 1 << 4;
    protected override IReadOnlyList<ProjectileEndRule?> EndRules => Rules;

    /// <summary>A dart as a pool hands it out, ready to be launched.</summary>
    public static Dart Rent(string name = "Dart")
    {
        var dart = new Dart();
        var root = new SceneObject(name) { Active = false };
        root.AddChild("Body", new Surface()).Object.Add(new Trail());
        root.Add(dart).Prepare();
        return dart;
    }

    /// <summary>
    /// Can ready the same dart again after its return. The object is off while the state is reset
    /// and comes on last, when the launch context is in place.
    /// </summary>
    public void Prepare()
    {
        Object.Active = false;
        ResetForRent();
        IsReturned = false;
        InitializeLaunchContext(null);
        Object.Active = true;
    }

    /// <summary>
    /// Lets a test acknowledge an impact with a lease of its choice.
    /// </summary>
    public bool Acknowledge(uint lease, Fighter target) => AcknowledgeImpactForLease(lease, target);

    public void Reset() => Diary.Clear();
    public void AssignContext(Fighter? owner, float? damage, Vector3? target) { }
    /// <summary>
    /// The binding's call without arguments, distinct from the Launch with position and direction
    /// that starts the flight.
    /// </summary>
    public void Launch() => Diary.Add("can hit");
    public void Stop() => Diary.Add("stops");

    /// <summary>
    /// RegisterSimulation is empty here, so this is what advances the flight.
    /// </summary>
    protected override void OnFrameUpdate() => Tick(Time.Delta);
    /// <summary>
    /// A step of 0.5 seconds moves it 5 metres.
    /// </summary>
    protected override void ProcessBullet() => MoveTo(GetCurrentPosition() + MoveDirection * (10f * StepDeltaTime));
    protected override IProjectileAttackBinding<Fighter> CreateAttackBinding() => this;
    protected override void ResetGameComponents() { }
    protected override void RegisterSimulation() { }
    protected override void UnregisterSimulation() { }
    protected override void RegisterGameProjectile(Fighter? owner, string key) => Diary.Add($"+{key}");
    protected override void UnregisterGameProjectile(Fighter? owner, string key) => Diary.Add($"-{key}");
    protected override bool RollPierceChance() => Pierces;

    protected override void ReturnToPool()
    {
        IsReturned = true;
        Object.Active = false;
    }
}

/// <summary>
/// The values are init-only: to change one, give the dart a new record.
/// </summary>
public sealed record DartData : IProjectileData
{
    public string Name { get; init; } = "Dart";
    public bool FaceMoveDirection { get; init; } = true;
    public bool EndOnHit { get; init; } = true;
    public bool EndOnLifetime { get; init; } = true;
    public bool EndOnDistance { get; init; } = true;
    public float Lifetime { get; init; }
    public float MaxDistance { get; init; }
}
