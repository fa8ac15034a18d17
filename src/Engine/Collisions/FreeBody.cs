using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Collisions;

/// <summary>How a push acts.</summary>
public enum ForceMode
{
    /// <summary>For the length of one physics step.</summary>
    Force,

    /// <summary>All at once, like a kick.</summary>
    Impulse,
}

/// <summary>Lets an object fall, bounce, spin and come to rest, as debris does. Loose bodies pass through each other.</summary>
public sealed class FreeBody : Component
{
    private const float Skin = 0.001f; // metres left between a body and what stops it
    private const float Friction = 4f; // share of its sliding and spinning that it loses in a second of contact

    private readonly ColliderSet _touching = new();
    private Collider? _collider;
    private Encounters? _contacts;
    private float _restingSeconds;

    /// <summary>How much of its speed comes back from a wall, 0 to 1.</summary>
    public float Bounce { get; set; } = 0.4f;

    public Vector3 Velocity { get; set; }

    /// <summary>Degrees a second around each axis of the world.</summary>
    public Vector3 AngularVelocity { get; set; }

    /// <summary>It rests until it is pushed.</summary>
    public bool IsAsleep { get; private set; }

    protected override void OnActivated()
    {
        _collider = FindInChildren<Collider>(includeInactive: true)
            ?? throw new InvalidOperationException($"{this} needs a collider");
        _contacts ??= new Encounters(_collider, Hook.ContactBegin, Hook.None, Hook.ContactEnd);
        FreeBodies.Current.Add(this);
    }

    protected override void OnDeactivated()
    {
        FreeBodies.Current.Remove(this);
        _contacts?.EndAll();
    }

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force)
    {
        Wake();
        Velocity += Push(force, mode);
    }

    /// <summary>Spins it around an axis, the harder the longer the axis is.</summary>
    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        Wake();
        AngularVelocity += Push(torque, mode) / Angle.ToRadians;
    }

    /// <summary>Pushes it away from a point, the less the farther it is.</summary>
    /// <param name="force">At the centre.</param>
    /// <param name="center">Where it explodes.</param>
    /// <param name="radius">From here on nothing is felt.</param>
    /// <param name="lift">How far below the centre the push seems to come from, which throws things up.</param>
    /// <param name="mode">How the push acts.</param>
    public void AddExplosionForce(float force, Vector3 center, float radius, float lift = 0f, ForceMode mode = ForceMode.Impulse)
    {
        var strength = 1f - Vector3.Distance(Transform.Position, center) / radius;
        if (strength > 0f)
            AddForce((Transform.Position - center + Vector3.UnitY * lift).Normalized() * (force * strength), mode);
    }

    public void Sleep()
    {
        IsAsleep = true;
        Velocity = AngularVelocity = Vector3.Zero;
    }

    public void Wake()
    {
        IsAsleep = false;
        _restingSeconds = 0f;
    }

    internal void Move(float seconds)
    {
        if (IsAsleep)
            return;

        Velocity += Physics.Gravity * seconds;
        Transform.Position += Velocity * seconds;
        Transform.Rotation = Quaternion.Normalize(Angle.Around(AngularVelocity, AngularVelocity.Length() * seconds) * Transform.Rotation);

        var solids = Layers.Default & ~Layers.Mask("HurtBox"); // characters do not stop it
        Physics.Space.FindTouching(_collider!.Shape, solids, includeTriggers: false, _touching);
        for (var i = _touching.Count - 1; i >= 0; i--)
        {
            if (_touching[i].FindInParents<FreeBody>(includeInactive: true) is null)
                BounceOff(_touching[i], seconds);
            else
                _touching.Remove(_touching[i]);
        }

        FallAsleepWhenStill(seconds);
        _contacts!.Update(_touching);
    }

    /// <summary>The solid counts as the plane at its point nearest to the middle of the body.</summary>
    private void BounceOff(Collider solid, float seconds)
    {
        var shape = _collider!.Shape;
        var normal = solid.NormalToward(shape.Center, out var apart);
        var depth = shape.ReachAlong(normal) - apart;
        if (normal == Vector3.Zero || depth <= 0f)
            return;

        Transform.Position += normal * (depth - Skin);
        var into = Vector3.Dot(Velocity, normal);
        if (into >= 0f)
            return;

        var sliding = Velocity - normal * into;
        var isHard = -into > 2f * Physics.Gravity.Length() * seconds; // else it only leans on the ground
        var kept = MathF.Max(1f - Friction * seconds, 0f);
        Velocity = sliding * kept - normal * (isHard ? into * Bounce : 0f);
        AngularVelocity *= kept;
        if (shape.IsBox)
            TipOver(shape.Rotation, normal, seconds);
    }

    /// <summary>A box does not stay on a corner: it turns until the face that is nearly down lies flat.</summary>
    private void TipOver(Quaternion rotation, Vector3 normal, float seconds)
    {
        const float degreesASecond = 300f;
        var local = Vector3.Transform(normal, Quaternion.Conjugate(rotation));
        var size = Vector3.Abs(local);
        var face = size.X >= size.Y && size.X >= size.Z ? Vector3.UnitX * MathF.Sign(local.X)
            : size.Y >= size.Z ? Vector3.UnitY * MathF.Sign(local.Y)
            : Vector3.UnitZ * MathF.Sign(local.Z);
        var up = Vector3.Transform(face, rotation);
        var turn = Angle.Around(Vector3.Cross(up, normal), MathF.Min(Angle.Between(up, normal), degreesASecond * seconds));
        Transform.Rotation = Quaternion.Normalize(turn * Transform.Rotation);
    }

    private void FallAsleepWhenStill(float seconds)
    {
        const float slow = 0.15f; // metres a second
        const float secondsUntilAsleep = 0.3f;
        _restingSeconds = _touching.Count > 0 && Velocity.Length() < slow ? _restingSeconds + seconds : 0f;
        if (_restingSeconds > secondsUntilAsleep)
            Sleep();
    }

    private Vector3 Push(Vector3 force, ForceMode mode) => force * (mode == ForceMode.Impulse ? 1f : Time.StepDelta);
}
