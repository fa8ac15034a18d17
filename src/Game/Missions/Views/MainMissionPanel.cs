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
/// Drives the chain of main missions from the HUD: it makes the current one listen, shows it, and claims it once it is reached.
/// There must be exactly one in play.
/// </summary>
public sealed class MainMissionPanel : Component
{
    private int _boundMissionId = -1;
    private bool _boundObjectiveReached;
    private bool _hasStarted;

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
        UpgradeSaveData.OnUpgradeSaveDataChanged += RefreshView;
        LevelManager.OnDungeonCreated += Rebind; // what was done before may count here
        GpsManager.OnTollChanged += RefreshView;
        Terms.OnLanguageChanged += RefreshView;
        if (_hasStarted)
            Rebind();
    }

    protected override void OnStarted()
    {
        _hasStarted = true;
        Rebind();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
        GateSave.OnGateProgressChanged -= HandleGateProgressChanged;
        UpgradeSaveData.OnUpgradeSaveDataChanged -= RefreshView;
        LevelManager.OnDungeonCreated -= Rebind;
        GpsManager.OnTollChanged -= RefreshView;
        Terms.OnLanguageChanged -= RefreshView;
    }

    /// <summary>The current mission is reached.</summary>
    public static bool HasReward() => Scene.InPlay<MainMissionPanel>() is [{ _boundObjectiveReached: true }];

    /// <summary>In a fight too, but not before the cheer is over, or while a boss falls.</summary>
    public static bool CanGiveReward() => QuietMoment.IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen && !BossFall.IsUnderway;

    public static void GiveReward() => Scene.InPlay<MainMissionPanel>()[0].ClaimReward();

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
            Sheet.Object.Active = _boundObjectiveReached = false;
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

    /// <summary>A wanted poster comes first. After it the reward comes by itself.</summary>
    public void ClaimReward()
    {
        if (MainObjectiveFeature.HasPosterToStamp() || MainMissionSaveData.GetSave() is not { } save)
            return;

        var row = save.GetMissionData();
        if (MainMissionSequence.CanClaimReward(_boundMissionId, save.ID, save.ObjectiveReached, row))
            Claim(save, row!);
        else
            Rebind();
    }

    /// <summary>All in one frame, so that the reward and the step to the next mission are stored together.</summary>
    private void Claim(MainMissionSaveData save, MissionData row)
    {
        var rewards = row.ResolveRewardItems();
        CoinBurstController.Instance?.PlayRewardBurst(rewards, Sheet.Reward.Transform);
        GetItemHandler.GetItemsFromCodeAutoView(rewards, row.GetRewardViewID());
        TutorialManager.NotifyMainMissionRewardClaimed(row.ID);
        save.MissionComplete();
        Rebind();
    }

    private void Rebind()
    {
        SetMainmission();
        RefreshView();
    }

    private void HandleGateProgressChanged(GateSave gateSave) => RefreshView();

    [Template("MainMissionPanel")]
    private static void Build(SceneObject root)
    {
        root.Add(new MainMissionPanel { Sheet = MainMissionSheet.Add(root) }).Sized(MainMissionSheet.Width, MainMissionSheet.Height);
        root.Add<Mission1PerformanceTracker>();
    }
}
