using Velmoor.Game.Clock;
using Velmoor.Game.Save;

namespace Velmoor.Game.Shop.Offers.Records;

/// <summary>When an offer last came. One that never came has no record.</summary>
[SavedIn("PopupBundles")]
public sealed class PopupBundleSaveData : ISaveDataInstance
{
    // By the game clock, in Unix milliseconds
    [Moment] public long LastEventTime;
    [Moment] public long MenuButtonStartTime;

    // Only carried along: the checkout keeps its own note of what was taken
    public bool LastEventWasBought;
    [Moment] public long PurchaseTimestamp;
    public string PurchaseCurrencyCode = "";
    public string PurchaseAmountText = "";

    public string KEY { get; set; } = "";

    public void MarkPopped(long serverTime)
    {
        LastEventTime = MenuButtonStartTime = serverTime;
        LastEventWasBought = false;
        SaveHandler.Set(this);
    }

    public long GetMenuButtonStartTime() => MenuButtonStartTime >= 1 ? MenuButtonStartTime : LastEventTime;
}
