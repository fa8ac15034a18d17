using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Telemetry;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Views;

/// <summary>
/// Drives the chain of main missions from the HUD: it makes the current one listen, shows it, and claims it once it is
/// reached and the screen is free. There must be exactly one in play.
/// </summary>
public sealed class MainMissionPanel : Component
{
    private int _boundMissionId = -1;
    private bool _boundObjectiveReached;
    private bool _hasStarted;
    private Routine? _autoClaim;

    [field: ThreadStatic]
    public static event Action? OnSetMainMission;

    public required MainMissionSheet Sheet { get; set; }
    public Button ClaimButton => Sheet.ClaimButton;
    public Box ClaimTutorialVisualTarget => Sheet.Box;

    protected override void OnCreated() =>
        ClaimButton.Get<MainMissionClaimButtonFeedback>().Initialize(ClaimButton, Sheet.Transform, ClaimReward);

    protected override void OnActivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshView;
        GateSave.OnGateProgressChanged += HandleGateProgressChanged;
        PopUPMenuUI_MissionObjectiveReached.OnPopupClosed += RequestAutoClaim;
        GameManager.OnAllSaveLoadedCompleted += ResumePendingAutoClaim;
        UpgradeSaveData.OnUpgradeSaveDataChanged += RefreshView;
        LevelManager.OnDungeonCreated += Rebind; // what was done before may count here
        GpsManager.OnTollChanged += RefreshView;
        Terms.OnLanguageChanged += RefreshView;
        if (_hasStarted)
            Resume();
    }

    protected override void OnStarted()
    {
        _hasStarted = true;
        Resume();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
        GateSave.OnGateProgressChanged -= HandleGateProgressChanged;
        PopUPMenuUI_MissionObjectiveReached.OnPopupClosed -= RequestAutoClaim;
        GameManager.OnAllSaveLoadedCompleted -= ResumePendingAutoClaim;
        UpgradeSaveData.OnUpgradeSaveDataChanged -= RefreshView;
        LevelManager.OnDungeonCreated -= Rebind;
        GpsManager.OnTollChanged -= RefreshView;
        Terms.OnLanguageChanged -= RefreshView;
    }

    /// <summary>Makes the current mission listen, or reaches it at once when there is nothing left to wait for.</summary>
    public static void SetMainmission()
    {
        if (MainMissionSaveData.GetSave() is not { } save || save.GetMissionData() is not { Available: true } row)
            return;

        if (MissionProgress.IsMetAlready(save, row))
        {
            save.SetToObjectiveReached();
            return;
        }

        save.SubscribeToTriggers();
        OnSetMainMission?.Invoke();
    }

    public void RefreshView()
    {
        if (MainMissionSaveData.GetSave() is not { } save || save.GetMissionData() is not { Available: true } row)
        {
            Sheet.Object.Active = false;
            return;
        }

        var isNewlyReached = _boundMissionId == save.ID && !_boundObjectiveReached && save.ObjectiveReached;
        _boundMissionId = save.ID;
        _boundObjectiveReached = save.ObjectiveReached;
        Sheet.Object.Active = true;
        Sheet.Show(save, row);
        if (isNewlyReached)
            Sheet.Celebrate();
    }

    public void ClaimReward()
    {
        if (MainMissionSaveData.GetSave() is not { } save)
            return;
        var missionId = save.ID;
        if (MainObjectiveFeature.TryDeferMainMissionClaimUntilViewClosed(missionId, () => ClaimDeferredReward(missionId)))
            return;

        var row = save.GetMissionData();
        if (MainMissionSequence.CanClaimReward(_boundMissionId, missionId, save.ObjectiveReached, row))
        {
            Claim(save, row!);
            return;
        }

        MainObjectiveFeature.CompleteMainMissionClaim(missionId);
        Rebind();
    }

    private void ClaimDeferredReward(int missionId)
    {
        if (missionId == MainMissionSaveData.CurrentMissionId)
            ClaimReward();
        else
            MainObjectiveFeature.CompleteMainMissionClaim(missionId);
    }

    /// <summary>All in one frame, so that the reward and the step to the next mission are stored together.</summary>
    private void Claim(MainMissionSaveData save, MissionData row)
    {
        _autoClaim?.Stop(); // it may still wait for a boss to lie still
        var rewards = row.ResolveRewardItems();
        var bursts = CoinBurstController.Instance;
        var stepsLeft = bursts is null ? 1 : 2; // the claim and its burst end in either order

        bursts?.PlayRewardBurst(rewards, Sheet.Reward.Transform, FinishStep);
        GetItemHandler.GetItemsFromCodeAutoView(rewards, row.GetRewardViewID());
        TutorialManager.NotifyMainMissionRewardClaimed(row.ID);
        save.MissionComplete();
        Rebind();
        FinishStep();

        void FinishStep()
        {
            if (--stepsLeft == 0)
                MainObjectiveFeature.CompleteMainMissionClaim(row.ID);
        }
    }

    private void Rebind()
    {
        SetMainmission();
        RefreshView();
    }

    private void Resume()
    {
        Rebind();
        ResumePendingAutoClaim();
    }

    private void HandleGateProgressChanged(GateSave gateSave) => RefreshView();

    /// <summary>For a mission that was reached while the panel was not there to see it.</summary>
    private void ResumePendingAutoClaim()
    {
        if (!PopUPMenuUI_MissionObjectiveReached.IsOpen && MainMissionSaveData.GetSave() is { ObjectiveReached: true } save)
            RequestAutoClaim(save.ID);
    }

    private void RequestAutoClaim(int missionId)
    {
        // A notice that outlasts its mission must not take the place of the next one's request.
        if (!ActiveAndEnabled || missionId != MainMissionSaveData.CurrentMissionId)
            return;
        _autoClaim?.Stop();
        _autoClaim = Start(AutoClaim(missionId));
    }

    private IEnumerator<Wait> AutoClaim(int missionId)
    {
        do
            yield return Wait.Frame;
        while (UIController.HasOpenPopup() || CoverView.IsAnyOpen || TutorialManager.HasActiveOrQueuedDialogue || BossFall.IsUnderway);

        if (MainObjectiveFeature.TryDeferMainMissionClaimUntilViewClosed(missionId, () => RequestAutoClaim(missionId)))
            yield break;
        var save = MainMissionSaveData.GetSave()!;
        var row = save.GetMissionData();
        var hasOpenPopup = UIController.HasOpenPopup();
        if (MainMissionSequence.CanAutoClaimReward(missionId, _boundMissionId, save.ID, save.ObjectiveReached, row, hasOpenPopup))
            ClaimReward();
        else
            MainObjectiveFeature.CompleteMainMissionClaim(missionId);
    }

    [Template("MainMissionPanel")]
    private static void Build(SceneObject root)
    {
        root.Add(new MainMissionPanel { Sheet = MainMissionSheet.Add(root) }).Sized(MainMissionSheet.Width, MainMissionSheet.Height);
        root.Add<Mission1PerformanceTracker>();
    }
}
