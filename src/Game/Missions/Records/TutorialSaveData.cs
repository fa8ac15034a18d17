/*
 * Holds the account's one-time tutorial flags, shop stages, early kill count and lists of played
 * and owed dialogue, all stored as one record through SaveHandler. Static methods are the entry
 * points for screens: simple flags go through SetOnce, which reports whether this call set the
 * flag, and shop steps go through ShopTour. Instance methods change the lists and the count, and
 * store the record only when something has changed. GetOrCreateSave brings an older record up to
 * the current dialogue version before handing it out.
 */
using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;
using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Missions.Records;

/// <summary>What the player has been taught and told. The screens that teach move it on; the tutorial's gates read it.</summary>
[SavedIn("TutorialSave")]
public sealed class TutorialSaveData : ISaveDataInstance
{
    private const string RecordKey = "TutorialSave";
    private const int CurrentDialogueMigrationVersion = 2;
    /// <summary>
    /// KillCount stops here, so a stored 21 means 21 or more.
    /// </summary>
    private const int MaxKillCount = 21;
    /// <summary>
    /// Serves both as the name of the event and as the key under which an earlier sending of it is
    /// looked up.
    /// </summary>
    private const string FirstEnemyDeathEvent = "FirstEnemyDeath";

    /// <summary>
    /// An initializer on a thread-static field runs for one thread only, so the set is created at
    /// its first use instead.
    /// </summary>
    [ThreadStatic] private static HashSet<string>? _firstEnemyDefeatClaimsThisSession;

    /// <summary>The account is older than the tutorial, and needs no first steps.</summary>
    public bool OnboardingCompleted;

    public bool EquipmentEquipped;
    public bool DragToMoveCompleted;
    public bool ClaimMissionTutorialCompleted;
    public bool UpgradeAttackTutorialCompleted;
    public bool EquipSkill102TutorialCompleted;
    public bool EquipFirstEquipmentTutorialCompleted;
    public bool EquipmentShopTutorialChestPurchased;

    /// <summary>The chest was given away, because the player had no key.</summary>
    public bool EquipmentShopUsedFreeRecovery;

    /// <inheritdoc cref="EquipmentShopUsedFreeRecovery"/>
    public bool SkillShopUsedFreeRecovery;

    public SkillShopTutorialStage EquipmentShopStage;
    public SkillShopTutorialStage SkillShopStage;
    public bool SkillShopTutorialChestPurchased;
    public bool FirstWolfHit;
    /// <summary>
    /// Outlasts the session, unlike the set of claims above, and so blocks a second claim after a
    /// restart.
    /// </summary>
    public bool FirstEnemyDefeatClaimed;
    public int KillCount;
    /// <summary>
    /// A key moves here from OwedDialogueKeys once it is played; the methods below add no key
    /// twice.
    /// </summary>
    public List<string> PlayedDialogueKeys = [];

    /// <summary>What is due to be said, and was not yet heard to its end.</summary>
    public List<string> OwedDialogueKeys = [];

    /// <summary>
    /// Stays 0 in a record that was made without a version, which makes the migration run on it
    /// once.
    /// </summary>
    public int DialogueMigrationVersion;

    /// <summary>
    /// Each thread has its own list of handlers, so a handler hears only what is raised on the
    /// thread where it subscribed. The same goes for the two events below.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? SkillShopTutorialProgressChanged;

    [field: ThreadStatic]
    public static event Action? EquipmentShopTutorialProgressChanged;

    [field: ThreadStatic]
    public static event Action? EquipmentEquipTutorialProgressChanged;

    public string KEY { get; set; } = RecordKey;

    public static TutorialSaveData? GetSave() => SaveHandler.GetWithKey<TutorialSaveData>(RecordKey);

    /// <summary>It takes a loaded account.</summary>
    public static TutorialSaveData GetOrCreateSave()
    {
        var save = GetSave() ?? new TutorialSaveData();
        save.ApplyDialogueMigrationIfNeeded(); // which stores a new one, too
        return save;
    }

    /// <summary>For a new account.</summary>
    public static void CreateNewSave()
    {
        // An existing record is left alone, so of this method and SkipOnboarding the first to
        // store one wins. The current version is set at once because a new account has no old
        // dialogue keys to shift.
        if (GetSave() is null)
            SaveHandler.Set(new TutorialSaveData { DialogueMigrationVersion = CurrentDialogueMigrationVersion });
    }

    /// <summary>For an account that was played before.</summary>
    public static void SkipOnboarding()
    {
        if (GetSave() is null)
            SaveHandler.Set(new TutorialSaveData { OnboardingCompleted = true });
    }

    public static void RecordFirstWolfHit()
    {
        SetOnce(static save => ref save.FirstWolfHit);
        // Runs whether or not the flag was just set, so a later hit tries the event again.
        GetSave()?.ReconcileTelemetry();
    }

