using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors.Control;

/// <summary>Puts the hero on his mount when he has been running for a while, and takes him down when the player lets go.</summary>
internal sealed class Riding(HeroPlayer hero)
{
    private float _startMovingTime;
    private Mount? _activeMount;

    public void StartMoving() => _startMovingTime = Time.Now;

    public void AttempMount()
    {
        if (hero.isMounted || Time.Now - _startMovingTime <= hero.MountTimeRequirement || FindMount() is not { } mount)
            return;

        _activeMount = mount;
        hero.isMounted = true;
        hero.PublishSpeed();
        mount.Mout();
    }

    public void Steer(Vector3 direction)
    {
        var legs = HeroPlayer.GetDirectionalMovementBlend(direction, hero.Transform.Forward, direction.Length());
        _activeMount?.SetDirectionalMovementBlend(legs.X, legs.Y);
    }

    public void Dismount()
    {
        if (!hero.isMounted)
            return;

        hero.isMounted = false;
        hero.PublishSpeed();
        _activeMount.OrNull()?.UnMount();
        _activeMount = null;
    }

    private Mount? FindMount()
    {
        for (var i = 0; i < hero.UniqueEquipments.Count; i++)
        {
            if (hero.UniqueEquipments[i] is Mount mount)
                return mount;
        }

        return null;
    }
}
