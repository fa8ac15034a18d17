using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>For a hero's skill, one volley that runs outward in a cone. For anybody else, the basic pattern.</summary>
public sealed class BulletLauncherCone : BulletLauncher
{
    public override void Launch()
    {
        if (!UsesOriginalPlayerSkillPattern)
        {
            TryLaunchBasicPattern(Transform.Forward);
        }
        else if (BulletLauncherData is { } data && BulletTemplate is not null && Object.ActiveInHierarchy)
        {
            var count = Math.Max(1, data.RollBulletCount() + AdditionalFireCount);
            var arc = data.ArcAngle + AdditionalFireArc;
            Start(FireBullet(data, PoolingSystem.GetFirePoint_Cone(Transform.Position, Transform.Forward, count, arc, data.DistanceGap)));
        }
    }
}
