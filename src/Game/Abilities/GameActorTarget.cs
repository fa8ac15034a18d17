namespace Velmoor.Game.Abilities;

/// <summary>Whom an ability of the older form means.</summary>
public enum GameActorTarget
{
    None = 0,
    Equipment = 1,
    EquipmentOwner = 2,
    Self = 3,
    AbilityGiver = 4,
    AbilityReceiver = 5,
    Attacker = 6,
    Defender = 7,
}
