using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>Says what a piece is worth, or one more level of it: the damage of a weapon, and of all else the health of the hero in it.</summary>
internal static class LevelGain
{
    public static string Describe(UniqueEquipmentSaveData piece, EquipmentData row, int heroID)
    {
        var next = Raise(piece);
        return Translate.T("EquipmentView_NextLevel", row.GetEquipmentGroup() == EquipmentGroup.Weapon
            ? Translate.T("EquipmentView_LevelGain", EquipmentTexts.GetDamageName(row), DamageOf(piece), DamageOf(next))
            : DescribeHealth(piece, next, heroID));

        string DamageOf(UniqueEquipmentSaveData weapon)
        {
            var (min, max) = EquipmentTexts.GetDamage(weapon, row);
            return $"{min}-{max}";
        }
    }

    /// <summary>How the hero's health changes when he wears one piece and then another in the same place.</summary>
    public static string DescribeHealth(UniqueEquipmentSaveData from, UniqueEquipmentSaveData to, int heroID)
    {
        var health = HeroFigure.Of("MaxHealth");
        return Translate.T("EquipmentView_LevelGain", health.Name, health.Format(GetFiguresIn(from, heroID)), health.Format(GetFiguresIn(to, heroID)));
    }

    /// <summary>The hero's figures with the piece in its place, whatever he wears there now.</summary>
    public static StatsSnapshot GetFiguresIn(UniqueEquipmentSaveData piece, int heroID)
    {
        var hero = HeroSaveData.Find(heroID)!;
        var place = piece.IsWorn ? piece.EquipmentPosition : piece.FindPositionOn(hero);
        var others = hero.GetWornUniques().Where(worn => worn.EquipmentPosition != place);
        return StatsSnapshot.Of(heroID, [.. others, piece]);
    }

    private static UniqueEquipmentSaveData Raise(UniqueEquipmentSaveData piece) => new()
    {
        ID = piece.ID,
        Tier = piece.Tier,
        Level = piece.Level + 1,
        SavedAffixes = piece.SavedAffixes,
        EquipmentPosition = piece.EquipmentPosition,
    };
}
