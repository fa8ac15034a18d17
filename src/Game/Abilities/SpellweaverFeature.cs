namespace Velmoor.Game.Abilities;

/// <summary>What an ability can add to the weaving song.</summary>
public enum SpellweaverFeature
{
    Charge = 0,
    Empower = 1,
    HealOnDamage = 2,
    CooldownOnBasic = 3,
}
