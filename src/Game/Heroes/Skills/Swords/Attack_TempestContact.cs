using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Heroes.Skills.Swords;

/// <summary>
/// The edge of a flying blade. It cuts one foe at a time, the first on its way, and the same one again only after it has left him.
/// </summary>
public sealed class Attack_TempestContact : Attack
{
    private static readonly int HurtBoxes = Layers.Mask("HurtBox");

    private readonly Collider[] _touched = new Collider[32];

    public required SphereCollider hitSphere { get; init; }

    /// <summary>Whom it touches just now.</summary>
    public GameActor? ContactTarget { get; private set; }

    public void ResetContact() => ContactTarget = null;

    /// <summary>For one step of the blade's flight.</summary>
    public void ProcessSweep(Vector3 previous, Vector3 current)
    {
        if (ContextBullet is not { IsActive: true } blade || !Attacker.Exists())
            return;

        var scale = Vector3.Abs(hitSphere.Transform.Scale);
        var radius = hitSphere.Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        var offset = hitSphere.Transform.PointToWorld(hitSphere.Center) - blade.Transform.Position;
        if (ContactTarget is not null)
        {
            if (ContactTarget.IsDead || !Touches(ContactTarget, current + offset, radius))
                ResetContact();
        }
        else if (FindFirstOnTheWay(previous + offset, current + offset, radius) is { } defender)
        {
            Cut(blade, defender, current + offset);
        }
    }

    private bool Touches(GameActor actor, Vector3 center, float radius)
    {
        foreach (var collider in _touched.AsSpan(0, Physics.OverlapSphere(center, radius, _touched, HurtBoxes)))
        {
            if (TargetQuery.ActorOf(collider) == actor)
                return true;
        }

        return false;
    }

    private GameActor? FindFirstOnTheWay(Vector3 from, Vector3 to, float radius)
    {
        GameActor? first = null;
        var least = (Along: float.PositiveInfinity, Id: 0);
        foreach (var collider in _touched.AsSpan(0, Physics.OverlapCapsule(from, to, radius, _touched, HurtBoxes)))
        {
            var place = (Along: Vector3.Dot(collider.ClosestPoint(from) - from, ContextBullet!.Transform.Forward), collider.Id);
            if (place.CompareTo(least) < 0 && TargetQuery.TargetOf(collider, Attacker!.CampID) is { IsUntouchable: false } actor)
                (first, least) = (actor, place);
        }

        return first;
    }

    /// <summary>Each listener may put the blade away.</summary>
    private void Cut(Bullet blade, GameActor defender, Vector3 point)
    {
        var lease = blade.LeaseVersion;
        ContactTarget = defender;
        InitAttack();
        if (blade.IsCurrentLease(lease))
            OnAttackHitEvent.Invoke();
        if (!blade.IsCurrentLease(lease))
            return;

        AttackHit(Attacker, defender, point, blade);
        blade.AddTriggerCountForLease(lease);
    }
}
