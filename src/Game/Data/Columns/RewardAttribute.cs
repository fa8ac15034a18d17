using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Data.Columns;

/// <summary>A list of rewards such as "Gold(500); GetSkill(Stomp)".</summary>
public sealed class RewardAttribute : ColumnAttribute
{
    public RewardAttribute() => IsList = true;

    public override string? Expect(string entry)
    {
        var parts = entry.Split('(');
        var type = GetItemsData.ParseItemType(parts[0]);
        if (type == ItemType.None || parts.Length != 2 || !entry.EndsWith(')'))
            return "a reward such as Gold(500)";

        var item = GetItemsData.CreateGetItem(parts[0].Trim(), type, parts[1].TrimEnd(')'));
        return type switch
        {
            ItemType.Skills => Row<SkillData>(item),
            ItemType.UniqueEquipment when item.itemKey == RewardRows.WeaponInHand => null,
            ItemType.UniqueEquipment => Row<EquipmentData>(item),
            ItemType.RawItem => Row<RawItemData>(item),
            ItemType.Hero => Row<CharacterData>(item),
            _ => item.value > 0 ? null : "an amount",
        };
    }

    private static string? Row<T>(GetItem item) where T : class, IGameData =>
        GetItemsData.ResolveRewardData<T>(item) is null ? $"a row of {typeof(T).Name}" : null;
}

/// <summary>The key of a reward row, or a single reward such as "Single_Gems_50".</summary>
public sealed class RewardKeyAttribute : ColumnAttribute
{
    public override string? Expect(string entry) =>
        (IAPData.TryParseSingleRewardKey(entry, out var type, out var amount) && type != ItemType.None && amount > 0)
        || GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(entry) is not null
            ? null
            : "a key of GetItemsData, or a single reward such as Single_Gems_50";
}

/// <summary>A kind of thing, by the word that rewards use or by name.</summary>
public sealed class ItemKindAttribute : ColumnAttribute
{
    public override string? Expect(string entry) => GetItemsData.ParseItemType(entry) == ItemType.None ? "a kind of thing such as Gold" : null;
}
