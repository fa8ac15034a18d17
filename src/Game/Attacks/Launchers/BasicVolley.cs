/*
 * Fires the waves of one launch for its launcher. Fire stores the data, direction and prepared
 * shots, then gives the base class the number of waves and their pace; LayOutWave fills in the
 * shots of a wave, and Spawn shifts each to follow the weapon. The fields belong to the launch
 * under way, so a launcher must take an idle volley for each new one, as GetIdleVolley does.
 */
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Fires a launcher's basic pattern, or the shots that its warnings have shown.</summary>
internal sealed class BasicVolley : Volley
{
    private readonly TargetPreview _prepared = new();
    private BulletLauncherData _data = null!; // set for each launch
    private Vector3 _direction;
    private Vector3? _waveOrigin;

    public void Fire(BulletLauncherData data, Vector3 direction, TargetPreview preview)
    {
        (_data, _direction) = (data, direction);
        _prepared.TakeFrom(preview);
        // An interval of 0 or less is passed as null, not as a wait of no length.
        float? betweenShots = data.FireInterval > 0f ? data.FireInterval : null;
        float? betweenWaves = data.LaunchInterval > 0f ? data.LaunchInterval : null;
        // Prepared waves decide the count; without them a LaunchCount of 0 still fires one wave.
        Fire(
            _prepared.WaveCount > 0 ? _prepared.WaveCount : Math.Max(1, data.LaunchCount),
            Launcher.UsesOriginalPlayerSkillPattern
                ? VolleyPace.AfterEveryShot(data.FireInterval, betweenWaves)
                : new VolleyPace(betweenShots, AfterLastShot: null, betweenWaves));
    }

    protected override void LayOutWave(int wave, List<FirePointSetting> shots)
    {
        Launcher.LaunchVisuals.Invoke();
        // Prepared shots keep the places already shown. Otherwise the center is found anew for
        // each wave, so a later wave starts from where things are by then.
        if (_prepared.WaveCount > 0)
            shots.AddRange(_prepared.GetWave(wave));
        else
            Launcher.BuildBasicFirePoints(_data, ResolveCenter(), _direction, shots);

        var followsWeapon = !Launcher.UsesOriginalPlayerSkillPattern && Launcher.OverrideSpawnPosition is null;
        // Null turns the shift in Spawn off for the whole wave.
        _waveOrigin = followsWeapon && Launcher.TryResolveMovingSpawnPosition(out var origin) ? origin : null;
    }

    /// <summary>The later shots of a wave begin where the weapon is by then.</summary>
    protected override void Spawn(FirePointSetting shot)
    {
        // Adds the weapon's movement since the wave was laid out: if it went from X 0 to X 2, a
        // shot at 0.5 begins at 2.5.
        if (_waveOrigin is { } origin && Launcher.TryResolveMovingSpawnPosition(out var weapon))
            shot = shot with { SpawnPosition = shot.SpawnPosition + weapon - origin };
        base.Spawn(shot);
    }

    private Vector3 ResolveCenter()
    {
        if (Launcher.OverrideSpawnPosition is { } given)
            return given;
        if (Launcher.TryResolveMovingSpawnPosition(out var weapon))
            return weapon;

        var owner = Launcher.Owner.OrNull();
        // Reached only without an override or a moving weapon, and only here is the offset added.
        // The named types add it along the world's axes; the default turns it with the launcher.
        return _data.FirePointType switch
        {
            SpawnPointType.Owner => PositionOf(owner?.owner.OrNull() ?? owner) + _data.Offset,
            SpawnPointType.Target => PositionOf(owner?.Target) + _data.Offset,
            SpawnPointType.OwnerOwnerTarget => PositionOf(owner?.owner.OrNull()?.Target) + _data.Offset,
            SpawnPointType.Vector3Zero => _data.Offset,
            _ => Launcher.Transform.Position + Launcher.Transform.DirectionToWorld(_data.Offset),
        };
    }

    /// <summary>
    /// A missing actor falls back to the launcher's own place.
    /// </summary>
    private Vector3 PositionOf(GameActor? actor) => (actor.OrNull()?.Transform ?? Launcher.Transform).Position;
}
