using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save.Views;

/// <summary>Binds the player's save to an e-mail address, so that it can be played on any device.</summary>
public sealed class AccountBind : AccountBindBase
{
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

    /// <returns>False when the address has a save of its own, which nobody may overwrite.</returns>
    private async Task<bool> BindAsync(string email, string password)
    {
        try
        {
            await HostedServices.Accounts.SignUpAsync(email, password); // the guest becomes this login, and keeps everything
        }
        catch (AccountException refusal) when (refusal.Error == AccountError.EmailAlreadyInUse)
        {
            Log.Info("Account bind: the e-mail address has an account already; signing in to it.");
            var login = await HostedServices.Host.VisitAsync(accounts => accounts.SignInAsync(email, password));
            if (login.Account.Id == SaveHandler.UserGuid) // it worked earlier, and only the answer was lost
                login.Stay();
            else if (!await SaveHandler.CloneSaveDataToNewUID(login))
                return false;
        }

        PlayerSaveData.GetPlayerSaveData()?.BindAccount(email);
        if (this.Exists())
            RefreshConnectionState();
        return true;
    }

    private void BindAccount() => BindAccountAsync().Forget();

    private async Task BindAccountAsync()
    {
        if (!BindButton.Interactable)
            return;

        BindButton.Interactable = false;
        UIController.ShowGeneralBlackScreen(true);
        var hint = await TryBindAsync();
        UIController.ShowGeneralBlackScreen(false);
        HintViewManager.PlayMessage(hint);
        if (this.Exists())
            BindButton.Interactable = true;
    }

    /// <returns>What to tell the player.</returns>
    private async Task<string> TryBindAsync()
    {
        if (NotReadyCode is not null)
            return "Unknown";
        if (Email.Length == 0 || string.IsNullOrWhiteSpace(PasswordInput.Text))
            return "AccountBindFailed_EmptyFields";

        try
        {
            if (_binding is not { IsCompleted: false }) // one that takes long goes on, and the player waits for it again
                _binding = BindAsync(Email, PasswordInput.Text);
            return await _binding.Within(TimeoutSeconds, "bind account") ? "AccountBindSuccess" : "EmailAlreadyRegisted";
        }
        catch (Exception failure) when (failure is TimeoutException or AccountException { Error: AccountError.NetworkRequestFailed })
        {
            return "NoConnection";
        }
        catch (AccountException refusal)
        {
            var hint = GetHintKey(refusal);
            if (hint == "Unknown")
                Log.Error($"Login failed: {refusal.Message}");
            return hint;
        }
        catch (Exception failure)
        {
            Log.Error($"Account bind unexpected error: {failure.Message}");
            return "Unknown";
        }
    }

    private void RefreshConnectionState()
    {
        var email = HostedServices.Accounts.Current?.Email ?? "";
        LinkedEmail.Text = Translate.T("Account/Linked", email);
        Linked.Active = email.Length > 0;
        Unlinked.Active = email.Length == 0;
        SaveId.Refresh();
    }

    [Template("AccountBind")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Account/Title");

        var unlinked = window.Column("Unlinked", spacing: 24f);
        unlinked.Text("Account/BindWhy", style: Letters.Centered);
        var (email, password) = AddFields(unlinked);
        var bind = unlinked.Button("Bind", "Account/Bind", Meaning.Spend, icon: "Link");

        var linked = window.Column("Linked", spacing: 24f);
        var row = linked.ListRow("Connected", "Check", "Account/Connected", " ");
        var linkedEmail = row.Object.FindByName("Note")!.Get<Label>();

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
