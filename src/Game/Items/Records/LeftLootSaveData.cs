using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Records;

/// <summary>
/// What foes have dropped of one kind and the hero has not picked up yet. However he leaves, it is in his bag when the next area,
/// or the next game, begins. Its KEY is a currency or the ID of a material.
/// </summary>
[SavedIn("LeftLoot")]
public sealed class LeftLootSaveData : ISaveDataInstance
{
    public int Amount;

    /// <summary>The difficulty in which it fell.</summary>
    public int Tier;

    public string KEY { get; set; } = "";

    public static void Change(string key, int change)
    {
        var record = SaveHandler.GetWithKey<LeftLootSaveData>(key) ?? new LeftLootSaveData { KEY = key };
        record.Amount = int.CreateSaturating((long)record.Amount + change);
        record.Tier = DifficultySystem.CurrentTier;
        if (record.Amount > 0)
            SaveHandler.Set(record);
        else
            SaveHandler.Remove(record);
    }

    /// <summary>For every new area, once the main mission listens.</summary>
    internal static void TakeAlong()
    {
        foreach (var left in SaveHandler.GetAll<LeftLootSaveData>())
        {
            SaveHandler.Remove(left);
            if (int.TryParse(left.KEY, out var material))
            {
                ItemSystem.GetRawItem(material, left.Amount);
                MainMissionSaveData.GetSave()?.CountMaterialsFrom(left.Tier, left.Amount);
                FlyToBag(GameDataManager.Instance.GetGameDataWithID<RawItemData>(material)?.GetIcon());
            }
            else if (Enum.TryParse<CurrencyType>(left.KEY, out var currency))
            {
                ItemSystem.GetCurrency(currency, left.Amount);
                FlyToBag(GetItemsData.GetCurrencyIcon(currency));
            }
        }
    }

    private static void FlyToBag(Sprite? icon)
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is { } hero)
            CoinBurstController.Instance?.PlayInventoryPickup(source: null, icon, hero.Transform.Position);
    }
}
