using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that gathers itself for a moment and then shoots with its equipment actions.</summary>
public sealed class Pet_Bullet : Pet_AttackBase
{
    private const float ChargeSeconds = 0.3f;

    public EventList OnCharging { get; } = new();

    protected override void Strike(CharacterActor foe)
    {
        OnCharging.Invoke();
        CallAfter(ChargeSeconds, Shoot);
    }

    private void Shoot()
    {
        if (Target.Exists())
            PlayAbilityEquipmentActions();
    }
}