    /// <summary>True once in the life of an account: for its very first kill, which surely drops a material.</summary>
    public static bool TryClaimFirstEnemyDefeat()
    {
        // Accounts without a usable id share one entry in the session's set.
        var account = string.IsNullOrWhiteSpace(SaveHandler.UserGuid) ? "__local_account__" : SaveHandler.UserGuid;
        // The order matters: before the save is loaded nothing is added to the set, so that an
        // early call doesn't use up the claim. Afterwards Add returns false for an account that
        // has already tried in this session.
        if (!SaveHandler.IsInitialized || !(_firstEnemyDefeatClaimsThisSession ??= []).Add(account))
            return false;
        if (!SetOnce(static save => ref save.FirstEnemyDefeatClaimed))
            return false;

        // An older account may have kills though its claim flag is still clear. The claim is then
        // used up, but returns false and sends no event. Call this before AddKillCount for the
        // same kill: with KillCount already at 1, a true first kill would look like a later one.
        var hasKilledBefore = SaveHandler.GetWithKey<GARecordSaveData>(FirstEnemyDeathEvent) is not null || GetOrCreateSave().KillCount >= 1;
        if (!hasKilledBefore)
            GameAnalyticEventHandler.SendDesignEvent(FirstEnemyDeathEvent);
        return !hasKilledBefore;
    }

    /// <summary>
    /// Only the current thread's set is dropped; the stored flag still blocks an account that has
    /// claimed.
    /// </summary>
    public static void ResetFirstEnemyDefeatSessionClaims() => _firstEnemyDefeatClaimsThisSession = null;

    public static void CompleteUpgradeAttackTutorial() => SetOnce(static save => ref save.UpgradeAttackTutorialCompleted);

    public static void CompleteEquipSkill102Tutorial() => SetOnce(static save => ref save.EquipSkill102TutorialCompleted);

    public static void CompleteEquipFirstEquipmentTutorial()
    {
        // Only the call that sets the flag sends the event and tells the listeners; repeated ones
        // end here.
        if (!SetOnce(static save => ref save.EquipFirstEquipmentTutorialCompleted))
            return;
        GameAnalyticEventHandler.SendDesignEvent("FirstEquipEquipment");
        EquipmentEquipTutorialProgressChanged?.Invoke();
    }

    /// <summary>Whether the player has left the shop with the tutorial's piece of equipment, and perhaps put it on.</summary>
    public static bool IsEquipmentEquipTutorialCheckpointReady(bool requireEquipCompleted) =>
        EquipmentShopTutorialGate.IsTutorialMission(MainMissionSaveData.CurrentMissionId)
        && GetOrCreateSave() is { EquipmentShopStage: ShopClosed, EquipmentShopTutorialChestPurchased: true } save
        && (!requireEquipCompleted || save.EquipFirstEquipmentTutorialCompleted);

    public static void TryRecordEquipmentInventoryOpened()
    {
        // Asks for less than the closing below: the shop must be left with the chest bought, but
        // the piece needn't be worn yet.
        if (IsEquipmentEquipTutorialCheckpointReady(requireEquipCompleted: false))
            GameAnalyticEventHandler.SendDesignEvent("FirstGearsOpenedAfterMission5");
    }

    public static void TryRecordEquipmentInventoryClosed()
    {
        if (IsEquipmentEquipTutorialCheckpointReady(requireEquipCompleted: true))
            GameAnalyticEventHandler.SendDesignEvent("FirstGearsClosedAfterMission5");
    }

    public static bool TryRecordSkillShopOpened() => ShopTour.Skill.TryAdvanceTo(ShopOpened, "FirstShopOpenedAfterMission3");
    public static bool TryRecordSkillShopChestPurchased() =>
        ShopTour.Skill.TryAdvanceTo(TutorialChestPurchased, "SkillTutorialLuckyDrawPurchased");
    public static bool TryRecordSkillShopLuckyDrawClosed() => ShopTour.Skill.TryAdvanceTo(LuckyDrawClosed, "SkillTutorialLuckyDrawClosed");
    public static bool TryRecordSkillShopClosed() => ShopTour.Skill.TryAdvanceTo(ShopClosed, "FirstShopClosedAfterMission3");
    public static void ReconcileSkillShopPurchaseInvariant() => ShopTour.Skill.RepairStage();

