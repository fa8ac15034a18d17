using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Telemetry;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Views;

/// <summary>The main mission on the HUD. It cheers when the mission is reached, and lets its reward fly when it is paid.</summary>
public sealed class MainMissionPanel : Component
{
    private int _boundMissionId = -1;
    private bool _boundObjectiveReached;

    public static event Action? OnSetMainMission
    {
        add => MainMissionChain.OnSetMainMission += value;
        remove => MainMissionChain.OnSetMainMission -= value;
    }

    public required MainMissionSheet Sheet { get; set; }
    public Button ClaimButton => Sheet.ClaimButton;
    public Box ClaimTutorialVisualTarget => Sheet.Box;

    protected override void OnCreated() =>
        ClaimButton.Get<MainMissionClaimButtonFeedback>().Initialize(ClaimButton, Sheet.Transform, ClaimReward);

    protected override void OnActivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshView;
        MainMissionSaveData.OnMainMissionCompleted += PlayRewardBurst;
        OnSetMainMission += RefreshView;
        GateSave.OnGateProgressChanged += HandleGateProgressChanged;
        UpgradeSaveData.OnUpgradeSaveDataChanged += RefreshView;
        GpsManager.OnTollChanged += RefreshView;
        MainObjectiveFeature.ProgressChanged += RefreshView;
        HeroPlayer.OnEquipmentRefreshed += RefreshView; // the reward may be another of the weapon in hand
        Terms.OnLanguageChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshView;
        MainMissionSaveData.OnMainMissionCompleted -= PlayRewardBurst;
        OnSetMainMission -= RefreshView;
        GateSave.OnGateProgressChanged -= HandleGateProgressChanged;
        UpgradeSaveData.OnUpgradeSaveDataChanged -= RefreshView;
        GpsManager.OnTollChanged -= RefreshView;
        MainObjectiveFeature.ProgressChanged -= RefreshView;
        HeroPlayer.OnEquipmentRefreshed -= RefreshView;
        Terms.OnLanguageChanged -= RefreshView;
    }

    public static void SetMainmission() => Scene.Find<MainMissionChain>()?.SetMainmission();

    public void ClaimReward() => MainMissionChain.ClaimReward();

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
            Celebrate();
    }

    private void Celebrate()
    {
        Sheet.Celebrate();
        if (!PopUPMenuUI_MissionObjectiveReached.Play())
            HintViewManager.PlayMessage("MissionCompleted");
    }

    private void PlayRewardBurst(int claimedMissionId) => CoinBurstController.Instance?.PlayRewardBurst(
        GameDataManager.Instance.GetGameDataWithID<MissionData>(claimedMissionId)!.ResolveRewardItems(), Sheet.Reward.Transform);

    private void HandleGateProgressChanged(GateSave gateSave) => RefreshView();

    [Template("MainMissionPanel")]
    private static void Build(SceneObject root)
    {
        root.Add(new MainMissionPanel { Sheet = MainMissionSheet.Add(root) }).Sized(MainMissionSheet.Width, MainMissionSheet.Height);
        root.Add<Mission1PerformanceTracker>();
    }
}
