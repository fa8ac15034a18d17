using Velmoor.Engine.Sprites;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Wanted;

/// <summary>The foes that have a poster, in the order in which they are to be hunted, and what each of them pays.</summary>
public static class WantedList
{
    [ThreadStatic] private static IReadOnlyList<CharacterData>? _table;
    [ThreadStatic] private static CharacterData[]? _objectives;

    /// <summary>Whether a poster waits for its stamp. Others ask this every frame.</summary>
    public static bool HasPendingPresentation => Array.Exists(GetObjectives(), static objective => IsPending(objective));

    public static CharacterData[] GetObjectives()
    {
        var table = GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<CharacterData>() : null;
        if (_objectives is null || table != _table)
        {
            _table = table;
            _objectives = [.. (table ?? []).Where(IsWanted).OrderBy(static row => row.MainObjectiveOrder).ThenBy(static row => row.ID)];
        }

        return _objectives;
    }

    public static bool IsWanted(CharacterData row) => row.MainObjectiveOrder > 0;

    public static CharacterData? GetObjective(int enemyId) => Array.Find(GetObjectives(), objective => objective.ID == enemyId);

    public static CharacterData? GetCurrentObjective() => Array.Find(GetObjectives(), static objective => !IsCompleted(GetProgress(objective)));

    public static CharacterData[] GetPendingPresentationObjectives() => Array.FindAll(GetObjectives(), IsPending);

    /// <summary>Null until the foe is met.</summary>
    public static MainObjectiveProgressSaveData? GetProgress(CharacterData objective) =>
        SaveHandler.GetWithKey<MainObjectiveProgressSaveData>(objective.Key);

    /// <summary>A new record is not stored yet.</summary>
    public static MainObjectiveProgressSaveData GetOrCreateProgress(CharacterData objective) =>
        GetProgress(objective) ?? new MainObjectiveProgressSaveData { KEY = objective.Key, EnemyID = objective.ID };

    public static bool IsCompleted(MainObjectiveProgressSaveData? progress) => progress is { Defeated: true, RewardClaimed: true };

    public static List<GetItem> ResolveRewardItems(CharacterData objective)
    {
        var key = objective.MainObjectiveRewardGetItemsDataKey.Trim();
        if (key.Length == 0)
            return [];
        if (IAPData.TryParseSingleRewardKey(key, out var type, out var amount))
            return amount > 0 ? [new GetItem { itemType = type, value = amount }] : [];
        if (GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(key) is { } row)
            return GetItemsData.FetchGetItemList(row.GetItems);

        Log.Warning($"[MainObjectiveFeature] Objective '{objective.Key}' references missing GetItemsData '{key}'.");
        return [];
    }

    public static string GetRewardSummary(CharacterData objective) =>
        ResolveRewardItems(objective) is { Count: > 0 } rewards ? string.Join("  ", rewards.Select(FormatRewardItem)) : "Reward unavailable";

    public static string FormatRewardItem(GetItem item)
    {
        var tag = item.itemType != ItemType.UpgradeMaterials && GetItemsData.TryGetCurrencyType(item.itemType, out var currency)
            ? CurrencyItem.GetSpriteTag(currency)
            : ((ItemLook.Of(item).Icon as IconSprite)?.Name ?? "Gift").AsSpriteTag();
        return $"{tag}{GetItemsData.ResolveRewardAmount(item)}";
    }

    public static Sprite? LoadEnemyIcon(CharacterData objective)
    {
        var path = objective.EnemyIconPath.Trim();
        if (path.Length == 0)
            return null;

        var icon = Icons.Find(path);
        if (icon is null)
            Log.Warning($"[MainObjectiveFeature] There is no icon '{path}' for objective '{objective.Key}'.");
        return icon;
    }

    /// <summary>Pays for a defeated foe, once, and without a view: the poster shows it.</summary>
    internal static void ClaimReward(CharacterData objective)
    {
        if (GetProgress(objective) is not { Defeated: true, RewardClaimed: false } progress)
            return;
        if (ResolveRewardItems(objective) is not { Count: > 0 } rewards)
            return;

        progress.RewardClaimed = true;
        SaveHandler.Set(progress);
        GetItemHandler.GetItemsFromCodeSilently(rewards);
    }

    private static bool IsPending(CharacterData objective) => GetProgress(objective) is { Defeated: true, DefeatPresentationSeen: false };
}
