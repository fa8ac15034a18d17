using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Cards;

/// <summary>What a card shows of an item, whether it is owned, granted or only promised.</summary>
/// <param name="Rarity">Which of the cards' colours, from 0 for common.</param>
/// <param name="FitsNobody">A weapon that none of the player's heroes can hold.</param>
public readonly record struct ItemLook(Sprite? Icon, string Name, int Rarity, bool FitsNobody = false)
{
    /// <summary>For where it has a price: nobody should pay first and then find out.</summary>
    public string NameWithWarning => FitsNobody ? $"{Name}\n{Translate.T("EquipmentView_FitsNobody").RedIf(true).SizeChange(28)}" : Name;

    public static ItemLook Of(CurrencyType currency) => Of(new CurrencyItem { currencyType = currency });

    public static ItemLook Of(RawItemData material) => new(material.GetIcon(), Translate.T("Items/" + material.Key), material.Rarity);

    public static ItemLook Of(EquipmentData piece, int tier) =>
        new(piece.GetIcon(), Translate.T("Equipments/EquipmentName_" + piece.Key), GameValue.ConvertTierToRarityIndex(tier),
            FitsNobody: !EquipmentActions.FitsAnyHero(piece));

    public static ItemLook Of(SkillData skill) => new(skill.GetIcon(), Translate.T($"Skills/{skill.Key}_Name"), skill.Rarity + 1);

    public static ItemLook Of(GameItem item) => item switch
    {
        RawItemSaveData material when Row<RawItemData>(material.ID) is { } row => Of(row),
        SkillSaveData skill when Row<SkillData>(skill.ID) is { } row => Of(row),
        EquipmentSaveData piece when Row<EquipmentData>(piece.ID) is { } row => Of(row, piece.Tier),
        _ => new(item.GetSpriteIcon(), item.GetItemName(), item.GetItemRarity()),
    };

    /// <summary>What is drawn by chance shows what it is drawn from.</summary>
    public static ItemLook Of(GetItem reward) => reward.itemType switch
    {
        ItemType.RawItem when RewardRows.Material(reward) is { } row => Of(row),
        ItemType.Skills when RewardRows.Skill(reward) is { } row => Of(row),
        _ when PieceOf(reward) is { } row => Of(row, reward.tier),
        ItemType.Hero when RewardRows.HeroID(reward) is { } id => new(UIController.GetHeroIcon(id), Translate.T("Rewards/Hero"), 4),
        ItemType.Experience => Of(new ExperienceRewardItem()),
        ItemType.DailyExperience => new("GoldStar", Translate.T("Items/Experience"), 0),
        ItemType.UpgradeMaterials => new("ScrollCrate", Translate.T("Rewards/SomeScrolls"), 0),
        ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon => new("Equipment", Translate.T("Rewards/SomePiece"), 0),
        ItemType.HighUniqueEquipment => new("Equipment", Translate.T("Rewards/SomeFinePiece"), 2),
        ItemType.LowRaritySkill or ItemType.AllRaritySkill => new("Skills", Translate.T("Rewards/SomeSkill"), 1),
        ItemType.HighRaritySkill => new("Skills", Translate.T("Rewards/SomeFineSkill"), 3),
        var type when GetItemsData.TryGetCurrencyType(type, out var currency) => Of(currency),
        _ => new("Gift", "", 0),
    };

    /// <summary>The piece of equipment that a reward promises; null for all else.</summary>
    internal static EquipmentData? PieceOf(GetItem reward) => reward.itemType switch
    {
        ItemType.UniqueEquipment or ItemType.Mount or ItemType.MonthlyMount => RewardRows.Equipment(reward),
        ItemType.MonthlyUniqueEquipment => RewardRows.MonthlyEquipment(),
        _ => null,
    };

    private static T? Row<T>(int id) where T : class, IGameData => GameDataManager.Instance.GetGameDataWithID<T>(id);
}
