using Velmoor.Game.Data;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>How the owner of a piece gets on when its levels end. He is told before the gold is gone.</summary>
public static class WayOn
{
    private const int LevelsAhead = 5;

    /// <summary>The food that is missing for the next tier, and what it takes to go on with a rarer piece instead. Empty while there is time.</summary>
    public static string Describe(UniqueEquipmentSaveData piece, int heroID)
    {
        var cap = UniqueEquipmentSaveData.GetMaxLevelForTier(piece.Tier);
        if (piece.Row?.GetEquipmentGroup() is not { } group || piece.Tier >= GameValue.MaxUniqueEquipmentTier || piece.Level + LevelsAhead <= cap)
            return "";

        var others = SaveHandler.GetAll<UniqueEquipmentSaveData>().FindAll(other => other != piece);
        var owned = others.Where(MergeSelection.IsUsableFood).Count(MergeRule.FoodOf(piece).Includes);
        if (owned >= MergeRule.Of(piece.Tier).FoodCount)
            return Translate.T("EquipmentView_MergeReady", cap + 1);

        List<string> needs = [MergeSlots.DescribeFood(piece, owned)];
        if (!EquipmentLevels.IsAtCap(piece)) // else the page says so above
            needs.Insert(0, Translate.T("EquipmentView_MergeNeeds", cap + 1));
        if (group == EquipmentGroup.Weapon)
            needs.Add(Translate.T("EquipmentView_CopiesCome"));
        return string.Join(' ', needs) + (FindHeir(piece, others, heroID) is { } heir ? "\n" + DescribeHeir(heir, piece.Level) : "");
    }

    private static UniqueEquipmentSaveData? FindHeir(UniqueEquipmentSaveData piece, List<UniqueEquipmentSaveData> others, int heroID) => others
        .Where(other => !other.IsWorn && other.Tier > piece.Tier && other.Level < piece.Level
            && other.Row?.EquipmentGroup == piece.Row!.EquipmentGroup && EquipmentActions.CanWear(other, heroID))
        .MaxBy(other => (other.Tier, other.Level, other.Row!.EquipmentType == piece.Row!.EquipmentType));

    private static string DescribeHeir(UniqueEquipmentSaveData heir, int toLevel)
    {
        var prices = Enumerable.Range(heir.Level + 1, toLevel - heir.Level)
            .Select(level => EquipmentLevels.GetUpgradeNeeds(heir.Row!.GetEquipmentGroup(), level)).ToList();
        return Translate.T(
            "EquipmentView_OrRaise", EquipmentTexts.GetName(heir.Row!), GameValue.GetRarityTextFromTier(heir.Tier).Trim(), toLevel + 1,
            prices.Sum(price => price.Gold), prices.Sum(price => price.Material));
    }
}
