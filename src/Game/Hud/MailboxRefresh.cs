using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;

namespace Velmoor.Game.Hud;

/// <summary>
/// Counts the mail that waits, for its badge. A count may need the database and requests come in bursts, so one read runs at a
/// time, and all that is asked meanwhile becomes one more.
/// </summary>
public sealed class MailboxRefresh : Component
{
    private const float RecountSeconds = 300f;

    private bool _isInProgress;
    private bool _isRequested;
    private bool _isForceRequested;
    private int _generation;

    /// <summary>Is told whether to read the inbox anew.</summary>
    public required Func<bool, Task<int>> ReadUnreadCount { get; init; }

    public EventList<int> OnCounted { get; } = new();

    protected override void OnActivated()
    {
        MailSaveData.OnMailboxChanged += CountAnew;
        MailView.OnMailClaimed += CountAnew; // a gift to all players changes no mail
        CountAnew();
        Start(CountNowAndThen());
    }

    protected override void OnDeactivated()
    {
        MailSaveData.OnMailboxChanged -= CountAnew;
        MailView.OnMailClaimed -= CountAnew;
        (_isRequested, _isForceRequested) = (false, false);
        _generation++; // a read under way belongs to the life before
    }

    public void RequestMailboxRefresh(bool forceRefreshInbox)
    {
        _isRequested = true;
        _isForceRequested |= forceRefreshInbox;
        if (!_isInProgress)
            ProcessMailboxRefreshRequestsAsync().Forget();
    }

    /// <summary>Letters expire, and others send some, without a word to this game.</summary>
    private IEnumerator<Wait> CountNowAndThen()
    {
        while (true)
        {
            yield return Wait.RealSeconds(RecountSeconds);
            CountAnew();
        }
    }

    private void CountAnew() => RequestMailboxRefresh(forceRefreshInbox: true);

    private async Task ProcessMailboxRefreshRequestsAsync()
    {
        _isInProgress = true;
        while (_isRequested)
        {
            var (isForced, generation) = (_isForceRequested, _generation);
            (_isRequested, _isForceRequested) = (false, false);
            try
            {
                var count = await ReadUnreadCount(isForced);
                if (generation == _generation)
                    OnCounted.Invoke(count);
            }
            catch (Exception failure) // the badge keeps its last count
            {
                if (this.Exists())
                    Log.Warning("[MenuButtonsManager] Failed to refresh mailbox indicators. " + failure.Message);
            }
        }

        _isInProgress = false;
    }
}
