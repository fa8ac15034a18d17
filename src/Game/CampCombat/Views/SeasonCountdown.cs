/*
 * Rewrites the label beside it only when the whole minutes left have changed, and waits until the
 * feature is ready.
 */
using Velmoor.Engine.Ui;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>Keeps the time that is left of the season on its label.</summary>
internal sealed class SeasonCountdown : Component
{
    private long _displayedRemainingMinute = -1;

    protected override void OnActivated() => OnFrameUpdate();

    protected override void OnFrameUpdate()
    {
        // Division drops the seconds: 179 and 125 both give 2, so the text stays until 119 gives
        // 1.
        if (CampCombatFeature.Instance is not { Ready: true, SeasonTimeRemaining: var seconds } || seconds / 60 == _displayedRemainingMinute)
            return;

        _displayedRemainingMinute = seconds / 60;
        Get<Label>().Text = "<sprite name=\"TimerIcon\">" + CampCombatSeason.RemainingTimeText(seconds);
    }
}
