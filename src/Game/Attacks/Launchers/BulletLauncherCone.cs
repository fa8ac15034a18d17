using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>For a hero's skill, one volley that runs outward in a cone. For anybody else, the basic pattern.</summary>
public sealed class BulletLauncherCone : BulletLauncher
{
    public override void Launch()
    {
        if (!UsesOriginalPlayerSkillPattern)
            TryLaunchBasicPattern(Transform.Forward);
        else if (BulletLauncherData is { } data && BulletTemplate is not null && Object.ActiveInHierarchy)
            GetIdleVolley<ConeVolley>().Fire(data);
    }

    private sealed class ConeVolley : Volley
    {
        public void Fire(BulletLauncherData data) => Fire(waveCount: 1, VolleyPace.AfterEveryShot(data.FireInterval));

        protected override void LayOutWave(int wave, List<FirePointSetting> shots)
        {
            var (data, from) = (Launcher.BulletLauncherData!, Launcher.Transform);
            var count = Math.Max(1, data.RollBulletCount() + Launcher.AdditionalFireCount);
            var arc = data.ArcAngle + Launcher.AdditionalFireArc;
            PoolingSystem.GetFirePoint_Cone(from.Position, from.Forward, count, arc, data.DistanceGap, shots);
        }
    }
}
