using Velmoor.Engine.Storage;
using Velmoor.Game.Save.Cloud;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Save;

/// <summary>Notices changes that find no way into the database, as on a full disk or without a network: tells the player, and tries again.</summary>
public sealed class SaveWatch : Component
{
    private const float StallSeconds = 8f;
    private const float ReminderSeconds = 60f;
    private const float KeptReminderSeconds = 600f; // nothing is at risk, and a database may be away for the whole evening
    private const float KeepSeconds = 0.25f;

    private readonly SaveOutbox _outbox;
    private int _updatesStored;
    private float _keepAt;
    private float _retryAt;
    private float _tellAt;
    private float _tellOfKeptAt;
    private float _tellFullAt;

    /// <summary><see cref="IsStalled"/> has changed.</summary>
    [field: ThreadStatic]
    public static event Action? OnFirebaseConnectionValueChanged;

    /// <summary>Changes have been waiting for some seconds.</summary>
    [field: ThreadStatic]
    public static bool IsStalled { get; private set; }

    internal SaveWatch(SaveOutbox outbox) => _outbox = outbox;

    protected override void OnFrameUpdate()
    {
        if (GameManager.HasGameStarted && HostedServices.Host.Mishap is { } mishap)
            HearOf(mishap);
        if (Time.UnscaledNow >= _keepAt && !AccountSessionManager.AreWritesSuspended)
        {
            _keepAt = Time.UnscaledNow + KeepSeconds;
            _outbox.KeepWhatIsStuck();
        }

        if (_outbox.IsFull)
        {
            WatchFullAccount();
            return;
        }

        if (!_outbox.HasUnsaved || _outbox.UpdatesStored != _updatesStored || AccountSessionManager.AreWritesSuspended)
        {
            NoteProgress();
            return;
        }

        if (Time.UnscaledNow >= _retryAt)
        {
            _retryAt = Time.UnscaledNow + StallSeconds;
            _outbox.RetryRefused();
        }

        if (Time.UnscaledNow >= (_outbox.IsUnsentWhole ? _tellOfKeptAt : _tellAt))
        {
            _tellAt = Time.UnscaledNow + ReminderSeconds;
            _tellOfKeptAt = Time.UnscaledNow + KeptReminderSeconds;
            Log.Warning("[SaveWatch] Changes of the account are waiting: the disk is full, or the database can't be reached.");
            Tell(Translate.T(!_outbox.IsUnsentWhole ? "Account/NotSaving" : HostedServices.Host.IsDatabaseFull ? "Account/Kept_Full"
                : HostedServices.Host.IsInsideGame ? "Account/NotSaving" : "Account/Kept"));
            SetStalled(true);
        }
    }

    private void WatchFullAccount()
    {
        SetStalled(false); // all that fits is stored
        if (Time.UnscaledNow >= _retryAt)
        {
            _retryAt = Time.UnscaledNow + StallSeconds;
            _outbox.RetryRefused(); // the player may have made room
        }
        else if (Time.UnscaledNow >= _tellFullAt)
        {
            _tellFullAt = Time.UnscaledNow + ReminderSeconds;
            Tell(Translate.T("Account/Full"));
        }
    }

    /// <summary>The files were damaged or deleted under the running game, and are mended already.</summary>
    private static void HearOf(StoreMishap mishap)
    {
        HostedServices.Host.KeepSignInAgain();
        Preferences.SaveAgain();
        Tell(DamagedSave.Describe(mishap));
        HostedServices.Host.ForgetMishap();
    }

    private void NoteProgress()
    {
        if (IsStalled && _outbox.UpdatesStored != _updatesStored)
            Tell(Translate.T("Account/SavingAgain"));
        _updatesStored = _outbox.UpdatesStored;
        _retryAt = _tellAt = _tellOfKeptAt = Time.UnscaledNow + StallSeconds;
        SetStalled(false);
    }

    private static void SetStalled(bool isStalled)
    {
        if (isStalled == IsStalled)
            return;
        IsStalled = isStalled;
        OnFirebaseConnectionValueChanged?.Invoke();
    }

    private static void Tell(string text)
    {
        if (UIController.IsInitialized)
            HintViewManager.PlayRawMessage(text, displayDurationSeconds: 6f, expandToFit: true);
    }
}
