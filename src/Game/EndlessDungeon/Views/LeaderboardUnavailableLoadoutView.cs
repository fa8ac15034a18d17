using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Ui;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>Tells that an entry holds no hero to look at.</summary>
public static class LeaderboardUnavailableLoadoutView
{
    public static void Show(LeaderboardEntry entry)
    {
        Log.Warning($"[LeaderboardUnavailableLoadoutView] Unable to open leaderboard loadout for '{entry.DisplayName}' "
            + "because no displayable loadout snapshot is available.");
        HintViewManager.PlayRawMessage(
            $"Unable to open {entry.DisplayName.EscapeRichText()}'s loadout right now "
                + "because no recorded loadout data is available for this leaderboard entry.",
            expandToFit: true);
    }
}
