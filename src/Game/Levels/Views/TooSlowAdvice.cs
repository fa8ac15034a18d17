using Velmoor.Game.Data;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Levels.Views;

/// <summary>What would beat a boss sooner, and is to be had now.</summary>
internal static class TooSlowAdvice
{
    public static string FindTerm() =>
        HasBetterWeaponInBag() ? "GameOver/TooSlow_Bag"
        : IsAttackForSale() ? "GameOver/TooSlow"
        : "GameOver/TooSlow_Weapon";

    /// <summary>Of the same kind, for only those strike equally often.</summary>
    private static bool HasBetterWeaponInBag()
    {
        if (HeroSaveData.Find(PartySaveData.LeaderID) is not { } leader || leader.FindWeapon() is not { } held)
            return false;
        return EquipmentActions.GetWeapons(piece => !piece.IsWorn && EquipmentActions.CanWear(piece, leader.ID))
            .Exists(piece => piece.Row!.EquipmentType == held.Row!.EquipmentType && DamageOf(piece) > DamageOf(held));
    }

    private static int DamageOf(UniqueEquipmentSaveData weapon)
    {
        var (min, max) = EquipmentTexts.GetDamage(weapon, weapon.Row!);
        return min + max;
    }

    private static bool IsAttackForSale() => GameDataManager.Instance.GetGameDataWithKey<UpgradeData>("Attack") is { } attack
        && UpgradeRules.FindRefusal(attack) is UpgradeRefusal.None or UpgradeRefusal.NotEnoughGold;
}
