using Velmoor.Engine.Areas;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Attacks.Flights;

/// <summary>The end of a lob or a fall: the ground shows where it will come down, and the blow lands there.</summary>
public sealed class Landing : Component
{
    private const float EffectSeconds = 1.2f;

    public required Bullet Bullet { get; init; }
    public required AttackAOE Blow { get; init; }
    public required Template Effect { get; init; }
    public required string Sound { get; init; }
    public DynamicAttackIndicataor_Sphere? Warning { get; init; }

    /// <summary>A projectile that stays behind, such as a puddle.</summary>
    public Template? Leaves { get; init; }

    private ILandingFlight Flight => (ILandingFlight)Bullet;

    protected override void OnLateFrameUpdate()
    {
        if (Warning is null)
            return;

        Warning.Object.Active = Bullet.IsActive;
        Warning.Transform.Place(Slopes.OnGround(Flight.Destination), Quaternion.Identity);
        Warning.SetFill(Flight.Progress);
    }

    public void Land()
    {
        var (spot, owner) = (Slopes.OnGround(Transform.Position), Bullet.Owner.OrNull());
        PoolingSystem.PlayEffect(Effect, spot, EffectSeconds);
        Audio.Play(Sound, spot);
        if (owner is null)
            return;

        Transform.Position = spot; // in a long frame it has sunk into the ground
        Blow.InitAttack();
        if (Leaves is not null)
            PoolingSystem.LaunchBullet(Leaves, spot, Quaternion.Identity, owner, forceIgnoreTarget: true);
    }
}
