using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items;

/// <summary>
/// Puts what the player earns into the account, and tells missions, offers and badges of it. Nothing that comes this way takes
/// anything away, whoever wrote it: less than one is nothing.
/// </summary>
public static class ItemSystem
{
    /// <summary>Comes before the record changes.</summary>
    [field: ThreadStatic]
    public static event Action<ItemType, int>? OnItemCollected;

    /// <summary>Comes before the wallet changes.</summary>
    [field: ThreadStatic]
    public static event Action<int>? OnGoldCollected;

    [field: ThreadStatic]
    public static event Action? OnEquipmentCollectionChanged;

    [field: ThreadStatic]
    public static event Action? OnSkillCardCollectionChanged;

    [field: ThreadStatic]
    public static event Action<UniqueEquipmentSaveData, EquipmentData?>? OnUniqueEquipmentAcquired;

    private static GameDataManager Tables => GameDataManager.Instance;

    public static void GetCurrency(CurrencyType type, long amount)
    {
        if (amount < 1)
            return;

        if (type == CurrencyType.Gold)
        {
            OnItemCollected?.Invoke(ItemType.Gold, int.CreateSaturating(amount));
            OnGoldCollected?.Invoke(int.CreateSaturating(amount));
        }

        CurrencySaveData.GetCurrencySave(type).ChangeAmount(amount);
    }

    /// <summary>Adds cards of a skill, which must have a row.</summary>
    public static SkillSaveData GetNewSkill(int id, int amount, bool isNew)
    {
        var row = Tables.GetGameDataWithID<SkillData>(id) ?? throw new ArgumentException($"No skill has the ID {id}", nameof(id));
        OnItemCollected?.Invoke(ItemType.Skills, 1);

        var record = SkillSaveData.Find(id);
        record?.EnsurePurpleStartingLevel(row);
        record ??= SkillSaveData.Create(row, cards: 0, isNew);
        record.amount = record.Amount = int.CreateSaturating((long)record.Amount + Math.Max(0, amount));
        SaveHandler.Set(record);
        OnSkillCardCollectionChanged?.Invoke();
        return record;
    }

    public static UniqueEquipmentSaveData GetNewUniqueEquipment(int id, int tier, bool isNew = true, bool invokeChange = true)
    {
        OnItemCollected?.Invoke(ItemType.UniqueEquipment, 1);
        var record = CreateUniqueEquipmentSave(id, tier, isNew);
        SaveHandler.Set(record);
        if (invokeChange)
            OnEquipmentCollectionChanged?.Invoke();
        AnnounceAcquired(record);
        return record;
    }

    /// <summary>A piece for the bag that is not stored yet.</summary>
    public static UniqueEquipmentSaveData CreateUniqueEquipmentSave(int id, int tier, bool isNew) => UniqueEquipmentSaveData.Create(id, tier, isNew);

    public static void GetRawItem(int id, int amount)
    {
        if (amount < 1 || (!CoreRuneFeature.IsEnabled && CoreRuneFeature.IsMaterialId(id)))
            return;

        OnItemCollected?.Invoke(ItemType.RawItem, amount);
        var record = SaveHandler.GetWithKey<RawItemSaveData>(KeyOf(id)) ?? new RawItemSaveData { KEY = KeyOf(id), ID = id };
        record.ChangeAmount(amount, invoke: true);
        if (record.amount >= 1 && Tables.GetGameDataWithID<RawItemData>(id) is { } material)
            KnownRecipes.TryShowUnlockedCraftingRecipeHint(material.Key);
    }

    /// <summary>For the first chest, which writes its reward into the account by itself.</summary>
    public static void NotifyTutorialChestAcquired(GameItem? reward)
    {
        if (reward is SkillSaveData)
        {
            OnItemCollected?.Invoke(ItemType.Skills, 1);
            OnSkillCardCollectionChanged?.Invoke();
        }
        else if (reward is UniqueEquipmentSaveData piece)
        {
            OnItemCollected?.Invoke(ItemType.UniqueEquipment, 1);
            OnEquipmentCollectionChanged?.Invoke();
            AnnounceAcquired(piece);
        }
    }

    public static void NotifyEquipmentMergeCompleted(IEnumerable<UniqueEquipmentSaveData> results, int mergeCount)
    {
        OnEquipmentCollectionChanged?.Invoke();
        OnItemCollected?.Invoke(ItemType.UniqueEquipment, mergeCount);
        foreach (var result in results)
            AnnounceAcquired(result);
    }

    public static void NotifyEquipmentCollectionChanged() => OnEquipmentCollectionChanged?.Invoke();

    public static void NotifySkillCardCollectionChanged() => OnSkillCardCollectionChanged?.Invoke();

    /// <summary>Skills and materials are stored under their row's ID.</summary>
    internal static string KeyOf(int id) => id.ToString();

    private static void AnnounceAcquired(UniqueEquipmentSaveData record) =>
        OnUniqueEquipmentAcquired?.Invoke(record, Tables.GetGameDataWithID<EquipmentData>(record.ID));
}
