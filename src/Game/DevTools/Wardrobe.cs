using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.DevTools;

/// <summary>Dresses heroes for tests, test scenes and measurements.</summary>
public static class Wardrobe
{
    /// <summary>Gives the player a new piece and puts it on a hero that he owns; left out, that is the leader.</summary>
    public static UniqueEquipmentSaveData Wear(string key, int tier = 0, int? heroID = null)
    {
        var row = GameDataManager.Instance.GetGameDataWithKey<EquipmentData>(key) ?? throw new ArgumentException($"No piece has the key \"{key}\"", nameof(key));
        var hero = HeroSaveData.UnlockHero(heroID ?? PartySaveData.GetPartySaveData().LeaderHeroID);
        var piece = UniqueEquipmentSaveData.Create(row.ID, tier, isNew: false);
        piece.SetToEquip(piece.FindPositionOn(hero), hero.ID);
        return piece;
    }
}
