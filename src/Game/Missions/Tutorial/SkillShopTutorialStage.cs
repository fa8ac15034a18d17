namespace Velmoor.Game.Missions.Tutorial;

/// <summary>How far a tour of the shop has come, the one for skills and the one for equipment alike. The values are stored.</summary>
public enum SkillShopTutorialStage
{
    NotStarted = 0,
    ShopOpened = 1,
    TutorialChestPurchased = 2,
    LuckyDrawClosed = 3,
    ShopClosed = 4,
}

/// <summary>The two tours of the shop, by the chest that they lead to.</summary>
public enum TutorialChestKind
{
    Skill = 0,
    Equipment = 1,
}
