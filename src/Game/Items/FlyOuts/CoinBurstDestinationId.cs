namespace Velmoor.Game.Items.FlyOuts;

/// <summary>The counters that rewards fly to.</summary>
public enum CoinBurstDestinationId
{
    Gold = 0,
    Gems = 1,
    Stamina = 2,
    Experience = 3,
    DailyExperience = 4,
    UpgradeMaterials = 5,
    Keys = 6,
}
