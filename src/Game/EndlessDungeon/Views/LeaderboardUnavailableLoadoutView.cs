using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Ui;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>Tells that an entry holds no hero to look at.</summary>
public static class LeaderboardUnavailableLoadoutView
{
    public static void Show(LeaderboardEntry entry)
    {
        var name = string.IsNullOrWhiteSpace(entry.DisplayName) ? "Unknown player" : entry.DisplayName;
        Log.Warning($"[LeaderboardUnavailableLoadoutView] Unable to open leaderboard loadout for '{name}' "
            + "because no displayable loadout snapshot is available.");
        var toast = $"Unable to open {name.EscapeRichText()}"
            + "'s loadout right now because no recorded loadout data is available for this leaderboard entry.";
        HintViewManager.PlayRawMessage(toast, expandToFit: true);
    }
}
