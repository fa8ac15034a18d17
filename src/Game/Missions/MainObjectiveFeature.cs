using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.CampCombat;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions;

/// <summary>
/// Follows the hunt for the wanted foes, and stamps the poster of one that has fallen once the screen is free. Dialogues,
/// claims and offers wait here until that is over. The list itself is <see cref="WantedList"/>.
/// </summary>
public sealed class MainObjectiveFeature : Component
{
    private const float LeastWaitSeconds = 0.35f;

    [ThreadStatic] private static MainObjectiveFeature? _instance;

    private readonly PresentationQueue _queue;
    private MainObjectiveView? _activeView;
    private Routine? _pendingPopup;
    private float _pendingDefeatPopupReadyAt;

    [field: ThreadStatic]
    public static event Action? ProgressChanged;

    public required WantedButton MenuPanel { get; set; }
    public float DefeatPopupDelaySeconds { get; set; } = 1.5f;

    private static MainObjectiveFeature? Instance => _instance.OrNull();
    private static GameMode? CurrentMode => LevelManager.Instance is { CurrentAreaData: not null } level ? level.CurrentGameMode : null;

    private bool IsPresenting => _activeView is not null || WantedList.HasPendingPresentation;
    private bool IsPosterDue => _activeView is null && CanPresentInCurrentMode() && WantedList.HasPendingPresentation;

    private bool MustWait =>
        Time.UnscaledNow < _pendingDefeatPopupReadyAt || CampCombatFeature.BlocksAutomaticPopups
        || PopUPMenuUI_IAPDailyReward.IsPendingOrOpen || !QuietMoment.IsNow;

    public MainObjectiveFeature() => _queue = new PresentationQueue(() => IsPresenting);

    protected override void OnCreated() => _instance = this;

    protected override void OnActivated()
    {
        Enemy.OnEnemyHit += HandleEnemyHit;
        Enemy.OnEnemyKilled += HandleEnemyKilled;
        LevelManager.OnDungeonCreated += Refresh;
        GameManager.OnAllSaveLoadedCompleted += Refresh;
        MainMissionSaveData.OnMainMissionCompleted += NoteClaimed;
        MainMissionSaveData.OnMainMissionProgressChanged += DropStaleClaims;
        Refresh();
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyHit -= HandleEnemyHit;
        Enemy.OnEnemyKilled -= HandleEnemyKilled;
        LevelManager.OnDungeonCreated -= Refresh;
        GameManager.OnAllSaveLoadedCompleted -= Refresh;
        MainMissionSaveData.OnMainMissionCompleted -= NoteClaimed;
        MainMissionSaveData.OnMainMissionProgressChanged -= DropStaleClaims;
    }

    public static bool HasPendingOrActivePresentation() => Instance is { _queue.IsBusy: true };

    /// <returns>False when nothing is in the way: the caller goes on by itself.</returns>
    public static bool TryDeferUntilPresentationComplete(Action continuation)
    {
        if (Instance is not { _queue.IsBusy: true } feature)
            return false;
        feature._queue.Defer(continuation);
        feature.SchedulePendingPopup();
        return true;
    }

    /// <inheritdoc cref="TryDeferUntilPresentationComplete"/>
    public static bool TryDeferMainMissionClaimUntilViewClosed(int missionId, Action claim)
    {
        if (Instance is not { IsPresenting: true } feature)
            return false;
        feature._queue.DeferClaim(missionId, claim);
        feature.SchedulePendingPopup();
        return true;
    }

    public static void RegisterPendingMainMissionClaim(int missionId) => Instance?._queue.RegisterClaim(missionId);

    public static void CompleteMainMissionClaim(int missionId) => Instance?._queue.CompleteClaim(missionId);

    /// <summary>For an area that has just become ready: a poster that is due comes before all else.</summary>
    public static void TryPresentPendingNow()
    {
        if (CampCombatFeature.BlocksAutomaticPopups || Instance is not { IsPosterDue: true } feature)
            return;
        if (Time.UnscaledNow < feature._pendingDefeatPopupReadyAt || TutorialManager.HasActiveOrQueuedDialogue)
            feature.SchedulePendingPopup();
        else
            feature.OpenView(WantedList.GetPendingPresentationObjectives());
    }

