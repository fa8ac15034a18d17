using QV.Bullets;
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Shoots at its owner's target. Without data it fires a single shot.</summary>
public class BulletLauncherProjectile : BulletLauncher
{
    [KeyOf(typeof(SkillData))] private const string Multishot = "Multishot";

    /// <summary>Degrees by which a shot may stray to either side.</summary>
    public float RandomAngle { get; set; }

    /// <summary>A weapon's shots begin at its tip.</summary>
    public bool UseOwnerProjectileSpawnPoint { get; set; }

    /// <summary>Shots that begin at the target lie on an arc around the shooter.</summary>
    public bool SpreadTargetPositionsByArc { get; set; }

    public bool UsesPlayerMultishotFan => Owner.HeroSkillKey() == Multishot;
    public bool UsesDirectionalProjectileTrajectory => UsesPlayerMultishotFan || IsAimed;

    public override bool UsesOriginalProjectilePattern =>
        HasEnemyOwner ? BulletLauncherData is not { UseAuthoredPatternForEnemies: true } : UsesOriginalPlayerSkillPattern;

    /// <summary>Where the shooting character and its target would stand on level ground, when there are both.</summary>
    private (Vector3 Shooter, Vector3 Target)? Duel =>
        Owner.FindShooter() is (CharacterActor shooter, { } target)
            ? (Slopes.Level(shooter.Transform.Position), Slopes.Level(target.Transform.Position))
            : null;

    private bool SpreadsAroundTarget => SpreadTargetPositionsByArc && IsFirePointTarget();

    public override void Launch()
    {
        if (!Object.ActiveInHierarchy || BulletTemplate is null)
            return;

        if (BulletLauncherData is not { } data)
            LaunchSingleShot();
        else if (!UsesOriginalProjectilePattern)
            TryLaunchBasicPattern(ResolvePatternDirection());
        else if (IsSingleImmediateVolley(data))
            GetIdleVolley<AimedVolley>().FireAtOnce(data);
        else
            GetIdleVolley<AimedVolley>().FireInWaves(data);
    }

    protected override Vector3 ResolvePatternDirection() =>
        Duel is var (shooter, target) && shooter != target ? (target - shooter).Normalized() : Transform.Forward;

    protected internal override bool TryResolveMovingSpawnPosition(out Vector3 position)
    {
        var tip = BulletLauncherData is { FirePointType: SpawnPointType.Firepoint } ? FindWeaponTip() : null;
        position = tip.GetValueOrDefault();
        return tip is not null;
    }

    protected override Vector3 ResolveAimDirection(Vector3 spawnPosition, Vector3 legacyDirection)
    {
        if (UsesOriginalPlayerSkillPattern)
            return legacyDirection;

        var isFanAtTarget = SpreadsAroundTarget
            && BulletLauncherData is { AimMode: KivBulletAimMode.OwnerTarget, BasicPattern.Kind: BulletLaunchPattern.Fan };
        return base.ResolveAimDirection(isFanAtTarget && Duel is { } duel ? duel.Shooter : spawnPosition, legacyDirection);
    }

    protected internal override void BuildBasicFirePoints(BulletLauncherData data, Vector3 center, Vector3 direction, List<FirePointSetting> shots)
    {
        var first = shots.Count;
        base.BuildBasicFirePoints(data, center, direction, shots);
        for (var i = first; i < shots.Count; i++)
        {
            if (SpreadsAroundTarget && data.BasicPattern.Kind == BulletLaunchPattern.Fan && Duel is { } duel)
                shots[i] = shots[i] with { SpawnPosition = AtRangeOfTarget(duel, ForwardOf(shots[i])) + data.Offset };
            else if (RandomAngle > 0f && !IsFirePointTarget())
                shots[i] = shots[i] with { SpawnRotation = shots[i].SpawnRotation * RollStray() };
        }
    }

    protected virtual void LaunchEnemyProjectile(FirePointSetting point) => LaunchBullet(point, UsesDirectionalProjectileTrajectory);

    private static Vector3 ForwardOf(FirePointSetting point) => Vector3.Transform(Vector3.UnitZ, point.SpawnRotation);

    /// <summary>As far from the shooter as the target is, in another direction.</summary>
    private static Vector3 AtRangeOfTarget((Vector3 Shooter, Vector3 Target) duel, Vector3 direction)
    {
        var way = direction.Flat().Normalized() * (duel.Target - duel.Shooter).Flat().Length();
        return Slopes.Raise((duel.Shooter + way) with { Y = duel.Target.Y });
    }

    /// <summary>One direction of a fan that reaches from half the arc on the left to half the arc on the right.</summary>
    private static Vector3 InEvenFan(Vector3 direction, int shot, int count, float arc) =>
        Vector3.Transform(direction, Angle.AroundUp(count == 1 ? 0f : shot * arc / (count - 1) - arc / 2f));

    private Quaternion RollStray() => Angle.AroundUp(Dice.Range(-RandomAngle, RandomAngle));

