using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>
/// Rolls the potion and the scroll of a kill, throws drops into the world, and keeps those that lie around from becoming
/// too many. Only that last duty needs one of these in the scene.
/// </summary>
public sealed class DropItemManager : Singleton
{
    /// <summary>Gloves scrolls never drop.</summary>
    private static readonly CurrencyType[] Scrolls =
    [
        CurrencyType.WeaponScroll, CurrencyType.ArmorScroll, CurrencyType.BootsScroll,
        CurrencyType.HelmetScroll, CurrencyType.RingScroll, CurrencyType.AmuletScroll,
    ];

    [ThreadStatic] private static List<DropItem>? _registered; // the oldest is first

    private float _nextCleanupTime;

    public static DropItemManager? Instance => Newest<DropItemManager>();
    public static IReadOnlyList<DropItem> AllDropItems => Registered;

    /// <summary>Multiplies the chances of potions and scrolls, for those who test.</summary>
    public static float DebugDropRateMultiplier => DebugDropRate.Multiplier;

    /// <summary>Off leaves all drops but potions lying for ever, however many they are.</summary>
    public bool EnableDropCleanupFeature { get; set; } = true;
    public float CleanupIntervalSeconds { get; set; } = 0.5f;

    public bool ManagePotionDropLifetime { get; set; } = true;
    public float PotionDropLifetimeSeconds { get; set; } = 180f;

    public bool ReducePotionDropChanceWhenCrowded { get; set; } = true;
    public int MaxPotionsBeforeDropChanceReduction { get; set; } = 8;
    public float PotionDropChanceMultiplierPerExtraPotion { get; set; } = 0.85f;

    public bool ManageDropLifetimes { get; set; } = true;
    public float DefaultDropLifetimeSeconds { get; set; } = 120f;

    /// <summary>Below 0 for ever.</summary>
    public float ProtectedDropLifetimeSeconds { get; set; } = 600f;

    /// <summary>0 for any number.</summary>
    public int MaxManagedDropItems { get; set; } = 140;

    /// <summary>0 merges nothing.</summary>
    public float CurrencyMergeRadius { get; set; } = 1.2f;

    private static List<DropItem> Registered => _registered ??= [];

    protected override void OnFrameUpdate()
    {
        if (Time.Now < _nextCleanupTime)
            return;

        _nextCleanupTime = Time.Now + CleanupIntervalSeconds;
        Registered.RemoveAll(static drop => !drop.Exists());
        if (EnableDropCleanupFeature && CurrencyMergeRadius > 0f)
            DropCleanup.MergeCurrencies(Registered, CurrencyMergeRadius);

        var allExpire = EnableDropCleanupFeature && ManageDropLifetimes;
        if (allExpire || ManagePotionDropLifetime)
            DropCleanup.Expire(Registered, onlyPotions: !allExpire);
        if (EnableDropCleanupFeature && MaxManagedDropItems > 0)
            DropCleanup.Limit(Registered, MaxManagedDropItems);
    }

    /// <summary>The two chances of a kill, by the row of the area.</summary>
    public static void RollDropItem(Vector3 spawnPoint, GameActor? killed)
    {
        if (GameDataManager.Instance.GetGameDataWithKey<DropItemsData>(LevelManager.Instance?.CurrentAreaData?.DropItemsData) is not { } chances)
            return;

        var rate = DebugDropRateMultiplier * DifficultySystem.ApplyItemDropBonus(1f);
        if (Dice.Value < chances.GetPotionDropProbability(rate, GetPotionDropChanceMultiplier()))
            DropPotion(spawnPoint);
        if (Dice.Value < chances.GetUpgradeMaterialDropProbability(rate))
            DropUpgradeMaterials(spawnPoint, ShouldAutoPickUpDrops(killed));
    }

    /// <summary>What a boss drops comes to the hero by itself.</summary>
    public static bool ShouldAutoPickUpDrops(GameActor? source) => source is Enemy { CharacterData.IsBoss: EnemyType.Boss };

    /// <summary>Makes a registered drop at a place. It is still to be initialized and thrown.</summary>
    public static T Spawn<T>(string template, Vector3 point) where T : DropItem => Template.Named(template).Instantiate(point).Get<T>();

    public static DropItem DropPotion(Vector3 dropPoint) => Toss(Spawn<DropItem>("DropItem_Potion", dropPoint), "Potion", amount: 0);

    public static DropItem DropDungeonKey(Vector3 dropPoint) => Toss(Spawn<DropItem>("DropItem_DungeonKey", dropPoint), "Dungeon Key", amount: 1);

