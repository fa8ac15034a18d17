using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Launchers;

namespace Velmoor.Game.Heroes.Skills.Ricochet;

/// <summary>One arrow that is passed on from foe to foe. The bounces live on the arrows, and go on after the cast.</summary>
public sealed class SkillController_BulletLaunch_RicochetShot : SkillController_StylizedAnimationBase
{
    public required Template ricochetBulletTemplate { get; init; }

    /// <summary>Only its offset counts.</summary>
    public required BulletLauncherData ricochetLauncherData { get; init; }

    public float ricochetRange { get; set; } = 16f;
    public float ricochetDelay { get; set; } = 0.05f;
    public float trailDuration { get; set; } = 0.12f;
    public float trailStartWidth { get; set; } = 0.18f;
    public float trailHeightOffset { get; set; } = 0.8f;

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        LaunchInitialRicochetArrow();
    }

    /// <summary>By the level at which the player owns the skill, also when gear brings it.</summary>
    public int GetRicochetCount() => GetOwnedSpecialValue();

    /// <summary>The nearest that this shot has not hit yet; of two that are equally near, the first.</summary>
    public GameActor? GetNextRicochetTarget(GameActor from, IReadOnlySet<GameActor> visited)
    {
        if (owner.OrNull() is not CharacterActor { CharacterData: { } row } shooter)
            return null;

        var candidates = GameActorContainer.GetTaggedTargets(row, GameActorContainer.AllGameActors)
            .Where(actor => actor != from && !actor.IsDead && !visited.Contains(actor) && actor.CampID != shooter.CampID);
        return GameActorContainer.GetClosestGameActor(from.Transform.Position, ricochetRange, candidates);
    }

    public void ConfigureRicochetBullet(Bullet arrow, int remainingBounces, IEnumerable<GameActor> visited) =>
        arrow.Object.GetOrAdd<RicochetProjectileRuntime>().Configure(this, remainingBounces, visited);

    public void SpawnRicochetTrail(Vector3 start, Vector3 end)
    {
        var lift = Vector3.UnitY * trailHeightOffset;
        RicochetStreak.Show(start + lift, end + lift, trailStartWidth, trailDuration);
    }

    private void LaunchInitialRicochetArrow()
    {
        if (OwnerTarget is not { } target)
            return;

        var firePoint = Transform.Position + Transform.DirectionToWorld(ricochetLauncherData.Offset);
        var aim = (target.Transform.Position - firePoint).Flat();
        var direction = aim == Vector3.Zero ? owner!.Transform.Forward : aim;
        var arrow = PoolingSystem.LaunchBullet(ricochetBulletTemplate, firePoint, Angle.Look(direction), this);
        ConfigureRicochetBullet(arrow, GetRicochetCount(), []);
    }
}
