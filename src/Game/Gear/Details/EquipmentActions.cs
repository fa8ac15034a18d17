using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>What the player may do with an owned piece. A refusal is told by a toast.</summary>
public static class EquipmentActions
{
    public static bool CanWear(UniqueEquipmentSaveData piece, int heroID) =>
        piece.Row is { Available: true } row && GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID)?.CharacterCanEquip(row) == true;

    /// <summary>Whether one of the player's heroes can use it. Only a weapon may find nobody.</summary>
    public static bool FitsAnyHero(EquipmentData row) => row.GetEquipmentGroup() != EquipmentGroup.Weapon || SaveHandler.GetAll<HeroSaveData>()
        .Exists(hero => GameDataManager.Instance.GetGameDataWithID<CharacterData>(hero.ID)?.CharacterCanEquip(row) == true);

    /// <summary>What the hero would take off for a piece of the bag.</summary>
    public static UniqueEquipmentSaveData? FindDisplaced(UniqueEquipmentSaveData piece, int heroID) =>
        !piece.IsWorn && CanWear(piece, heroID) && HeroSaveData.Find(heroID) is { } hero
            ? hero.GetWornUniques().Find(worn => worn.EquipmentPosition == piece.FindPositionOn(hero))
            : null;

    public static bool TryEquip(UniqueEquipmentSaveData piece, int heroID)
    {
        if (!CanWear(piece, heroID) || HeroSaveData.Find(heroID) is not { } hero)
            return Refuse("ICannotEquipThat");

        var isLesson = EquipmentEquipTutorialGate.IsPending(); // it no longer is once the bag is empty
        if (piece.FindPositionOn(hero) is var position and not EquipmentPosition.Bag)
            piece.SetToEquip(position, heroID);
        if (isLesson && piece.IsWorn)
            TutorialSaveData.CompleteEquipFirstEquipmentTutorial();
        return true;
    }

    public static bool CanSalvage(UniqueEquipmentSaveData piece) => !piece.Favourited && !IsNeededWeapon(piece);

    public static bool TrySalvage(UniqueEquipmentSaveData piece)
    {
        if (piece.Favourited)
            return Refuse("ItemFavourited");
        if (IsNeededWeapon(piece))
            return Refuse("EquippedWeaponCantBeSalvaged");

        piece.Salvage();
        return true;
    }

    /// <summary>Swaps an outdated piece for a common one of today. A weapon's copy goes into the same hand.</summary>
    public static bool TryBalanceReset(UniqueEquipmentSaveData piece)
    {
        if (piece.Favourited || piece.Row is not { Available: true })
            return TrySalvage(piece);

        var holder = piece.IsEquippedWeapon ? piece.FindWearer() : null;
        var copy = ItemSystem.GetNewUniqueEquipment(piece.ID, tier: 0, isNew: true, invokeChange: false);
        piece.Salvage();
        EquipmentPresets.Replace(piece, copy);
        if (holder is not null)
            copy.SetToEquip(EquipmentPosition.MainHand, holder.ID);
        return true;
    }

    /// <summary>Whether these are all the weapons that a hero can wield, held or laid down. Without them he could never fight again.</summary>
    internal static bool DisarmsHero(IReadOnlyCollection<UniqueEquipmentSaveData> lost) => SaveHandler.GetAll<HeroSaveData>()
        .Exists(hero => GetWeapons(piece => CanWear(piece, hero.ID)) is { Count: > 0 } weapons && weapons.TrueForAll(lost.Contains));

    /// <summary>The best of the player's weapons that will do, in the bag or in any hand.</summary>
    internal static UniqueEquipmentSaveData? FindBestWeapon(Predicate<UniqueEquipmentSaveData> willDo) =>
        GetWeapons(willDo).MaxBy(PieceStats.WorthOf);

    internal static List<UniqueEquipmentSaveData> GetWeapons(Predicate<UniqueEquipmentSaveData> willDo) => SaveHandler
        .GetAll<UniqueEquipmentSaveData>().FindAll(piece => piece.Row?.GetEquipmentGroup() == EquipmentGroup.Weapon && willDo(piece));

    private static bool IsNeededWeapon(UniqueEquipmentSaveData piece) => piece.IsEquippedWeapon || DisarmsHero([piece]);

    private static bool Refuse(string hint)
    {
        HintViewManager.PlayMessage(hint);
        return false;
    }
}
