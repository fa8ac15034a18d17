/*
 * Registers scenes that open the contest's screens directly, without playing a season. The methods
 * share the running CampCombatFeature instance, which must exist before one of them uses Camp. The
 * two result scenes need no contest data, as they pass made-up totals to the popup.
 */
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Views;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of the weekly contest.</summary>
internal static class CampScreens
{
    private static CampCombatFeature Camp => CampCombatFeature.Instance!;

    [ScreenScene("camp-ranking")]
    private static void OpenRanking()
    {
        Camp.Upload.QueueGold(Camp.Member!, 12_480);
        CampLeaderboardView.Show(Camp);
    }

    [ScreenScene("camp-change")]
    private static void OpenChange() => Camp.ShowSelectionPopup(switching: true);

    [ScreenScene("camp-wait")]
    private static void OpenWait() => CampCombatSelectionPopup.Show(Camp, isSwitching: false, waitingForResult: true);

    /// <summary>
    /// The first total is the larger one here, 84,300 against 61,750. The defeat scene keeps Red
    /// and turns the balance round, 950 against 1,204,000.
    /// </summary>
    [ScreenScene("camp-victory")]
    private static void OpenVictory() => CampCombatResultPopup.Show(new CampCombatTotals(84_300, 61_750), CampCombatSeason.Red, isPaid: true, onViewed: null);

    [ScreenScene("camp-defeat")]
    private static void OpenDefeat() => CampCombatResultPopup.Show(new CampCombatTotals(950, 1_204_000), CampCombatSeason.Red, isPaid: true, onViewed: null);
}
