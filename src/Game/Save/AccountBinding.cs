using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Accounts;

namespace Velmoor.Game.Save;

/// <summary>
/// Gives this device's save an e-mail address and a password. With a new address the guest becomes the login and keeps its
/// id. To an address that has a login but no save, the save moves.
/// </summary>
internal static class AccountBinding
{
    /// <returns>False when the address is taken and the save can't move there: the player has heard why.</returns>
    public static async Task<bool> BindAsync(string email, string password)
    {
        if (await CreateOrRecoverCredentialAsync(email, password) is { } login && !await EnsureCurrentSaveBoundToCredentialAsync(email, login))
            return false;

        PlayerSaveData.GetPlayerSaveData()?.BindAccount(email);
        return true;
    }

    /// <returns>The login that has the address already; null when the guest has got it.</returns>
    private static async Task<AccountVisit?> CreateOrRecoverCredentialAsync(string email, string password)
    {
        try
        {
            var account = await HostedServices.Accounts.SignUpAsync(email, password);
            Log.Info($"Account created successfully: {account.Id}");
            return null;
        }
        catch (AccountException refusal) when (refusal.Error == AccountError.EmailAlreadyInUse)
        {
            Log.Warning($"Account bind detected existing email account for '{email}'. Attempting recovery sign-in.");
            var login = await HostedServices.Host.VisitAsync(accounts => accounts.SignInAsync(email, password));
            Log.Info($"Recovered existing email account during bind: {login.Account.Id}");
            return login;
        }
    }

    private static async Task<bool> EnsureCurrentSaveBoundToCredentialAsync(string email, AccountVisit login)
    {
        var current = SaveHandler.UserGuid;
        if (login.Account.Id == current) // it worked earlier, and only the answer was lost
        {
            login.Stay();
            return true;
        }

        if (!await UserHasPlayerSaveAsync(current))
            return Skip($"source uid '{current}' does not have a player save.");

        var linked = PlayerSaveData.GetPlayerSaveData()?.Email;
        if (!string.IsNullOrWhiteSpace(linked) && !linked.Equals(email, StringComparison.OrdinalIgnoreCase))
            return Skip($"current save is already linked to '{linked}'.");

        return await SaveHandler.CloneSaveDataToNewUID(login) || Skip($"target uid '{login.Account.Id}' already has save data.", "EmailAlreadyRegisted");
    }

    private static async Task<bool> UserHasPlayerSaveAsync(string userId) =>
        await SaveHandler.SimpleLoadWithFullPath(SavePaths.InAccount(userId, AccountSaveIntegrityValidator.PlayerSavePath)) is not null;

    private static bool Skip(string reason, string hintKey = "EmailTaken")
    {
        Log.Warning($"Account bind recovery skipped because {reason}");
        HintViewManager.PlayMessage(hintKey);
        return false;
    }
}