    public static bool TryRecordEquipmentShopOpened() => ShopTour.Equipment.TryAdvanceTo(ShopOpened, "FirstShopOpenedAfterMission5");
    public static bool TryRecordEquipmentShopChestPurchased() =>
        ShopTour.Equipment.TryAdvanceTo(TutorialChestPurchased, "EquipTutorialLuckyDrawPurchased");
    public static bool TryRecordEquipmentShopLuckyDrawClosed() =>
        ShopTour.Equipment.TryAdvanceTo(LuckyDrawClosed, "EquipTutorialLuckyDrawClosed");
    public static bool TryRecordEquipmentShopClosed() => ShopTour.Equipment.TryAdvanceTo(ShopClosed, "FirstShopClosedAfterMission5");
    public static void ReconcileEquipmentShopPurchaseInvariant() => ShopTour.Equipment.RepairStage();

    /// <summary>For the start of the game: whoever was cut off in a shop with the chest already bought has nothing left to do there.</summary>
    public static void EndShopToursAfterChest()
    {
        // For each shop the lucky draw is closed before the shop itself, in the order of a normal
        // visit. The results are dropped, as it makes no difference here whether a step was still
        // open.
        _ = TryRecordSkillShopLuckyDrawClosed();
        _ = TryRecordSkillShopClosed();
        _ = TryRecordEquipmentShopLuckyDrawClosed();
        _ = TryRecordEquipmentShopClosed();
    }

    /// <summary>
    /// True raises the equipment shop's event, false that of the skill shop; without listeners
    /// nothing happens.
    /// </summary>
    public static void NotifyChestProgressChanged(bool equipment) =>
        (equipment ? EquipmentShopTutorialProgressChanged : SkillShopTutorialProgressChanged)?.Invoke();

    public bool HasPlayedDialogue(string? dialogueKey) => !string.IsNullOrWhiteSpace(dialogueKey) && PlayedDialogueKeys.Contains(dialogueKey);

    public void MarkDialogueAsPlayed(string? dialogueKey)
    {
        if (string.IsNullOrWhiteSpace(dialogueKey) || HasPlayedDialogue(dialogueKey))
            return;
        PlayedDialogueKeys.Add(dialogueKey);
        // What has been played is no longer due, so both lists change before the one store.
        OwedDialogueKeys.Remove(dialogueKey);
        SaveHandler.Set(this);
    }

    public void OweDialogue(string dialogueKey)
    {
        // A key that is already owed or played is neither added nor stored again.
        if (OwedDialogueKeys.Contains(dialogueKey) || HasPlayedDialogue(dialogueKey))
            return;
        OwedDialogueKeys.Add(dialogueKey);
        SaveHandler.Set(this);
    }

    /// <summary>For what was due, and doesn't fit any more.</summary>
    public void ForgetDialogue(string dialogueKey)
    {
        if (OwedDialogueKeys.Remove(dialogueKey))
            SaveHandler.Set(this);
    }

    public void ApplyDialogueMigrationIfNeeded()
    {
        // The version guards against shifting the same keys twice: a record at 0 is shifted, set
        // to 2 and stored, and the next call returns here.
        if (DialogueMigrationVersion >= CurrentDialogueMigrationVersion)
            return;
        PlayedDialogueKeys = LegacyDialogueKeys.ShiftLegacyMainMissionDialogueKeys(PlayedDialogueKeys);
        DialogueMigrationVersion = CurrentDialogueMigrationVersion;
        SaveHandler.Set(this);
    }

    /// <summary>Nobody hears again what had another name when it was said.</summary>
    public void FollowRenamedDialogues()
    {
        // The single | is needed: with || a rename among the played keys would skip the owed ones.
        if (LegacyDialogueKeys.Rename(PlayedDialogueKeys) | LegacyDialogueKeys.Rename(OwedDialogueKeys))
            SaveHandler.Set(this);
    }

    public void AddKillCount()
    {
        if (KillCount >= MaxKillCount)
            return;
        KillCount++;
        SaveHandler.Set(this);
    }

    /// <summary>Sends what could not be sent when it happened.</summary>
    public void ReconcileTelemetry()
    {
        if (FirstWolfHit)
            GameAnalyticEventHandler.SendDesignEvent("FirstWolfHit");
    }

    /// <returns>Whether the flag was still clear.</returns>
    internal static bool SetOnce(Field<bool> flag)
    {
        // False can mean that no save is loaded as well as that the flag was already set. In the
        // first case nothing is written, and a later call can still set it.
        if (!SaveHandler.IsInitialized)
            return false;
        var save = GetOrCreateSave();
        if (flag(save))
            return false;
        // The delegate returns a reference to the field, so the same call that read the flag can
        // also assign it. For a clear FirstWolfHit the first call writes true, stores the record
        // and returns true; the next returns false.
        flag(save) = true;
        SaveHandler.Set(save);
        return true;
    }

    /// <summary>
    /// Must return by ref: with a plain value SetOnce could read the flag but not set it.
    /// </summary>
    internal delegate ref T Field<T>(TutorialSaveData save);
}