    public static DropItem DropUpgradeMaterials(Vector3 dropPoint, bool autoPickUp = false)
    {
        var scroll = Dice.Pick(Scrolls);
        GetItemsData.TryGetItemType(scroll, out var kind);
        var drop = Spawn<DropItemCurrency_UpgradeMaterial>("DropItem_UpgradeMaterial", dropPoint);
        drop.SetUpgradeMaterialType(kind);
        return Toss(drop, scroll.ToString(), amount: 1, autoPickUp);
    }

    public static DropItem DropRawItem(Vector3 dropPoint, RawItemData material, int amount, bool autoPickUp = false)
    {
        var drop = Spawn<DropItem_RawItem>("DropItem_RawItem", dropPoint);
        drop.Bind(material);
        return Toss(drop, material.Key, amount, autoPickUp);
    }

    /// <summary>One coin that is worth so much.</summary>
    public static DropItem DropGold(Vector3 dropPoint, int amount, bool isLarge = false, bool autoPickUp = false) =>
        Toss(Spawn<DropItem>(isLarge ? "DropItem_Gold_10" : "DropItem_Gold_1", dropPoint), "Gold", amount, autoPickUp);

    /// <summary>Files a drop under another kind. It keeps its age.</summary>
    public static void RegisterDropItem(ItemType type, DropItem dropItem)
    {
        dropItem.SetDropManagerItemType(type);
        RegisterDropItem(dropItem);
    }

    public static void RegisterDropItem(DropItem dropItem)
    {
        if (dropItem.Record is null)
            Registered.Add(dropItem);

        var record = dropItem.Record ??= new ManagedDropItem();
        record.ProtectFromCapacityCleanup = ShouldProtectFromCapacityCleanup(dropItem);
        record.LifetimeSeconds = dropItem.DropLifetimeOverrideSeconds >= 0f
            ? dropItem.DropLifetimeOverrideSeconds
            : Instance?.ResolveLifetimeSeconds(dropItem) ?? -1f;
    }

    public static void RemoveFromAllItems(DropItem dropItem)
    {
        if (dropItem.Record is not null)
            Registered.Remove(dropItem);
        dropItem.Record = null;
    }

    /// <summary>Potions become rarer while many lie around.</summary>
    public static float GetPotionDropChanceMultiplier()
    {
        if (Instance is not { ReducePotionDropChanceWhenCrowded: true } manager)
            return 1f;

        var extraPotions = Math.Max(0, CountManagedPotionDrops() - manager.MaxPotionsBeforeDropChanceReduction);
        return MathF.Pow(manager.PotionDropChanceMultiplierPerExtraPotion, extraPotions);
    }

    public static int CountManagedPotionDrops() =>
        Registered.Count(static drop => drop.Exists() && drop is { DropManagerItemType: ItemType.Potion, IsPickUpTriggered: false });

    /// <summary>To the hero who leads.</summary>
    public static DropItem? GetClosestDropItem() => DropItem.Leader is { } leader
        ? Registered.Where(static drop => drop.Exists()).MinBy(drop => Vector3.Distance(drop.Transform.Position, leader.Transform.Position))
        : null;

    /// <summary>From 0 for common to 3 for legendary.</summary>
    public static int RollItemRarity() => Dice.Range(0, 100) switch { < 83 => 0, < 93 => 1, < 98 => 2, _ => 3 };

    public static string GetRomanNeural(int tier) => tier is >= 0 and <= 5 ? GameValue.ConvertToRomanNumeral(tier + 1) : "--";

    private static DropItem Toss(DropItem drop, string itemName, int amount, bool autoPickUp = false)
    {
        drop.Initialize(Translate.T("Items/" + itemName), amount);
        drop.SetAutoPickUpOnLanding(autoPickUp);
        drop.PlayDropAnimationWithScatter();
        drop.FallForHero();
        return drop;
    }

    private static bool ShouldProtectFromCapacityCleanup(DropItem drop) =>
        drop.ProtectedFromDropCleanup || drop is DropItem_Unique
        || drop.DropManagerItemType is ItemType.Hero or ItemType.UniqueEquipment or ItemType.MonthlyUniqueEquipment
            or ItemType.Mount or ItemType.MonthlyMount or ItemType.DungeonKey;

    private float ResolveLifetimeSeconds(DropItem drop)
    {
        if (drop.DropManagerItemType == ItemType.Potion && ManagePotionDropLifetime)
            return PotionDropLifetimeSeconds;
        return ShouldProtectFromCapacityCleanup(drop) ? ProtectedDropLifetimeSeconds : DefaultDropLifetimeSeconds;
    }
}
