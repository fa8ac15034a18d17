using Velmoor.Game.Save;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Services.Database;

namespace Velmoor.Game.Startup.Entry;

/// <summary>An account that the player has deleted on another device stays deleted: nothing more is written, and the player is told.</summary>
internal static class DeletedAccount
{
    private const float CheckSeconds = 20f;

    /// <summary>Whether neither records nor a session are left.</summary>
    /// <exception cref="Exception">The database can't be asked.</exception>
    public static async Task<bool> IsGoneAsync()
    {
        if (HostedServices.Accounts.IsAccountGone)
            return true;

        var session = SaveHandler.SimpleLoadWithFullPath(SavePaths.InAccount(SaveHandler.UserGuid, "Session"));
        return await session.Within(CheckSeconds, "look for the session") is null && !await SaveHandler.AccountRootExistsAsync();
    }

    /// <summary>The same, and false while the database can't be asked.</summary>
    public static async Task<bool> IsKnownToBeGoneAsync()
    {
        try
        {
            return await IsGoneAsync();
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException)
        {
            return false;
        }
    }

    /// <summary>A run opens one account, so the next start is the one that begins anew, or asks for another login.</summary>
    public static void Tell()
    {
        Log.Warning("[GameManager] The account was deleted on another device. Nothing more is written.");
        SplashScreen.Open().ConfigureForEnd(Translate.T("Account/Deleted"));
    }
}
