using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Leaves a trail of projectiles: one each time it has been carried a set distance.</summary>
public sealed class BulletLauncher_ByDistance : Component
{
    private Vector3 _lastRecordedPosition;

    public GameActor? Owner { get; set; }
    public required Template BulletTemplate { get; set; }
    public float DistanceThreshold { get; set; } = 1f;
    public bool ForceIgnoreTarget { get; set; }

    protected override void OnActivated() => _lastRecordedPosition = Transform.Position;

    protected override void OnFrameUpdate()
    {
        if (Vector3.Distance(_lastRecordedPosition, Transform.Position) < DistanceThreshold)
            return;

        PoolingSystem.LaunchBullet(BulletTemplate, Transform.Position, Transform.Rotation, Owner, ForceIgnoreTarget);
        _lastRecordedPosition = Transform.Position;
    }
}
