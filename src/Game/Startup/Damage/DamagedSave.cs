using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Accounts;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Startup.Damage;

/// <summary>
/// Tells the player before they play on what has happened to their files, and begins no new game where an old one lies
/// without asking.
/// </summary>
internal static class DamagedSave
{
    private const int MostGamesToOffer = 3, MostGamesToLookInto = 50; // a database that was opened to others may hold hundreds

    /// <returns>False when the player would rather log in.</returns>
    public static async Task<bool> ClearUpAsync()
    {
        var services = HostedServices.Host;
        if (services.Mishap is { } mishap)
        {
            await DamagedSaveView.TellAsync(Describe(mishap));
            services.ForgetMishap();
        }

        if (services.FindLostAccounts() is not { Count: > 0 } accounts)
            return true;

        foreach (var game in await LookIntoAsync(services, accounts.Where(account => account.IsGuest).Take(MostGamesToLookInto)))
        {
            if (!await DamagedSaveView.AskAsync(Translate.T("Damage/Guest", game.Player, AgeOf(game.LastPlayed)), "Damage/PlayOn"))
                continue;
            game.Visit.Stay();
            return true;
        }

        if (accounts.FirstOrDefault(account => !account.IsGuest) is { Email: { } email }
            && await DamagedSaveView.AskAsync(Translate.T("Damage/Login", email), "Account/Login"))
            return false;

        services.ForgetMishap(); // a new game is what the player wants
        return true;
    }

    /// <summary>The account was played here while nothing could be saved, and then elsewhere. It is one of the two, whole, and never a mixture.</summary>
    public static async Task TellOfLostPlayAsync()
    {
        if (SaveHandler.LostPlay is not { } lost)
            return;
        await DamagedSaveView.TellAsync(Translate.T("Damage/PlayedElsewhere", Describe(lost)));
        SaveHandler.ForgetLostPlay();
    }

    /// <summary>In the words of the start; while the game runs, they fit as well.</summary>
    public static string Describe(StoreMishap mishap) => mishap switch
    {
        { Loss: StoreLoss.Nothing, CopyMadeAt: null } => Translate.T("Damage/Mended"),
        { Loss: StoreLoss.Nothing } => Translate.T("Damage/Copy", AgeOf(mishap.CopyMadeAt.Value)),
        { Loss: StoreLoss.SinceCopy } => Translate.T("Damage/OldCopy", AgeOf(mishap.CopyMadeAt!.Value)),
        _ => Translate.T("Damage/NoCopy"),
    };

    public static string AgeOf(DateTime utc) => Describe(Time.UtcNow - utc);

    /// <summary>As one would say it, such as "a few seconds" or "2 hours".</summary>
    public static string Describe(TimeSpan time)
    {
        return (Round(time.TotalMinutes), Round(time.TotalHours), Round(time.TotalDays)) switch
        {
            ( < 1, _, _) => Translate.T("Damage/Seconds"),
            (1, _, _) => Translate.T("Damage/Minute"),
            ( < 60 and var minutes, _, _) => Translate.T("Damage/Minutes", minutes),
            (_, 1, _) => Translate.T("Damage/Hour"),
            (_, < 24 and var hours, _) => Translate.T("Damage/Hours", hours),
            (_, _, 1) => Translate.T("Damage/Day"),
            var (_, _, days) => Translate.T("Damage/Days", days),
        };

        static int Round(double count) => (int)MathF.Round((float)count);
    }

    private static async Task<IEnumerable<LostGame>> LookIntoAsync(ServiceHost services, IEnumerable<Account> guests)
    {
        var games = new List<LostGame>();
        foreach (var guest in guests)
        {
            var visit = await services.VisitLostAsync(guest);
            var player = await visit.Database.Root().Child(SavePaths.InAccount(guest.Id, AccountSaveIntegrityValidator.PlayerSavePath)).ReadAsync();
            if (player.Exists)
                games.Add(new LostGame(visit, $"{player.Child("playerName").Value}", GameTimeUtlity.ToDateTime(player.Child("LastOnline").Value as long? ?? 0)));
        }

        return games.OrderByDescending(game => game.LastPlayed).Take(MostGamesToOffer);
    }

    private sealed record LostGame(AccountVisit Visit, string Player, DateTime LastPlayed);
}
