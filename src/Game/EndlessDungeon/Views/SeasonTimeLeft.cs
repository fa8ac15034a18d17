/*
 * Shows the time left in the season and renews it with the game timer. The label is also refreshed
 * on activation, so that it isn't blank until the first tick.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>Keeps the time until the season ends on a label.</summary>
public sealed class SeasonTimeLeft : Component
{
    /// <summary>Has a gap for the time.</summary>
    public required string Term { get; init; }

    public static string GetLeaderboardRemainTimeText()
    {
        var left = LeaderboardConstants.GetNextSeasonStartDateUtc() - LeaderboardConstants.GetCurrentDateTimeUtc();
        // Rounds up to whole seconds, so 0 appears only once the season is over: 1.2 seconds left
        // gives 2, exactly 1 gives 1.
        return GameTimeUtlity.SecondToTimeSpanString((left.Ticks + TimeSpan.TicksPerSecond - 1) / TimeSpan.TicksPerSecond);
    }

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshView;
        RefreshView();
    }

    /// <summary>
    /// OnTicked is static and would otherwise go on calling, and keep alive, a label that is no
    /// longer active.
    /// </summary>
    protected override void OnDeactivated() => GameTimerManager.OnTicked -= RefreshView;

    internal static void Add(Pane parent, string term = "Leaderboard/EndlessDungeonRemain")
    {
        var row = parent.Row("Season", spacing: 9f);
        row.Icon("TimerIcon", 42f);
        row.Text("", "RemainDate", Letters.Text with { Weight = 900, Wrap = false }).Object.Add(new SeasonTimeLeft { Term = term });
    }

    private void RefreshView() => Get<Label>().Text = Translate.T(Term, GetLeaderboardRemainTimeText());
}
