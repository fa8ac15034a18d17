using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Skills.Swords;

/// <summary>Throws three blades, one after another, that swing out to either side on their way to the nearest foe.</summary>
public sealed class SkillController_TripleBladeTempest : SkillControllerBase
{
    private const float ThrowHeight = 0.8f;
    private const float LeastAimSquared = 0.0001f;

    private static readonly float[] Swings = [0.85f, -1f, 1.25f];

    private Routine? _volley;

    public required Template projectileTemplate { get; init; }
    public float targetingRange { get; set; } = 10f;
    public float shotInterval { get; set; } = 0.12f;
    public override bool CanAutoCastWhileMoving => true;

    protected override void OnDeactivated()
    {
        EndSkill();
        base.OnDeactivated();
    }

    public override bool ShouldCancelOnMove() => false;

    public override bool CanCastSKill() =>
        SwordSkillTargets.CanUse(owner) && base.CanCastSKill() && SwordSkillTargets.Find(owner, targetingRange) is not null;

    public override void StartSkill()
    {
        base.StartSkill();
        DoActionPointEvents();
        _volley = Start(ThrowBlades());
    }

    public override void EndSkill()
    {
        _volley?.Stop();
        _volley = null;
        base.EndSkill();
    }

    private static bool MustWait(GameActor hero) => hero is { isPaused: true } or CharacterActor { IsHeld: true };

    private IEnumerator<Wait> ThrowBlades()
    {
        var direction = owner!.Transform.Forward;
        for (var blade = 0; blade < Swings.Length; blade++)
        {
            var secondsLeft = blade == 0 ? 0f : shotInterval;
            while (owner.OrNull() is { IsDead: false } hero && (secondsLeft > 0f || MustWait(hero)))
            {
                yield return Wait.Frame;
                secondsLeft -= MustWait(hero) ? 0f : Time.Delta;
            }

            if (!isCasting || !SwordSkillTargets.CanUse(owner))
                break;

            direction = ThrowBlade(Swings[blade], direction);
        }

        EndSkill();
    }

    /// <summary>Without a target it keeps the direction of the one before. Returns the direction that it took.</summary>
    private Vector3 ThrowBlade(float swing, Vector3 direction)
    {
        var position = owner!.Transform.Position;
        SetTarget(SwordSkillTargets.Find(owner, targetingRange));
        if (Target is not null && (Target.Transform.Position - position).Flat() is var aim && aim.LengthSquared() > LeastAimSquared)
            direction = aim.Normalized();

        var firePoint = position + Vector3.UnitY * ThrowHeight;
        var blade = PoolingSystem.LaunchBullet(projectileTemplate, firePoint, Angle.Look(direction), this, forceIgnoreTarget: true);
        (blade as Bullet_TripleBladeTempest)?.SetCurveDirection(swing);
        return direction;
    }
}
