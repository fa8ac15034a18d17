namespace Velmoor.Game.Gear;

/// <summary>What a rolled affix gives.</summary>
public enum AffixType
{
    None = 0,
    Stat = 1,
    Spell = 2,
    Ability = 3,
    AbilityAndStat = 4,
}
