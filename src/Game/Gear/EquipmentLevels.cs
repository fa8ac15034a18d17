using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear;

/// <summary>What the next level of a piece costs, and buying it.</summary>
public static class EquipmentLevels
{
    /// <summary>Pets and mounts stay as they are, and a level would change nothing about an amulet.</summary>
    public static bool HasLevels(EquipmentGroup group) => group is not (EquipmentGroup.Pets or EquipmentGroup.Mounts or EquipmentGroup.Amulets);

    public static bool IsAtCap(UniqueEquipmentSaveData piece) => piece.Level >= UniqueEquipmentSaveData.GetMaxLevelForTier(piece.Tier);

    public static UpgradeNeeds GetUpgradeNeeds(EquipmentGroup group, int toLevel) => new(
        EquipmentData.GetUpgradeGoldNeed(toLevel),
        EquipmentData.GetUpgradeMaterialNeed(toLevel),
        EquipmentData.GetUpgradeMaterialCurrencyType(group));

    /// <summary>For badges: it tells nothing and spends nothing.</summary>
    public static bool CanUpgradeEquipment(UniqueEquipmentSaveData piece, EquipmentGroup group) =>
        HasLevels(group) && !IsAtCap(piece) && GetUpgradeNeeds(group, piece.Level + 1) is { HasGold: true, HasMaterial: true };

    /// <summary>Pays both prices or none, and then tells what is missing.</summary>
    public static bool TryLevelUp(UniqueEquipmentSaveData piece, EquipmentGroup group)
    {
        if (IsAtCap(piece))
        {
            HintViewManager.PlayMessage("MAX_LEVEL_REACHED");
            return false;
        }

        var needs = GetUpgradeNeeds(group, piece.Level + 1);
        if (!needs.HasGold || !needs.HasMaterial)
        {
            HintViewManager.PlayNotEnoughCurrency(needs.HasGold ? needs.Currency : CurrencyType.Gold);
            return false;
        }

        Wallet.Take(CurrencyType.Gold, needs.Gold);
        if (needs.TakesScrolls)
            Wallet.Take(needs.Currency, needs.Material);
        piece.LevelUp();
        return true;
    }
}

/// <summary>The price of one level: gold, and so many scrolls of a currency.</summary>
public readonly record struct UpgradeNeeds(int Gold, int Material, CurrencyType Currency)
{
    public bool TakesScrolls => Currency != CurrencyType.Gold;
    public bool HasGold => Wallet.Amount(CurrencyType.Gold) >= Gold;
    public bool HasMaterial => !TakesScrolls || Wallet.Amount(Currency) >= Material;
}
