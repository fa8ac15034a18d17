using Velmoor.Engine.Sprites;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Wanted;

/// <summary>The foes that have a poster, in the order in which they are to be hunted, and what each of them pays.</summary>
public static class WantedList
{
    [ThreadStatic] private static IReadOnlyList<CharacterData>? _table;
    [ThreadStatic] private static CharacterData[]? _wanted;

    /// <summary>Whether a poster waits for its stamp. Others ask this every frame.</summary>
    public static bool HasPendingPresentation => Array.Exists(GetObjectives(), static foe => IsPending(foe));

    public static CharacterData[] GetObjectives()
    {
        var table = GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<CharacterData>() : null;
        if (_wanted is null || table != _table)
        {
            _table = table;
            _wanted = [.. (table ?? []).Where(IsWanted).OrderBy(static row => row.MainObjectiveOrder).ThenBy(static row => row.ID)];
        }

        return _wanted;
    }

    public static bool IsWanted(CharacterData row) => row.MainObjectiveOrder > 0;

    public static CharacterData? GetObjective(int enemyId) => Array.Find(GetObjectives(), foe => foe.ID == enemyId);

    public static CharacterData? GetCurrentObjective() => Array.Find(GetObjectives(), static foe => !IsCompleted(GetProgress(foe)));

    /// <summary>Who is still at large. A beaten boss stays the current objective until the hero has left his room and is paid.</summary>
    internal static CharacterData? FindNext() => Array.Find(GetObjectives(), static foe => GetProgress(foe) is not { Defeated: true });

    /// <summary>One that names the foe and his place, if possible in the difficulty that is played.</summary>
    internal static MissionData? FindMission(CharacterData foe)
    {
        var missions = (MainMissionSaveData.Rows ?? []).Where(mission => mission.DataID == foe.Key).ToList();
        return missions.Find(static mission => mission.CountsInCurrentTier()) ?? missions.FirstOrDefault();
    }

    public static CharacterData[] GetPendingPresentationObjectives() => Array.FindAll(GetObjectives(), IsPending);

    /// <summary>Null until the foe is met.</summary>
    public static MainObjectiveProgressSaveData? GetProgress(CharacterData foe) =>
        SaveHandler.GetWithKey<MainObjectiveProgressSaveData>(foe.Key);

    /// <summary>A new record is not stored yet.</summary>
    public static MainObjectiveProgressSaveData GetOrCreateProgress(CharacterData foe) =>
        GetProgress(foe) ?? new MainObjectiveProgressSaveData { KEY = foe.Key, EnemyID = foe.ID };

    public static bool IsCompleted(MainObjectiveProgressSaveData? progress) => progress is { Defeated: true, RewardClaimed: true };

    public static List<GetItem> ResolveRewardItems(CharacterData foe)
    {
        var key = foe.MainObjectiveRewardGetItemsDataKey.Trim();
        if (key.Length == 0)
            return [];
        if (IAPData.TryParseSingleRewardKey(key, out var type, out var amount))
            return amount > 0 ? [new GetItem { itemType = type, value = amount }] : [];
        if (GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(key) is { } row)
            return GetItemsData.FetchGetItemList(row.GetItems);

        Log.Warning($"[MainObjectiveFeature] Objective '{foe.Key}' references missing GetItemsData '{key}'.");
        return [];
    }

    public static string GetRewardSummary(CharacterData foe) =>
        ResolveRewardItems(foe) is { Count: > 0 } rewards ? string.Join("  ", rewards.Select(FormatRewardItem)) : "Reward unavailable";

    public static string FormatRewardItem(GetItem item)
    {
        var tag = item.itemType != ItemType.UpgradeMaterials && GetItemsData.TryGetCurrencyType(item.itemType, out var currency)
            ? CurrencyItem.GetSpriteTag(currency)
            : ((ItemLook.Of(item).Icon as IconSprite)?.Name ?? "Gift").AsSpriteTag();
        return $"{tag}{GetItemsData.ResolveRewardAmount(item)}";
    }

    public static Sprite? LoadEnemyIcon(CharacterData foe)
    {
        var path = foe.EnemyIconPath.Trim();
        if (path.Length == 0)
            return null;

        var icon = Icons.Find(path);
        if (icon is null)
            Log.Warning($"[MainObjectiveFeature] There is no icon '{path}' for the poster of '{foe.Key}'.");
        return icon;
    }

    /// <summary>Pays for a defeated foe, once, and without a view: the poster shows it.</summary>
    internal static void ClaimReward(CharacterData foe)
    {
        if (GetProgress(foe) is not { Defeated: true, RewardClaimed: false } progress)
            return;
        if (ResolveRewardItems(foe) is not { Count: > 0 } rewards)
            return;

        progress.RewardClaimed = true;
        SaveHandler.Set(progress);
        GetItemHandler.GetItemsFromCodeSilently(rewards);
    }

    private static bool IsPending(CharacterData foe) => GetProgress(foe) is { Defeated: true, DefeatPresentationSeen: false };
}
