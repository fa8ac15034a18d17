using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>Shows that an actor is healed, and by how much his bar grows.</summary>
public sealed class HealResponse : Component
{
    private const float BodyHeight = 0.72f; // the effect is made for the middle of a body

    public required GameActor Actor { get; init; }
    public Template HealingNumberTemplate { get; set; } = Template.Named("HealingNumber");
    public Template? HealFX { get; set; }

    protected override void OnCreated() => Actor.OnHeal.Add(PlayResponse);

    private void PlayResponse(int amount)
    {
        amount -= Actor.HealSurplus;
        if (amount < 1)
            return;

        if (HealFX is not null)
            PoolingSystem.PlayEffect(HealFX, Actor.Transform.Position + Vector3.UnitY * BodyHeight, seconds: 1.5f);
        var number = FloatingNumber.Rent<HealingNumber>(HealingNumberTemplate);
        number.SetTarget(Actor.Transform);
        number.Set(amount);
        number.Show();
    }
}
