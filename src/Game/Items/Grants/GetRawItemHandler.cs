/*
 * Checks the key, the amount and the game data, grants the material row it finds, and then shows a
 * burst if wanted; each refusal logs a warning and grants nothing.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Grants;

/// <summary>Gives some of a material when a button or an animation calls it.</summary>
public sealed class GetRawItemHandler : Component
{
    public string RawItemKey { get; set; } = "";
    public int Amount { get; set; } = 1;
    public bool ShowBurstEffect { get; set; }

    /// <summary>
    /// The data is checked before the lookup, so that missing data is not reported as an unknown
    /// key.
    /// </summary>
    public void GetRawItem()
    {
        if (string.IsNullOrWhiteSpace(RawItemKey) || Amount <= 0)
            Log.Warning($"Cannot grant raw item reward with key '{RawItemKey}' and amount {Amount}.");
        else if (!GameDataManager.IsInitialized)
            Log.Warning($"Cannot grant raw item reward '{RawItemKey}' because GameDataManager is unavailable.");
        else if (RawItemData.Find(RawItemKey) is { } row)
            Give(row);
        else
            Log.Warning($"Raw item reward key '{RawItemKey}' was not found.");
    }

    private void Give(RawItemData row)
    {
        ItemSystem.GetRawItem(row.ID, Amount);
        // Passes a whole GetItem, because the burst needs the row's ID to find the material's own
        // icon.
        if (ShowBurstEffect)
            CoinBurstController.Instance?.PlayRewardBurst(new GetItem { itemType = ItemType.RawItem, itemID = row.ID, value = Amount }, Transform);
    }
}
