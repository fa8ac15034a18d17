/*
 * Turns the text of a reward into GetItem entries, and tells what such an entry means: its row,
 * amount, icon or currency. FetchGetItemList splits the text, ParseItemType finds the kind of each
 * token, and CreateGetItem reads the argument, with the help of SetReference where it names a row.
 * The Resolve methods work on finished entries and look up rows or the party only when asked. Two
 * switches lead from kinds of things to currencies and back, but are not exact opposites.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Velmoor.Engine.Sprites;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Cards;

namespace Velmoor.Game.Items.Rows;

/// <summary>
/// A reward, written as a list: Gold(500); GetSkill(Stomp); GetEquipment(OldRoot:3:1). Gold(2 min) gives what two minutes of play bring,
/// and scrolls can be written like that, too: see <see cref="MinuteOfPlay"/>.
/// </summary>
[Table("GetItemsData")]
public sealed class GetItemsData : IGameData
{
    /// <summary>The key of an entry that gives whole levels of experience.</summary>
    public const string LevelRewardMarker = "__LEVEL_REWARD__";

    /// <summary>
    /// Makes a key of something that looks like a number: in a reference "12" is the ID 12,
    /// "string:12" the key "12".
    /// </summary>
    private const string KeyPrefix = "string:";

    public int ID { get; init; }
    public string Key { get; init; } = "";

    [Reward]
    public string GetItems { get; init; } = "";

    /// <summary>How the reward is shown: 0 as it fits, 1 as an opened chest, 2 in short.</summary>
    [Within(0, 2)]
    public int GetItemViewID { get; init; }

    public string PrefabPath { get; init; } = "";

    /// <summary>Reads a reward. An entry that nobody understands is reported and left out.</summary>
    public static List<GetItem> FetchGetItemList(string? text)
    {
        var items = new List<GetItem>();
        foreach (var entry in DelimitedStringParser.SplitEntries(text))
        {
            // "GetSkill(Stomp)" becomes "GetSkill" and "Stomp)", whose bracket is trimmed off
            // below. No opening bracket, or a second one, gives another count than 2, and the
            // entry is left out as malformed.
            var parts = entry.Split('(');
            var token = parts[0].Trim();
            if (ParseItemType(token) is var type && type == ItemType.None)
                Log.Warning($"[GetItemsData] Unsupported reward token '{token}' in '{text}'.");
            else if (parts.Length != 2)
                Log.Warning($"[GetItemsData] Malformed reward entry '{entry}' in '{text}'.");
            else if (CreateGetItem(token, type, parts[1].Trim().TrimEnd(')')) is var item && !IsSwitchedOff(item))
                items.Add(item);
        }

        return items;
    }

    /// <summary>The kind of thing that a token of a reward, or a cell of another table, stands for.</summary>
    public static ItemType ParseItemType(string? token) => token?.Trim().ToLowerInvariant() switch
    {
        "monthlypet" => ItemType.MonthlyUniqueEquipment,
        "gethero" => ItemType.Hero,
        "getskill" => ItemType.Skills,
        "getexp" or "getlv" => ItemType.Experience,
        "getequipment" => ItemType.UniqueEquipment,
        "getrawitem" => ItemType.RawItem,
        "recipetoken" or "craftingrecipetoken" => ItemType.CraftingRecipe,
        "randomupgradematerial" => ItemType.UpgradeMaterials,
        _ => Names.Parse<ItemType>(token),
    };

    /// <summary>
    /// Goes by the token and not by the type, because tokens of one type can take different
    /// arguments: "getexp" reads an amount in the default case, "getlv" a number of levels. Case
    /// doesn't matter, but spaces around the token do, so the caller trims it.
    /// </summary>
    public static GetItem CreateGetItem(string token, ItemType type, string argument)
    {
        var item = new GetItem { itemType = type, value = 1 };
        switch (token.ToLowerInvariant())
        {
            case "getequipment":
                // "OldRoot:3:1" leaves "3" and "1": tier 3, one piece. A tier beyond the highest
                // is lowered to it, one below 0 becomes 0.
                var rest = SetReference(item, argument);
                if (TryReadInt(rest.ElementAtOrDefault(0), out var tier))
                    item.tier = Math.Clamp(tier, 0, GameValue.MaxUniqueEquipmentTier);
                // Without a readable number the value stays 1, and 0 or less is raised to 1.
                if (TryReadInt(rest.ElementAtOrDefault(1), out var pieces))
                    item.value = Math.Max(1, pieces);
                break;
            case "getskill" or "getrawitem":
                // Only one number counts after the reference: "Stomp" gives 1, "Stomp:4" gives 4.
                if (TryReadInt(SetReference(item, argument).ElementAtOrDefault(0), out var count))
                    item.value = Math.Max(1, count);
                break;
            case "gethero":
                var hero = WithoutPrefix(argument, out _);
                if (TryReadInt(hero, out var heroID))
                    item.itemID = heroID;
                else
                    item.itemKey = hero;
                break;
            case "getlv":
                // By this key IsLevelBasedExperience knows the entry, and ResolveRewardAmount then
                // prices levelValue and passes over value.
                item.itemKey = LevelRewardMarker;
                // The invariant culture reads "1.5" alike on every machine, whatever decimal sign
                // the player's system uses.
                if (float.TryParse(argument, NumberStyles.Float, CultureInfo.InvariantCulture, out var levels))
                    item.levelValue = MathF.Max(0.01f, levels);
                // Whole levels, rounded up: 1.5 gives 2, and 0.25 gives 1.
                item.value = Math.Max(1, (int)MathF.Ceiling(item.levelValue));
                break;
            default:
                // A plain number is kept as written, even 0 or less, which ResolveRewardAmount
                // later counts as 1. Other text, such as "2 min", is read by MinuteOfPlay for this
                // type. Only LowUniqueEquipmentWithoutWeapon may have an empty argument without
                // going there; it keeps the value 1.
                if (TryReadInt(argument, out var amount))
                    item.value = amount;
                else if (type != ItemType.LowUniqueEquipmentWithoutWeapon || !string.IsNullOrWhiteSpace(argument))
                    item.value = MinuteOfPlay.Read(argument, type);
                break;
        }

        return item;
    }

    public static bool IsLevelBasedExperience(GetItem? item) => item is { itemType: ItemType.Experience, itemKey: LevelRewardMarker };

    /// <summary>The row that an entry means, by ID and else by key.</summary>
    public static T? ResolveRewardData<T>(GetItem? item) where T : class, IGameData
    {
        // Null can thus also mean that the game data is not ready yet, not only that there is no
        // such row.
        if (item is null || !GameDataManager.IsInitialized)
            return null;
        // An ID below 0 counts as not set, while 0 is looked up. The key is tried also when an ID
        // is set but finds no row.
        var byID = item.itemID >= 0 ? GameDataManager.Instance.GetGameDataWithID<T>(item.itemID) : null;
        return byID ?? (string.IsNullOrWhiteSpace(item.itemKey) ? null : GameDataManager.Instance.GetGameDataWithKey<T>(item.itemKey));
    }

    /// <summary>How much an entry gives. Levels are priced by where the party stands now.</summary>
    public static int ResolveRewardAmount(GetItem? item)
    {
        // No entry gives 0, but an entry gives at least 1 if it isn't made of levels. Levels of 0
        // or less are priced as one level.
        if (item is null)
            return 0;
        return IsLevelBasedExperience(item)
            ? PartySaveData.GetPartySaveData().GetExperienceForLevelGain(item.levelValue > 0f ? item.levelValue : 1f)
            : Math.Max(1, item.value);
    }

    public static bool TryResolveRewardIcon(GetItem item, [NotNullWhen(true)] out Sprite? icon) => (icon = ItemLook.Of(item).Icon) is not null;

    public static Sprite? GetCurrencyIcon(CurrencyType currency) => new CurrencyItem { currencyType = currency }.GetSpriteIcon();

    /// <summary>The currency in which the wallet keeps a kind of thing.</summary>
    public static bool TryGetCurrencyType(ItemType itemType, out CurrencyType currency)
    {
        // Nullable, so that a kind which the wallet doesn't keep can be told from Gold.
        CurrencyType? found = itemType switch
        {
            ItemType.Gems => CurrencyType.Gem,
            ItemType.Gold => CurrencyType.Gold,
            ItemType.Stamina => CurrencyType.Stamina,
            ItemType.Key or ItemType.DungeonKey => CurrencyType.EndlessDungeonPremiumKey,
            ItemType.UpgradeMaterial_Weapon or ItemType.UpgradeMaterials => CurrencyType.WeaponScroll,
            ItemType.UpgradeMaterial_Helmet => CurrencyType.HelmetScroll,
            ItemType.UpgradeMaterial_Armor => CurrencyType.ArmorScroll,
            ItemType.UpgradeMaterial_Gloves => CurrencyType.GlovesScroll,
            ItemType.UpgradeMaterial_Ring => CurrencyType.RingScroll,
            ItemType.UpgradeMaterial_Amulet => CurrencyType.AmuletScroll,
            ItemType.UpgradeMaterial_Boots => CurrencyType.BootsScroll,
            ItemType.SilverKey => CurrencyType.SilverKey,
            ItemType.MagicKey => CurrencyType.MagicKey,
            ItemType.CraftingRecipe => CurrencyType.CraftingRecipe,
            ItemType.SilverSkillKey => CurrencyType.SilverSkillKey,
            ItemType.MagicSkillKey => CurrencyType.MagicSkillKey,
            _ => null,
        };
        // Gold only fills the out value when nothing was found, so callers have to go by the
        // returned bool.
        currency = found ?? CurrencyType.Gold;
        return found is not null;
    }

    /// <summary>The way back, which is not everywhere the same: several things are kept in one currency.</summary>
    public static bool TryGetItemType(CurrencyType currency, out ItemType itemType)
    {
        // Where several kinds share a currency, one of them is chosen: Key is kept as
        // EndlessDungeonPremiumKey and comes back as DungeonKey, UpgradeMaterials comes back as
        // UpgradeMaterial_Weapon.
        itemType = currency switch
        {
            CurrencyType.Gold => ItemType.Gold,
            CurrencyType.Gem => ItemType.Gems,
            CurrencyType.Stamina => ItemType.Stamina,
            CurrencyType.EndlessDungeonPremiumKey => ItemType.DungeonKey,
            CurrencyType.SilverKey => ItemType.SilverKey,
            CurrencyType.MagicKey => ItemType.MagicKey,
            CurrencyType.WeaponScroll => ItemType.UpgradeMaterial_Weapon,
            CurrencyType.ArmorScroll => ItemType.UpgradeMaterial_Armor,
            CurrencyType.BootsScroll => ItemType.UpgradeMaterial_Boots,
            CurrencyType.HelmetScroll => ItemType.UpgradeMaterial_Helmet,
            CurrencyType.AmuletScroll => ItemType.UpgradeMaterial_Amulet,
            CurrencyType.RingScroll => ItemType.UpgradeMaterial_Ring,
            CurrencyType.GlovesScroll => ItemType.UpgradeMaterial_Gloves,
            CurrencyType.CraftingRecipe => ItemType.CraftingRecipe,
            CurrencyType.SilverSkillKey => ItemType.SilverSkillKey,
            CurrencyType.MagicSkillKey => ItemType.MagicSkillKey,
            _ => ItemType.None,
        };
        return itemType != ItemType.None;
    }

    /// <summary>
    /// Materials of core runes are left out without a warning while that feature is off, since
    /// their entries are well written. Both ID and key are checked, because SetReference fills only
    /// one of them.
    /// </summary>
    private static bool IsSwitchedOff(GetItem item) =>
        !CoreRuneFeature.IsEnabled && item.itemType == ItemType.RawItem
        && (CoreRuneFeature.IsMaterialId(item.itemID) || CoreRuneFeature.IsMaterialKey(item.itemKey));

    /// <summary>Reads "OldRoot:3:1": the row first, an ID unless "string:" stands before it. Gives what follows.</summary>
    private static string[] SetReference(GetItem item, string argument)
    {
        // The prefix has a colon of its own and must be gone before the split: "string:12:3"
        // becomes "12" and "3", where otherwise "string" would be taken for the row.
        var parts = WithoutPrefix(argument, out var isKey).Split(':');
        var reference = parts[0].Trim();
        if (!isKey && TryReadInt(reference, out var id))
            item.itemID = id;
        else
            item.itemKey = reference;
        // Empty when nothing follows the reference; callers read it with ElementAtOrDefault, and
        // TryReadInt refuses the null they then get.
        return parts[1..];
    }

    private static string WithoutPrefix(string argument, out bool hadPrefix)
    {
        argument = argument.Trim();
        // Case doesn't matter, and spaces on both sides of the prefix are dropped: " String:
        // OldRoot" gives "OldRoot".
        hadPrefix = argument.StartsWith(KeyPrefix, StringComparison.OrdinalIgnoreCase);
        return hadPrefix ? argument[KeyPrefix.Length..].Trim() : argument;
    }

    /// <summary>
    /// False for null, empty text, fractions and numbers beyond an int. The value is then 0, so
    /// callers use it only after true and otherwise keep their default.
    /// </summary>
    private static bool TryReadInt(string? text, out int value) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value);
}
