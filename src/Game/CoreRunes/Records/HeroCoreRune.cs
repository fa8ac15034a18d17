using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.CoreRunes.Records;

/// <summary>The rune that a hero's record names.</summary>
public static class HeroCoreRune
{
    /// <summary>Only the name. The rune's own <see cref="CoreRuneSaveData.SetToEquip"/> does the rest.</summary>
    public static void EquipCoreRune(this HeroSaveData hero, CoreRuneSaveData rune)
    {
        if (CoreRuneFeature.IsEnabled && !string.IsNullOrWhiteSpace(rune.KEY))
            Store(hero, rune.KEY);
    }

    public static void UnEquipCoreRune(this HeroSaveData hero, CoreRuneSaveData rune)
    {
        if (hero.EquippedCoreRuneKey == rune.KEY)
            Store(hero, "");
    }

    /// <summary>He forgets a rune that is gone or broken. While runes are off he wears none, and his record stays as it is.</summary>
    public static CoreRuneSaveData? GetEquippedCoreRune(this HeroSaveData hero)
    {
        if (!CoreRuneFeature.IsEnabled || string.IsNullOrWhiteSpace(hero.EquippedCoreRuneKey))
            return null;

        if (SaveHandler.GetWithKey<CoreRuneSaveData>(hero.EquippedCoreRuneKey) is not { } rune || !rune.IsEquippable())
        {
            Store(hero, "");
            return null;
        }

        if (rune.EquipmentPosition != EquipmentPosition.Equipped)
            rune.MoveTo(EquipmentPosition.Equipped);
        return rune;
    }

    private static void Store(HeroSaveData hero, string runeKey)
    {
        hero.EquippedCoreRuneKey = runeKey;
        SaveHandler.Set(hero);
    }
}
