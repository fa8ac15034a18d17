namespace Velmoor.Game.Attacks.Numbers;

/// <summary>The hero's numbers: damage, dodges and mana.</summary>
public sealed class CombatMessageHandler : DamageNumbers
{
    public Template ManaGainMessage { get; set; } = Template.Named("ManaNumber");

    protected override void OnActivated()
    {
        GameActor.OnDodged.Add(ShowDodge);
        GameActor.OnDamageTaken.Add(ShowDamageNumber);
    }

    protected override void OnDeactivated()
    {
        GameActor.OnDodged.Remove(ShowDodge);
        GameActor.OnDamageTaken.Remove(ShowDamageNumber);
        base.OnDeactivated();
    }

    public void ShowManaGeneration(int value)
    {
        var number = FloatingNumber.Rent<CombatMessage>(ManaGainMessage);
        number.SetValue(value);
        number.SetTarget(GameActor.Transform);
        number.Show();
    }

    private void ShowDodge(AttackMessage hit)
    {
        if (!hit.showDamageText)
            return;

        var word = FloatingNumber.Rent<CombatMessage>(DamageNumberTemplate);
        word.Bind(hit);
        word.Show();
    }
}
