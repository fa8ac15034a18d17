/*
 * Ties the current save to an e-mail address and a password, and shows the form while no address
 * is linked or the linked address once there is one. A click or Enter ends in BindAccount, which
 * stops at the first failed check and otherwise hands over to WaitForBindingAsync. That one blocks
 * the screen and waits, within a time limit, for a task kept in _binding, while BindAndShowAsync
 * does the work and redraws the window. Refusals come back as AccountException and become hints in
 * HandleAuthError. The base class starts the service, and NotReadyCode keeps binding shut until
 * that is done.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>Binds the player's save to an e-mail address, so that it can be played on any device.</summary>
public sealed class AccountBind : AccountBindBase
{
    /// <summary>
    /// Static, so a window that is opened anew still finds a binding that an earlier one began and
    /// that has not ended.
    /// </summary>
    [ThreadStatic] private static Task<bool>? _binding;

    public required Button BindButton { get; init; }
    public required Label LinkedEmail { get; init; }

    /// <summary>Seen while the save belongs to nobody else than this device.</summary>
    public required SceneObject Unlinked { get; init; }

    public required SceneObject Linked { get; init; }
    public required FirebaseUDIDView SaveId { get; init; }

    protected override void OnStarted()
    {
        base.OnStarted();
        PasswordInput.OnEntered.Add(BindAccount);
        BindButton.OnClick.Add(BindAccount);
        RefreshConnectionState();
    }

    private static void HandleAuthError(AccountException refusal)
    {
        // The arms are tried in order: the listed errors keep their own hint even when the
        // database is full, and only the others are put down to that.
        var hintKey = refusal.Error switch
        {
            AccountError.InvalidCredential or AccountError.WrongPassword or AccountError.UserNotFound => "WrongPassword",
            AccountError.EmailAlreadyInUse => "EmailAlreadyRegisted",
            AccountError.InvalidEmail => "InvalidEmailFormat",
            AccountError.WeakPassword => "PasswordTooWeak",
            AccountError.NetworkRequestFailed => "NoConnection",
            _ when HostedServices.Host.IsDatabaseFull => "DatabaseFull",
            _ => null,
        };
        // Only errors without a hint of their own are logged; AuthFailures then decides between
        // "WrongPassword" and "Unknown".
        if (hintKey is null)
            Log.Error($"Login failed: {refusal.Message}");
        HintViewManager.PlayMessage(hintKey ?? (AuthFailures.ShouldShowWrongPasswordHint(refusal) ? "WrongPassword" : "Unknown"));
    }

    private void BindAccount()
    {
        if (!BindButton.Interactable) // Enter comes here too
            return;

        if (NotReadyCode is not null)
        {
            Log.Warning("Firebase not initialized yet");
            HintViewManager.PlayMessage("Unknown");
        }
        else if (Email.Length == 0 || string.IsNullOrWhiteSpace(PasswordInput.Text))
        {
            Log.Warning("Email and password cannot be empty");
            HintViewManager.PlayMessage("AccountBindFailed_EmptyFields");
        }
        else if (HostedServices.Accounts.SendsMail && !CanGetMail(Email))
        {
            HintViewManager.PlayMessage("InvalidEmailFormat");
        }
        else
        {
            WaitForBindingAsync().Forget();
        }
    }

    /// <summary>The service takes "a@b" as well, but no mail would arrive there.</summary>
    private static bool CanGetMail(string email) => LoginView.HasValidEmailFormat(email) && email.TrimEnd('.').LastIndexOf('.') > email.IndexOf('@') + 1;

    private async Task WaitForBindingAsync()
    {
        // BindAccount tests this flag, so it holds off Enter as well as clicks.
        BindButton.Interactable = false;
        UIController.ShowGeneralBlackScreen(true);
        try
        {
            // Null or a finished task starts a new binding. After a time-out the old task is still
            // here, and a second press waits for it instead of sending a second request; what the
            // fields hold by then plays no part.
            if (_binding is not { IsCompleted: false }) // one that takes long goes on, and the player waits for it again
                _binding = BindAndShowAsync();
            // A result of false shows no message here.
            if (await ServiceTimeout.Login.AwaitWithTimeoutAsync(_binding, "bind account"))
                HintViewManager.PlayMessage("AccountBindSuccess");
        }
        catch (TimeoutException)
        {
            HintViewManager.PlayMessage(HostedServices.Host.IsDatabaseFull ? "DatabaseFull" : "NoConnection");
        }
        catch (AccountException refusal)
        {
            HandleAuthError(refusal);
        }
        catch (Exception failure)
        {
            Log.Error($"Account bind unexpected error: {failure.Message}");
            HintViewManager.PlayMessage("Unknown");
        }
        finally
        {
            // Runs for every outcome, also when the window was closed meanwhile; only the button
            // needs the window to exist still.
            UIController.ShowGeneralBlackScreen(false);
            if (this.Exists())
                BindButton.Interactable = true;
        }
    }

    private async Task<bool> BindAndShowAsync()
    {
        // Both fields are read before the first wait, so typing during it changes nothing.
        var isBound = await AccountBinding.BindAsync(Email, PasswordInput.Text);
        // This belongs to the shared task and not to the waiting, so a binding that succeeds after
        // the time-out still switches the window over.
        if (this.Exists())
            RefreshConnectionState();
        return isBound;
    }

    private void RefreshConnectionState()
    {
        // No account and an account without an address both give "", which shows the form. The two
        // tests on the length are opposites, so exactly one part is active.
        var email = HostedServices.Accounts.Current?.Email ?? ""; // the save's id is the sign-in's, so the address is the save's
        LinkedEmail.Text = Translate.T("Account/Linked", email);
        Linked.Active = email.Length > 0;
        Unlinked.Active = email.Length == 0;
        // May be called before there is an account: the view looks again every 0.1 seconds until
        // it finds one.
        SaveId.Refresh();
    }

    [Template("AccountBind")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Account/Title");

        var unlinked = window.Column("Unlinked", spacing: 24f);
        unlinked.Text(TermFor("Account/BindWhy"), style: Letters.Centered);
        var (email, password) = AddFields(unlinked);
        unlinked.Text("Account/BindNote", style: Letters.Small with { Align = Letters.Centered.Align });
        var bind = unlinked.Button("Bind", "Account/Bind", Meaning.Spend, icon: "Link");

        var linked = window.Column("Linked", spacing: 24f);
        var row = linked.ListRow("Connected", "Check", TermFor("Account/Connected"), " ");
        // ListRow is given a blank as its note, and the label is fetched by name so that
        // RefreshConnectionState can write the address into it. The name has to match the child
        // that ListRow makes.
        var linkedEmail = row.Object.FindByName("Note")!.Get<Label>();

        if (GameHost.Current.Options.DataFolder is { } folder && HostedServices.Host.IsInsideGame)
        {
            window.Text("Account/Folder", style: Letters.Centered);
            window.Text(folder, "Folder", Letters.Small with { Align = Letters.Centered.Align });
        }

        var id = window.Row("Id");
        id.Text("Account/Id", style: Letters.Small, color: Palette.FadedInk);
        window.AsPopup(new AccountBind
        {
            EmailInput = email,
            PasswordInput = password,
            BindButton = bind,
            LinkedEmail = linkedEmail,
            Unlinked = unlinked.Object,
            Linked = linked.Object,
            SaveId = id.Text("", "SaveId", Letters.Small).Object.Add<FirebaseUDIDView>(),
        });
    }
}
