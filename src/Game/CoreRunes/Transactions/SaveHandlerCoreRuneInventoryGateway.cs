using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>The player's account. A transaction sets its records within one frame, so they are stored together or not at all.</summary>
public sealed class SaveHandlerCoreRuneInventoryGateway : ICoreRuneInventoryGateway
{
    public long GetGold() => Wallet.Amount(CurrencyType.Gold);

    public int GetRawItemAmount(string rawItemKey) => RawItemSaveData.GetAmount(RowOf(rawItemKey).Key);

    public List<CoreRuneSaveData> GetAllRunes() => SaveHandler.GetAll<CoreRuneSaveData>();

    public void SpendGold(long amount)
    {
        if (GetGold() < amount)
            throw new InvalidOperationException("Gold balance changed before the core rune transaction completed.");
        Wallet.Take(CurrencyType.Gold, amount);
    }

    public void AddGold(long amount) => Wallet.Add(CurrencyType.Gold, amount);

    public void SpendRawItems(IReadOnlyDictionary<string, int> costs)
    {
        foreach (var (key, amount) in costs)
        {
            if (amount > 0 && GetRawItemAmount(key) < amount)
                throw new InvalidOperationException($"Raw item balance changed before spending '{key}'.");
        }

        Wallet.TakeMaterials(costs.Select(static cost => (cost.Key, cost.Value)));
    }

    public void AddRawItem(string rawItemKey, int amount)
    {
        if (amount > 0)
            ItemSystem.GetRawItem(RowOf(rawItemKey).ID, amount);
    }

    public void SaveRune(CoreRuneSaveData rune) => SaveHandler.Set(rune);

    public void RemoveRune(CoreRuneSaveData rune) => rune.Salvage();

    public CoreRuneRemovalSnapshot CaptureRemovalSnapshot(CoreRuneSaveData rune) =>
        new(rune.EquipmentPosition, rune.FindWearers().ConvertAll(static hero => hero.ID));

    public void RestoreRemovedRune(CoreRuneSaveData rune, CoreRuneRemovalSnapshot snapshot)
    {
        rune.MoveTo(snapshot.EquippedHeroIds.Count > 0 ? EquipmentPosition.Equipped : snapshot.EquipmentPosition);
        foreach (var id in snapshot.EquippedHeroIds)
            HeroSaveData.Find(id)?.EquipCoreRune(rune);
        CoreRuneSaveData.AnnounceEquipChange(); // hero and screens have heard that it is gone
    }

    private static RawItemData RowOf(string key) => GameDataManager.IsInitialized
        ? RawItemData.Find(key) ?? throw new CoreRuneRawItemDefinitionMissingException(key)
        : throw new InvalidOperationException("Game data must be loaded before using the core rune system.");
}

/// <summary>A material of runes has no row.</summary>
public sealed class CoreRuneRawItemDefinitionMissingException(string rawItemKey)
    : InvalidOperationException($"Core rune raw item '{rawItemKey}' is missing from RawItemData.")
{
    public string RawItemKey => rawItemKey;
}
