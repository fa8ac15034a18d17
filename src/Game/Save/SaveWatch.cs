using Velmoor.Game.Ui;

namespace Velmoor.Game.Save;

/// <summary>Notices changes that find no way into the database, as on a full disk or without a network: tells the player, and tries again.</summary>
internal sealed class SaveWatch(SaveOutbox outbox) : Component
{
    private const float PatienceSeconds = 8f;
    private const float ReminderSeconds = 60f;

    private int _updatesStored;
    private float _retryAt;
    private float _tellAt;
    private bool _hasTold;

    protected override void OnFrameUpdate()
    {
        if (!outbox.HasUnsaved || outbox.UpdatesStored != _updatesStored || AccountSessionManager.AreWritesSuspended)
        {
            NoteProgress();
            return;
        }

        if (Time.UnscaledNow >= _retryAt)
        {
            _retryAt = Time.UnscaledNow + PatienceSeconds;
            outbox.RetryRefused();
        }

        if (Time.UnscaledNow >= _tellAt)
        {
            _tellAt = Time.UnscaledNow + ReminderSeconds;
            _hasTold = true;
            Log.Warning("[SaveWatch] Changes of the account are waiting: the disk is full, or the database can't be reached.");
            Tell("Account/NotSaving");
        }
    }

    private void NoteProgress()
    {
        if (_hasTold && outbox.UpdatesStored != _updatesStored)
            Tell("Account/SavingAgain");
        _hasTold = false;
        _updatesStored = outbox.UpdatesStored;
        _retryAt = _tellAt = Time.UnscaledNow + PatienceSeconds;
    }

    private static void Tell(string term)
    {
        if (UIController.IsInitialized)
            HintViewManager.PlayRawMessage(Translate.T(term), displayDurationSeconds: 6f, expandToFit: true);
    }
}
