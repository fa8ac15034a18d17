namespace Velmoor.Game.Shop;

/// <summary>When an offer can be taken again.</summary>
public enum IAPPurchaseRefreshPeriod
{
    None = 0,
    Weekly = 1,
    AfterExpired = 2,
}
