using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.CoreRunes.Views;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of core runes, in a game that has them switched on.</summary>
public static class RuneScreens
{
    /// <summary>Gold, materials, and twelve runes of which the first three are of fire.</summary>
    public static List<CoreRuneSaveData> FillAccount()
    {
        CoreRuneFeature.SwitchAllOn();
        var account = new SaveHandlerCoreRuneInventoryGateway();
        account.AddGold(2_000_000);
        (string, int)[] materials =
            [("CoreEmbryo", 20), ("FamilyCoreEmbryo_Fire", 5), ("FamilyCoreEmbryo_Ice", 2), ("CoreMemory", 95), ("RuneDust", 500), ("LockStone", 9), ("RekindlingCatalyst", 2)];
        foreach (var (key, amount) in materials)
            account.AddRawItem(key, amount);
        return [.. CoreRuneTransactionService.Default.Craft(CoreRuneFamily.Fire, 3), .. CoreRuneTransactionService.Default.Craft(CoreRuneFamily.None, 9)];
    }

    [ScreenScene("rune-extractor")]
    private static void OpenExtractor()
    {
        FillAccount();
        CoreRuneScreen.Open<CoreRuneExtractorView>(CoreRuneExtractorView.TemplateName);
    }

    [ScreenScene("rune-results")]
    private static void OpenResults()
    {
        var runes = FillAccount();
        CoreRuneScreen.Open<CoreRuneHandmadeResultView>(CoreRuneHandmadeResultView.TemplateName)
            ?.Show(runes[2..6], static unwanted => CoreRuneTransactionService.Default.SalvageMany(unwanted));
    }

    [ScreenScene("rune-list")]
    private static void OpenList()
    {
        FillAccount()[0].SetToEquip(CoreRuneHandmadeUI.GetLeaderHeroSave()!.ID);
        CoreRuneScreen.Open<CoreRuneReforgeLauncherView>(CoreRuneReforgeLauncherView.TemplateName);
    }

    [ScreenScene("rune")]
    private static void OpenDetail()
    {
        var rune = FillAccount()[0];
        CoreRuneScreen.Open<CoreRuneHandmadeDetailView>(CoreRuneHandmadeDetailView.TemplateName)?.Show(rune);
    }

    [ScreenScene("rune-reforge")]
    private static void OpenReforge()
    {
        var rune = FillAccount()[0];
        CoreRuneTransactionService.Default.ToggleLock(rune, 1);
        CoreRuneScreen.Open<CoreRuneHandmadeReforgeView>(CoreRuneHandmadeReforgeView.TemplateName)?.Show(rune);
    }

    [ScreenScene("rune-reroll")]
    private static void OpenSingleReroll()
    {
        var rune = FillAccount()[0];
        CoreRuneScreen.Open<CoreRuneHandmadeSingleRerollView>(CoreRuneHandmadeSingleRerollView.TemplateName)?.Show(rune, supportIndex: 1);
    }

    [ScreenScene("rune-amount")]
    private static void OpenAmount()
    {
        FillAccount();
        CoreRuneScreen.Open<CoreRuneExtractorView>(CoreRuneExtractorView.TemplateName)?.SelectCraftMaterial(CoreRuneFamily.None);
    }

    [ScreenScene("rune-merge")]
    private static void OpenMerge()
    {
        var runes = FillAccount();
        if (CoreRuneScreen.Open<CoreRuneMergeView>(CoreRuneMergeView.TemplateName) is { } view)
            runes[..2].ForEach(view.ToggleRune);
    }
}
