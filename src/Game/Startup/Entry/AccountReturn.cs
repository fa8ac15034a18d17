using Velmoor.Game.Clock.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Mail;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Entry;

/// <summary>The way back to an account that another device has played meanwhile. From its records on it is the way of every start.</summary>
internal static class AccountReturn
{
    private const float FlushSeconds = 20f;

    /// <summary>Claims the session and reads all records again. Writes stay suspended.</summary>
    /// <returns>False when that can't be done now, and the player was told.</returns>
    public static async Task<bool> TryReclaimAsync()
    {
        var isClaimed = false;
        UIController.ShowGeneralBlackScreen(true);
        try
        {
            // What was on its way when the other device came must not arrive once the account is ours again.
            await SaveHandler.FlushPendingWritesAsync().Within(FlushSeconds, "finish earlier saves");
            if (await DeletedAccount.IsGoneAsync())
            {
                DeletedAccount.Tell();
                return false;
            }

            await SaveHandler.ClaimAccountAsync(SaveHandler.UserGuid, resumeWrites: false);
            isClaimed = true;
            GameStart.TakeDown(GameManager.Instance!); // an answer that came late may have opened something
            await SaveHandler.ReloadAllDataAsync();
            if (SaveHandler.HasLoadedAnySaveData() || NewSave.IsUnfinished)
                return true;
            DeletedAccount.Tell(); // while it was read
            return false;
        }
        catch (Exception failure)
        {
            AccountSessionManager.StopMonitoring();
            AccountSessionManager.SuspendWrites();
            Log.Warning($"[GameManager] Failed to restore account state after remote login kick: {failure.Message}");
            const string route = "Route: remote session resume; Stage: ";
            const string noSession = "Unable to reconnect the account session. Please capture the support details below.";
            if (isClaimed)
                EntryBlock.BlockForDatabaseFailure(route + "account data reload", failure);
            else
                EntryBlock.Block(noSession, DatabaseFailures.GetSessionDiagnosticCode(failure), route + "session claim", failure);
            return false;
        }
        finally
        {
            UIController.ShowGeneralBlackScreen(false);
        }
    }

    /// <summary>For those who stay. The HUD and all that comes with it is made afterwards, and reads the account by itself.</summary>
    public static void NotifyReloaded()
    {
        PlayerSaveData.NotifySaveDataChanged();
        CurrencySaveData.NotifyAmountChanged();
        PartySaveData.NotifyPartySaveChanged();
        SkillSaveData.NotifySaveDataChanged();
        UpgradeSaveData.NotifyUpgradeSaveDataChanged();
        GameTimerSaveData.NotifyGameTimerSaveDataChanged();
        MainMissionSaveData.NotifyMainMissionProgressChanged();
        MailSaveData.NotifyMailboxChanged();
        ItemSystem.NotifyEquipmentCollectionChanged();
        ItemSystem.NotifySkillCardCollectionChanged();
        PopupBundleManager.Instance?.NotifyActiveBundlesChanged();
    }
}
