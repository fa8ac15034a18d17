using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>Says what one more level of a piece is worth: the damage of a weapon, and of all else the health of the hero in it.</summary>
internal static class LevelGain
{
    public static string Describe(UniqueEquipmentSaveData piece, EquipmentData row, int heroID)
    {
        var next = Raise(piece);
        return row.GetEquipmentGroup() == EquipmentGroup.Weapon
            ? Translate.T("EquipmentView_LevelGain", EquipmentTexts.GetDamageName(row), DamageOf(piece), DamageOf(next))
            : Translate.T("EquipmentView_LevelGain", HeroFigure.Of("MaxHealth").Name, HealthIn(piece), HealthIn(next));

        string DamageOf(UniqueEquipmentSaveData weapon)
        {
            var (min, max) = EquipmentTexts.GetDamage(weapon, row);
            return $"{min}-{max}";
        }

        string HealthIn(UniqueEquipmentSaveData clothes)
        {
            var hero = HeroSaveData.Find(heroID)!;
            var place = piece.IsWorn ? piece.EquipmentPosition : piece.FindPositionOn(hero);
            var others = hero.GetWornUniques().Where(worn => worn.EquipmentPosition != place);
            var character = GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID)!;
            return HeroFigure.Of("MaxHealth").Format(StatsSnapshot.Of(character, [.. others, clothes]));
        }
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
