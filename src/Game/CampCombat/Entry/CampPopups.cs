/*
 * Steers the result popup and the selection popup through repeated calls of Show. While last
 * season's result is being read, PollResult keeps the selection open with WaitingForResult set;
 * once totals arrive, the result popup takes its place. ResultShownSeason then equals the current
 * season, so after the result is closed Show goes straight to the choice.
 */
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Results;
using Velmoor.Game.CampCombat.Rewards;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CampCombat.Entry;

/// <summary>Decides what a player without a camp sees: last season's result once, and then the choice.</summary>
internal sealed class CampPopups(CampCombatFeature camp)
{
    /// <summary>A result that will not load must not lock the player out.</summary>
    private const int MostFailedResultReads = 2;

    private CampCombatResultRequest _request = new();
    private CampCombatSelectionPopup? _selection;
    private CampCombatResultPopup? _result;

    /// <summary>The season in which the last result was shown, or given up.</summary>
    public long ResultShownSeason { get; private set; }

    public bool IsLoadingSeasonResult { get; private set; }
    public bool SeasonResultFailed { get; private set; }
    public bool IsStartupLoadingClosed { get; set; }

    public bool IsAnyOpen => _selection.Exists() || _result.Exists();

    private bool CanPresentSeasonSelection => IsStartupLoadingClosed && LevelManager.Instance is { IsReady: true, IsAreaTransitionPending: false };

    /// <summary>Is called in every frame while the player has no camp.</summary>
    public void Show(bool switching)
    {
        // Only a player who has chosen in an earlier season waits for the level to be ready. A
        // first choice, a change of camp or a contest that isn't ready may open the popup at once.
        var isSeasonChoice = !switching && camp.Ready && !CampCombatFeature.NeedsInitialSelection;
        // A selection that still waits for the result doesn't return here, since the polling has
        // to go on beneath it.
        if (_result.Exists() || _selection.OrNull() is { WaitingForResult: false } || (isSeasonChoice && !CanPresentSeasonSelection))
            return;

        if (isSeasonChoice && camp.NeedsSelection && ResultShownSeason != camp.SeasonKey && camp.Results.Unseen is { } previous)
            PollResult(previous);
        else
            OpenSelection(switching, waitingForResult: false);
    }

    public void RetrySeasonResult()
    {
        _request.RetryNow();
        Show(switching: false);
    }

    public void CloseSelection()
    {
        if (_selection.Exists())
            UIController.CloseUIImmediately(_selection.Object);
        _selection = null;
    }

    private void PollResult(CampSeasonSelection previous)
    {
        CampCombatTotals? totals = null;
        var isDone = false;
        try
        {
            isDone = _request.TryGetResult(previous.SeasonKey, Time.RealNow, camp.Results.GetSeasonResultAsync, out totals);
        }
        catch (Exception failure)
        {
            camp.Results.LogResultWarning(previous.SeasonKey, failure.Message);
            // A lost line at the second failure starts a fresh request, so the result isn't given
            // up below and is asked for again later. Other failures, such as totals that can't be
            // read, keep their count and are given up at two.
            if (_request.Failures == MostFailedResultReads && failure is TimeoutException or { InnerException: IOException })
            {
                _request = new(); // without a line no camp can be joined either: all play on, and the result comes first again
                camp.PostponeChoice();
            }
        }

        isDone |= _request.Failures >= MostFailedResultReads;
        SetResultState(isLoading: _request.IsPending, hasFailed: !isDone && !_request.IsPending);
        // Also set when the result was given up or the season had no gold; otherwise the next call
        // would poll again instead of leaving the choice open.
        if (isDone)
            ResultShownSeason = camp.SeasonKey;

        if (totals is null)
        {
            OpenSelection(switching: false, waitingForResult: !isDone);
            return;
        }

        CloseSelection();
        _result = CampCombatResultPopup.Show(totals, previous.CampKey, CampCombatSeasonRewards.Pays(previous.SeasonKey),
            onViewed: () => camp.Results.MarkSeasonResultViewed(previous.SeasonKey));
    }

    private void SetResultState(bool isLoading, bool hasFailed)
    {
        // Polling comes through here frame after frame, so listeners are told only when one of the
        // two flags changes.
        if ((IsLoadingSeasonResult, SeasonResultFailed) == (isLoading, hasFailed))
            return;

        (IsLoadingSeasonResult, SeasonResultFailed) = (isLoading, hasFailed);
        camp.NotifyChanged();
    }

    private void OpenSelection(bool switching, bool waitingForResult)
    {
        // An open popup is kept and only stops or starts waiting, so it isn't built anew on each
        // poll.
        if (_selection.Exists())
            _selection.WaitingForResult = waitingForResult;
        else
            _selection = CampCombatSelectionPopup.Show(camp, switching, waitingForResult);
    }
}