    private Vector3? FindWeaponTip()
    {
        if (!UseOwnerProjectileSpawnPoint || Owner.OrNull() is not Equipment weapon)
            return null;
        return weapon.TryGetProjectileSpawnPosition(out var tip) ? tip : (weapon.owner.OrNull() as CharacterActor)?.Transform.Position;
    }

    private void LaunchSingleShot()
    {
        LaunchVisuals.Invoke();
        var position = OverrideSpawnPosition ?? FindWeaponTip() ?? Transform.Position;
        LaunchBullet(new FirePointSetting(position, Angle.Look(ResolvePatternDirection()) * RollStray()), isAimed: false);
    }

    private bool IsSingleImmediateVolley(BulletLauncherData data) =>
        data.LaunchCount <= 1
        && (Math.Max(data.BulletCount.Min, data.BulletCount.Max) + AdditionalFireCount < 2 || (SpreadsAroundTarget && data.FireInterval <= 0f));

    /// <summary>Each wave aims at where the target is when it begins.</summary>
    private void BeginAimedWave(BulletLauncherData data, List<FirePointSetting> shots)
    {
        LaunchVisuals.Invoke();
        var direction = ResolvePatternDirection();
        var count = data.RollBulletCount() + AdditionalFireCount;
        var arc = data.ArcAngle + AdditionalFireArc;
        if ((OverrideSpawnPosition ?? (TryResolveMovingSpawnPosition(out var tip) ? tip : RollCenter(data, direction, arc))) is not { } center)
            return;

        if (SpreadsAroundTarget && count > 1 && OverrideSpawnPosition is null && Duel is { } duel)
        {
            SpreadAroundShooter(duel, data.Offset, count, arc, shots);
        }
        else if (UsesPlayerMultishotFan)
        {
            for (var i = 0; i < count; i++)
                shots.Add(new FirePointSetting(center, Angle.Look(InEvenFan(direction, i, count, arc))));
        }
        else
        {
            PoolingSystem.GetFireArc(center, ResolveAimDirection(center, direction), count, arc, shots);
        }
    }

    private void SpreadAroundShooter((Vector3 Shooter, Vector3 Target) duel, Vector3 offset, int count, float arc, List<FirePointSetting> shots)
    {
        var toTarget = (duel.Target - duel.Shooter).Flat().Normalized();
        if (toTarget == Vector3.Zero)
        {
            PoolingSystem.GetFireArc(Slopes.Raise(duel.Target) + offset, Transform.Forward, count, arc, shots);
            return;
        }

        for (var i = 0; i < count; i++)
        {
            var way = InEvenFan(toTarget, i, count, arc);
            shots.Add(new FirePointSetting(AtRangeOfTarget(duel, way) + offset, Angle.Look(way)));
        }
    }

    /// <summary>Null when the shots begin at a target and there is none.</summary>
    private Vector3? RollCenter(BulletLauncherData data, Vector3 direction, float arc)
    {
        var radius = Dice.Range(data.SpawnPointRadiusOffset.X, data.SpawnPointRadiusOffset.Y);
        var owner = Owner.OrNull();
        switch (data.FirePointType)
        {
            case SpawnPointType.Firepoint:
                return Transform.Position + Transform.DirectionToWorld(data.Offset);
            case SpawnPointType.Target:
                var scatter = Dice.InDisc * radius;
                return owner?.Target.OrNull() is { } target
                    ? Slopes.Follow(target.Transform.Position, new Vector3(scatter.X, 0f, scatter.Y)) + data.Offset
                    : null;
            case SpawnPointType.Owner when owner is not null:
                var turn = Angle.AroundUp(arc > 0f ? Dice.Range(-arc / 2f, arc / 2f) : 0f);
                return Slopes.Follow((owner.owner.OrNull() ?? owner).Transform.Position, Vector3.Transform(direction, turn) * radius);
            default:
                return Transform.Position;
        }
    }

    /// <summary>A shot is left out when its owner has died or turned home since the wave began.</summary>
    private void SpawnAimedBullet(FirePointSetting point)
    {
        if (!Owner.Exists() || Owner.IsDead || EnemyOwner.IsBarredFromAttacking())
            return;

        var direction = IsFirePointTarget()
            ? ResolveAimDirection(point.SpawnPosition, ResolvePatternDirection())
            : Vector3.Transform(ForwardOf(point), RollStray());
        LaunchEnemyProjectile(point with { SpawnRotation = Angle.Look(direction) });
    }

    private sealed class AimedVolley : Volley
    {
        private BulletLauncherData _data = null!; // set for each launch

        private BulletLauncherProjectile Aimer => (BulletLauncherProjectile)Launcher;

        public void FireAtOnce(BulletLauncherData data)
        {
            _data = data;
            Fire(waveCount: 1, pace: default);
        }

        public void FireInWaves(BulletLauncherData data)
        {
            _data = data;
            Fire(data.LaunchCount, VolleyPace.AfterEveryShot(data.FireInterval, betweenWaves: data.LaunchInterval));
        }

        protected override void LayOutWave(int wave, List<FirePointSetting> shots) => Aimer.BeginAimedWave(_data, shots);
        protected override void Spawn(FirePointSetting shot) => Aimer.SpawnAimedBullet(shot);
    }
}
