using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Save;
using static Velmoor.Game.DevTools.Autoplay.Glance;
using static Velmoor.Game.Gear.PieceStats;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>Which pieces the test player wears, levels and merges. Levels stay with their piece, so it gives none up lightly.</summary>
internal static class GearChoice
{
    private const int LevelsUntilSettled = 15;
    private const int EpicTier = 3; // from here on any Epic piece of the kind is food

    public static UniqueEquipmentSaveData Weapon => HeroRecord.FindWeapon()!;

    private static IEnumerable<UniqueEquipmentSaveData> Bag => SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => !piece.IsWorn);

    public static bool NeedsBetterWeapon() => EquipmentLevels.IsAtCap(Weapon) && FindHeir(Weapon) is null;

    /// <summary>Once the skills have grown, the weapon keeps its kind: some of them need it.</summary>
    public static bool Suits(EquipmentData row) => Hero.CharacterData!.CharacterCanEquip(row)
        && (row.GetEquipmentGroup() != EquipmentGroup.Weapon || Weapon.Level < LevelsUntilSettled
            || row.EquipmentType == Weapon.Row!.EquipmentType);

    /// <summary>One from the bag that fits an empty place, or beats what is worn there.</summary>
    public static UniqueEquipmentSaveData? FindBetterPiece() => Bag.Where(Suits).GroupBy(GroupOf)
        .Select(pieces => pieces.MaxBy(WorthOf)!)
        .FirstOrDefault(piece => FindRival(piece) is not { } rival || WorthOf(piece) > WorthOf(rival));

    /// <summary>The worn piece that has to go for it; null when there is a free place.</summary>
    public static UniqueEquipmentSaveData? FindRival(UniqueEquipmentSaveData piece)
    {
        var worn = HeroRecord.GetEquippedUniques();
        var place = piece.FindPositionOn(HeroRecord);
        return worn.Exists(other => other.EquipmentPosition == place)
            ? worn.Where(other => GroupOf(other) == GroupOf(piece)).MinBy(WorthOf)
            : null;
    }

    /// <summary>What is worn; in place of a piece that has no future, the one from the bag that is to follow it.</summary>
    public static IEnumerable<UniqueEquipmentSaveData> FindPiecesToLevel() => HeroRecord.GetEquippedUniques()
        .Where(piece => EquipmentLevels.HasLevels(GroupOf(piece)))
        .Select(ChooseToLevel)
        .OfType<UniqueEquipmentSaveData>().Distinct();

    /// <summary>A piece that is worn or has levels, then its foods. Merging all leaves such pieces out.</summary>
    public static List<UniqueEquipmentSaveData>? FindMergeByHand()
    {
        var spare = Bag.Where(piece => piece is { Level: 0, Favourited: false }).ToList();
        return HeroRecord.GetEquippedUniques().Union(FindPiecesToLevel())
            .Where(target => target.Tier < GameValue.MaxUniqueEquipmentTier)
            .Select(WithFoods)
            .FirstOrDefault(pieces => pieces.Count > MergeRule.Of(pieces[0].Tier).FoodCount);

        List<UniqueEquipmentSaveData> WithFoods(UniqueEquipmentSaveData target) =>
            [target, .. spare.Except([target]).Where(MergeRule.FoodOf(target).Includes).Take(MergeRule.Of(target.Tier).FoodCount)];
    }

    private static UniqueEquipmentSaveData? ChooseToLevel(UniqueEquipmentSaveData worn)
    {
        var heir = FindHeir(worn);
        return EquipmentLevels.IsAtCap(worn) || (worn.Tier < EpicTier && heir?.Tier >= EpicTier) ? heir : worn;
    }

    private static UniqueEquipmentSaveData? FindHeir(UniqueEquipmentSaveData old) =>
        Bag.Where(piece => piece.Tier > old.Tier && GroupOf(piece) == GroupOf(old) && Suits(piece)).MaxBy(WorthOf);

    private static EquipmentGroup GroupOf(UniqueEquipmentSaveData piece) => piece.Row!.GetEquipmentGroup();

    private static bool Suits(UniqueEquipmentSaveData piece) => Suits(piece.Row!);
}
