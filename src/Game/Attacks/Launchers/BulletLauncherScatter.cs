namespace Velmoor.Game.Attacks.Launchers;

/// <summary>Fires its basic pattern the way it faces.</summary>
public sealed class BulletLauncherScatter : BulletLauncher
{
    public override void Launch() => TryLaunchBasicPattern(Transform.Forward);
}
