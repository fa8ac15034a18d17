using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools;

/// <summary>Puts runes and their materials into the account, for tests and test scenes.</summary>
public static class RuneChest
{
    /// <summary>Switches runes on for this game, and gives plenty of gold and of every material.</summary>
    public static void Open()
    {
        CoreRuneFeature.SwitchAllOn();
        Wallet.Add(CurrencyType.Gold, 2_000_000);
        foreach (var row in ShippedTables.RowsOf<RawItemData>("RawItemData").Where(row => CoreRuneFeature.IsMaterialId(row.ID)))
            ItemSystem.GetRawItem(row.ID, row.Key is "RuneDust" or "CoreMemory" ? 2000 : 20);
    }

    /// <summary>A rune of this core with the least value. Its supports are rolled, unless five are given.</summary>
    public static CoreRuneSaveData Give(string coreKey, IEnumerable<AffixSave>? supports = null)
    {
        var pool = CoreRuneContentCatalog.CreatePool();
        var core = CoreRuneContentCatalog.FindCandidate(coreKey)!;
        supports ??= new CoreRuneRollService().RollRandomCoreRune(pool, "").GetSupportAffixes();
        var rune = CoreRuneSaveData.Create(
            core.Family, new AffixSave { Key = core.Key, rolledValue = core.MinRollPercent }, supports, false, Guid.NewGuid().ToString("N"));
        rune.amount = 1;
        SaveHandler.Set(rune);
        return rune;
    }
}
