namespace Velmoor.Game.Shop;

/// <summary>What kind of thing an offer holds.</summary>
public enum ContentType
{
    Product = 0,
    Gems = 1,
    Bundle = 2,
    Hero = 3,
    RemoveAds = 4,
    Pass = 5,
    MonthlyPass = 6,
}
