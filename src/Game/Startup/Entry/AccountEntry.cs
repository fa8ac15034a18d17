using Velmoor.Game.Analytics;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Clock.Timers;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Data;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Entry;

/// <summary>
/// The way from Start into the account: read all records, check them before anything is written, and set going what lives
/// by them. <see cref="AccountReturn"/> joins it after the reading.
/// </summary>
internal static class AccountEntry
{
    public static async Task LoadAsync(GameManager game, Action<string, float> onAnyHandlerLoaded)
    {
        HostedServices.Host.ReadSignInAgain();
        if (!await DamagedSave.ClearUpAsync())
        {
            GameManager.NotifyEntryBlocked(""); // the title offers the login
            return;
        }

        var wasSignedIn = HostedServices.Accounts.Current is not null;
        await SaveHandler.InitializeAsync(onAnyHandlerLoaded);
        await TryEnterAsync(game, wasSignedIn);
    }

    /// <summary>All that follows the reading, up to a running game.</summary>
    /// <param name="wasSignedIn">This device knew the account before, so it is odd when nothing is in it.</param>
    /// <param name="tellOthers">Comes once the account is open, and before the game starts.</param>
    /// <returns>False when entry was blocked, or another device has the account.</returns>
    public static async Task<bool> TryEnterAsync(GameManager game, bool wasSignedIn, Action? tellOthers = null)
    {
        GameManager.HasCompletedSaveLoad = false;
        try
        {
            if (!await CompleteSaveLoadAsync(game, wasSignedIn))
                return false;
            tellOthers?.Invoke();
        }
        catch (Exception failure)
        {
            Log.Error($"{EntryBlock.Tag} Unhandled post-login startup failure. action='blocked_no_write', exception='{failure}'");
            game.RecordStartupException(failure);
            EntryBlock.Block(EntryBlock.StartFailed, EntryBlock.StartupException, "Stage: post-login initialization", failure);
            return false;
        }

        GameStart.StartGame(game).Forget();
        return true;
    }

    /// <summary>Changes that older saves need.</summary>
    public static void GameSaveChangesDueToGameDesignChanged()
    {
        foreach (var skill in SkillSaveData.MigrateLegacyPurpleLevels())
            SaveHandler.Set(skill);
        UniqueEquipmentSaveData.ReturnStrayPiecesToBag();
        TutorialSaveData.GetSave()?.FollowRenamedDialogues();
        KnownRecipes.KeepBought();
    }

    /// <returns>False when entry was blocked, or another device has the account.</returns>
    private static async Task<bool> CompleteSaveLoadAsync(GameManager game, bool wasSignedIn)
    {
        if (EntryBlock.TryBlockForInitialSaveLoadFailures())
            return false;
        await DamagedSave.TellOfLostPlayAsync();
        if (await NewSave.IsNeededAsync(wasSignedIn) is not { } isNewSave)
            return false;

        game.isNewSave = isNewSave;
        if (isNewSave)
        {
            NewSave.Begin();
        }
        else
        {
            if (!AccountCompleteness.EnsureExistingAccountSaveCompleteBeforeWrites())
                return false;
            TutorialSaveData.SkipOnboarding();
            TutorialSaveData.EndShopToursAfterChest();
        }

        GameStart.EnsureAccountManagers(game);
        var player = PlayerSaveData.GetPlayerSaveData()!;
        await GameTimerManager.InitializeAsync();
        if (isNewSave)
            GiveFreeDungeonEntries();
        LocalTimerNotificationService.SyncTrackedTimers();
        DailyMissionSystem.Initialize();
        GameSaveChangesDueToGameDesignChanged();
        BackfillPlayerEmail(player);
        if (player.isBlackListed)
        {
            Log.Warning($"{EntryBlock.Uptime} Game entry blocked because the account is blacklisted. guid='{SaveHandler.UserGuid}'");
            EntryBlock.Block(Translate.T("HintMessage/AccountRestricted"), "ACCOUNT-BLACKLISTED", "Route: account restriction");
            return false;
        }

        if (!await SessionGuard.EnsureActiveAccountSessionAsync())
            return false;

        // No wait from here on, so that the absence and the presents that it brings are stored together.
        GameManager.PreviousSessionOfflineDurationMilliseconds = player.StampEntry(GameTimerManager.LocalTimeTick);
        EmitGameEntryAnalyticsEvents(isNewSave);
        CoreRuneSaveData.ReconcileEquipmentState();
        GameManager.HasCompletedSaveLoad = true;
        RoutineManager.Initialize(); // not before the waits above: a new week brings offers, and the load drops those that came early
        TimeLimitedBuffManager.Initialize(game.Object);
        SessionExperiments.Record(isEntry: true);
        MainMissionSaveData.GetSave()?.ReconcileMissionTelemetry();
        DailyRounds.QueueForLogin();
        GameManager.NotifyAllSaveLoaded();
        return true;
    }

    private static void GiveFreeDungeonEntries()
    {
        if (SaveHandler.GetWithKey<GameTimerSaveData>(FreeEntries.TimerKey) is not null)
            return;

        if (GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(FreeEntries.TimerKey) is { MaxCount: > 0 } row)
        {
            new GameTimerSaveData { KEY = FreeEntries.TimerKey, CountRemain = row.MaxCount }.SetTime(GameTimerManager.LocalTimeTick);
            return;
        }

        Log.Error($"[GameManager] Missing or invalid GameTimerData config for key '{FreeEntries.TimerKey}'. "
            + "New saves will not receive the Endless Dungeon daily free entry until the config is restored.");
    }

    /// <summary>The binding may have worked while its answer was lost. The save's id is that of the sign-in, so they match.</summary>
    private static void BackfillPlayerEmail(PlayerSaveData player)
    {
        if (HostedServices.Accounts.Current?.Email is { Length: > 0 } email && string.IsNullOrWhiteSpace(player.Email))
            player.BindAccount(email);
    }

    private static void EmitGameEntryAnalyticsEvents(bool isNewSave)
    {
        GameAnalyticEventHandler.SetExternalUserIdIfReady(SaveHandler.UserGuid);
        GameAnalyticEventHandler.SendDesignEvent("OpenGame", repeatable: true);
        if (isNewSave)
            GameAnalyticEventHandler.SendDesignEvent("FirstOpenGame");
        GameAnalyticEventHandler.SendDesignEvent("StartButtonClicked");
        TutorialSaveData.GetSave()?.ReconcileTelemetry();
    }
}
