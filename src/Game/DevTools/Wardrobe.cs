using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools;

/// <summary>Dresses heroes for tests, test scenes and measurements.</summary>
public static class Wardrobe
{
    /// <summary>Gives the player a new piece and puts it on a hero that he owns; left out, that is the leader.</summary>
    public static UniqueEquipmentSaveData Wear(string key, int tier = 0, int? heroID = null)
    {
        var row = RowOf(key);
        var hero = HeroSaveData.UnlockHero(heroID ?? PartySaveData.LeaderID);
        var piece = UniqueEquipmentSaveData.Create(row.ID, tier, isNew: false);
        piece.SetToEquip(piece.FindPositionOn(hero), hero.ID);
        return piece;
    }

    /// <summary>Puts a new piece into the bag, without any event.</summary>
    public static UniqueEquipmentSaveData Give(string key, int tier = 0)
    {
        var piece = UniqueEquipmentSaveData.Create(RowOf(key).ID, tier, isNew: false);
        SaveHandler.Set(piece);
        return piece;
    }

    /// <summary>The key of a hero who can wield this kind of weapon.</summary>
    public static string HeroFor(EquipmentType kind) => kind switch
    {
        EquipmentType.Bow => "Ysolde",
        EquipmentType.Hammer => "Oru",
        EquipmentType.Sword => "Aldren",
        _ => "Pim",
    };

    public static EquipmentData RowOf(string key) =>
        GameDataManager.Instance.GetGameDataWithKey<EquipmentData>(key)
        ?? throw new ArgumentException($"No piece has the key \"{key}\"", nameof(key));
}
