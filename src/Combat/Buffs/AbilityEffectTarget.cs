namespace QV.Buffs;

/// <summary>Whom an ability's effect is meant for.</summary>
public enum AbilityEffectTarget
{
    Owner = 0,
    Target = 1,
    Attacker = 2,
    Defender = 3,
}
