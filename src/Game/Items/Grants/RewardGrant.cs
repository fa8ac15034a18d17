using Velmoor.Game.CoreRunes;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.Items.Grants;

/// <summary>Gives the entries of one reward, each in its own way, and collects the cards that show them.</summary>
internal sealed class RewardGrant
{
    /// <summary>Gloves scrolls are never drawn.</summary>
    private static readonly CurrencyType[] UpgradeMaterialTypes =
    [
        CurrencyType.WeaponScroll, CurrencyType.ArmorScroll, CurrencyType.BootsScroll,
        CurrencyType.HelmetScroll, CurrencyType.AmuletScroll, CurrencyType.RingScroll,
    ];

    /// <summary>Made for the view: none of them is a stored record.</summary>
    public List<GameItem> Shown { get; } = [];

    public static bool CanGive(GetItem item) => item.itemType switch
    {
        ItemType.Skills => RewardRows.Skill(item) is not null,
        ItemType.UniqueEquipment => RewardRows.Equipment(item) is not null,
        ItemType.MonthlyUniqueEquipment => RewardRows.MonthlyEquipment() is not null,
        ItemType.Hero => RewardRows.HeroID(item) is not null,
        ItemType.RawItem => RewardRows.Material(item) is { } row && (CoreRuneFeature.IsEnabled || !CoreRuneFeature.IsMaterialId(row.ID)),
        ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment =>
            RewardRows.EquipmentPool(item.itemType).Count > 0,
        ItemType.LowRaritySkill or ItemType.HighRaritySkill or ItemType.AllRaritySkill => RewardRows.SkillPool(item.itemType).Count > 0,
        ItemType.Experience => true,
        _ => IsCurrency(item.itemType, out _),
    };

    public void Give(GetItem item)
    {
        switch (item.itemType)
        {
            case ItemType.Skills: GiveSkill(RewardRows.Skill(item), Math.Max(1, item.value)); break;
            case ItemType.LowRaritySkill or ItemType.HighRaritySkill: DrawSkills(item.itemType, draws: 1, cards: item.value); break;
            case ItemType.AllRaritySkill: DrawSkills(item.itemType, draws: item.value, cards: 1); break;
            case ItemType.UniqueEquipment: GiveNamedPiece(item); break;
            case ItemType.MonthlyUniqueEquipment: GiveMonthlyPiece(); break;
            case ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment:
                DrawPieces(item);
                break;
            case ItemType.Experience: GiveExperience(GetItemsData.ResolveRewardAmount(item)); break;
            case ItemType.Hero: GiveHero(item); break;
            case ItemType.RawItem: GiveMaterial(item); break;
            case ItemType.UpgradeMaterials: DrawScrolls(item.value); break;
            case var type when IsCurrency(type, out var currency):
                GiveCurrency(currency, item.value, stacks: type is ItemType.SilverSkillKey or ItemType.MagicSkillKey);
                break;
            default:
                Log.Warning($"[GetItemHandler] Unsupported reward item type '{item.itemType}' from source reward entry. "
                    + $"value={item.value}, {Reference(item)}");
                break;
        }
    }

    /// <summary>A plain key has the icon of a dungeon key, but is never given.</summary>
    private static bool IsCurrency(ItemType type, out CurrencyType currency) =>
        GetItemsData.TryGetCurrencyType(type, out currency) && type != ItemType.Key;

    private static string Reference(GetItem item) => $"itemID={item.itemID}, itemKey='{item.itemKey}'";

    private void GiveCurrency(CurrencyType currency, int amount, bool stacks)
    {
        ItemSystem.GetCurrency(currency, amount);
        if (stacks && Shown.OfType<CurrencyItem>().FirstOrDefault(card => card.currencyType == currency) is { } earlier)
            earlier.amount += amount;
        else
            Shown.Add(new CurrencyItem { currencyType = currency, amount = amount });
    }

    private void DrawScrolls(int count)
    {
        foreach (var (currency, drawn) in Enumerable.Range(0, Math.Max(0, count)).CountBy(static _ => Dice.Pick(UpgradeMaterialTypes)))
            GiveCurrency(currency, drawn, stacks: true);
    }

    private void GiveExperience(int amount)
    {
        PartySaveData.GetPartySaveData().AddExperience(amount);
        Shown.Add(new ExperienceRewardItem { amount = amount });
    }

    private void GiveSkill(SkillData? row, int cards)
    {
        if (row is null)
        {
            Log.Warning("Failed to grant skill reward because itemID/key is missing or invalid.");
            return;
        }

        ItemSystem.GetNewSkill(row.ID, cards, isNew: true);
        Shown.Add(new SkillSaveData { KEY = ItemSystem.KeyOf(row.ID), ID = row.ID, amount = cards, Amount = cards });
    }

    private void DrawSkills(ItemType kind, int draws, int cards)
    {
        var pool = RewardRows.SkillPool(kind);
        for (var i = 0; i < draws && pool.Count > 0; i++)
            GiveSkill(Dice.Pick(pool), cards);
    }

    private void GivePiece(EquipmentData row, int tier)
    {
        var piece = ItemSystem.GetNewUniqueEquipment(row.ID, tier);
        Shown.Add(new UniqueEquipmentSaveData { KEY = piece.KEY, ID = row.ID, amount = 1, Tier = tier });
    }

    /// <summary>One piece, whatever the entry's count says.</summary>
    private void GiveNamedPiece(GetItem item)
    {
        if (RewardRows.Equipment(item) is { } row)
            GivePiece(row, item.tier);
        else
            Log.Warning($"Failed to grant unique equipment reward. {Reference(item)}");
    }

    private void GiveMonthlyPiece()
    {
        if (RewardRows.MonthlyEquipment() is { } row)
            GivePiece(row, tier: 0);
        else
            Log.Warning("Failed to grant monthly unique equipment because battle pass monthly unique equipment data is missing or invalid.");
    }

    private void DrawPieces(GetItem item)
    {
        var pool = RewardRows.EquipmentPool(item.itemType);
        var tiers = TierDropTable.Of(item.itemType);
        for (var i = 0; i < item.value && pool.Count > 0; i++)
            GivePiece(Dice.Pick(pool), tiers.RollTier());
    }

    private static void GiveHero(GetItem item)
    {
        if (RewardRows.HeroID(item) is { } id)
            HeroSaveData.UnlockHero(id);
        else
            Log.Warning("Failed to grant hero reward because itemID/key is missing or invalid.");
    }

    private void GiveMaterial(GetItem item)
    {
        if (RewardRows.Material(item) is not { } row)
        {
            Log.Warning($"Failed to grant raw item reward because itemID/key is missing or invalid. {Reference(item)}");
            return;
        }

        ItemSystem.GetRawItem(row.ID, item.value);
        Shown.Add(new RawItemSaveData { KEY = ItemSystem.KeyOf(row.ID), ID = row.ID, amount = item.value });
    }
}