    public static bool IsMainObjectiveMenuPanel(Transform transform) => Instance?.MenuPanel.Transform == transform;

    public static bool ShouldTrackGameMode(GameMode mode) => mode != GameMode.EndlessDungeon;

    public static bool CanTrackCurrentMode() => CurrentMode is { } mode && ShouldTrackGameMode(mode);

    /// <summary>No poster interrupts waves or a boss fight.</summary>
    public static bool CanPresentInCurrentMode() => CurrentMode == GameMode.None;

    /// <summary>Lets the player look through the posters.</summary>
    public void HandleMenuButtonClicked() => OpenView(presented: []);

    private static CharacterData? FindHunted(Enemy enemy) =>
        enemy.CharacterData is { } row && WantedList.IsWanted(row) && CanTrackCurrentMode() ? row : null;

    private void HandleEnemyHit(Enemy enemy)
    {
        if (FindHunted(enemy) is not { } objective || WantedList.GetOrCreateProgress(objective) is not { Encountered: false } progress)
            return;
        progress.Encountered = true;
        SaveHandler.Set(progress);
        NotifyProgressChanged(bounceMenuIcon: objective == WantedList.GetCurrentObjective());
    }

    private void HandleEnemyKilled(Enemy enemy)
    {
        if (FindHunted(enemy) is not { } objective || WantedList.GetOrCreateProgress(objective) is not { Defeated: false } progress)
            return;

        var wasCurrentTarget = objective == WantedList.GetCurrentObjective();
        progress.Encountered = progress.Defeated = true;
        progress.DefeatPresentationSeen = false;
        progress.DefeatedAtUnix = GameTimeUtlity.ToTimeStamp(Time.UtcNow) / 1000;
        SaveHandler.Set(progress);
        _pendingDefeatPopupReadyAt = Time.UnscaledNow + DefeatPopupDelaySeconds;
        if (CanPresentInCurrentMode())
            WantedList.ClaimReward(objective);
        NotifyProgressChanged(bounceMenuIcon: wasCurrentTarget && progress.RewardClaimed);
        SchedulePendingPopup();
    }

    private void NoteClaimed(int missionId) => _queue.NoteClaimed(missionId);

    private void DropStaleClaims() =>
        _queue.DropClaimsExcept(MainMissionSaveData.GetSave() is { ObjectiveReached: true } save ? save.ID : null);

    private void Refresh()
    {
        MenuPanel.RefreshMenu();
        SchedulePendingPopup();
    }

    private void Resume()
    {
        NotifyProgressChanged(bounceMenuIcon: false);
        _queue.Resume();
        SchedulePendingPopup();
    }

    private void NotifyProgressChanged(bool bounceMenuIcon)
    {
        MenuPanel.RefreshMenu();
        if (bounceMenuIcon)
            MenuPanel.PlayMenuIconBounce();
        ProgressChanged?.Invoke();
    }

    private void SchedulePendingPopup()
    {
        if (ActiveAndEnabled && IsPosterDue && _pendingPopup is not { IsRunning: true })
            _pendingPopup = Start(OpenPendingWhenReady());
    }

    private IEnumerator<Wait> OpenPendingWhenReady()
    {
        yield return Wait.RealSeconds(LeastWaitSeconds);
        while (IsPosterDue && MustWait)
            yield return Wait.Frame;
        if (IsPosterDue)
            OpenView(WantedList.GetPendingPresentationObjectives());
    }

    /// <param name="presented">Whose posters get their stamp. With any, the view closes by itself.</param>
    private void OpenView(CharacterData[] presented)
    {
        if (_activeView is not null || UIController.PopupUI(Template.Named(MainObjectiveView.TemplateName), UILayers.Splash) is not { } popup)
            return;
        _activeView = popup.Get<MainObjectiveView>();
        Array.ForEach(presented, WantedList.ClaimReward);
        _activeView.Initialize(presented, HandleViewClosed);
    }

    private void HandleViewClosed(CharacterData[] presented)
    {
        _activeView = null;
        if (!ActiveAndEnabled) // the game is being closed: the stamp is shown again next time
            return;

        foreach (var progress in presented.Select(WantedList.GetProgress).OfType<MainObjectiveProgressSaveData>())
        {
            progress.DefeatPresentationSeen = true;
            SaveHandler.Set(progress);
        }

        Resume();
    }
}
