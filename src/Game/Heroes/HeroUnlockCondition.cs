namespace Velmoor.Game.Heroes;

/// <summary>What a hero costs.</summary>
public enum HeroUnlockCondition
{
    None = 0,
    Gold = 2,
    Gems = 3,
}
