namespace Velmoor.Game.Items;

/// <summary>What the wallet holds. Saved by name.</summary>
public enum CurrencyType
{
    Gold = 0,
    Gem = 1,
    Stamina = 2,
    EndlessDungeonPremiumKey = 3,
    SilverKey = 4,
    MagicKey = 5,
    WeaponScroll = 6,
    ArmorScroll = 7,
    BootsScroll = 8,
    HelmetScroll = 9,
    AmuletScroll = 10,
    RingScroll = 11,
    GlovesScroll = 12,
    CraftingRecipe = 13,
    SilverSkillKey = 14,
    MagicSkillKey = 15,
}
