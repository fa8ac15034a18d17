using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Missions;

/// <summary>
/// Leads from one main mission to the next: it makes the current one listen, pays it once it is reached, and goes on. It needs no
/// window.
/// </summary>
public sealed class MainMissionChain : Singleton
{
    private bool _hasBegun;

    [field: ThreadStatic]
    public static event Action? OnSetMainMission;

    private static MainMissionChain? Instance => Newest<MainMissionChain>();

    protected override void OnActivated() => LevelManager.OnDungeonCreated += BeginInArea;

    protected override void OnDeactivated() => LevelManager.OnDungeonCreated -= BeginInArea;

    /// <summary>The current mission is reached.</summary>
    public static bool HasReward() => Instance is { _hasBegun: true } && MainMissionSaveData.GetSave() is { ObjectiveReached: true };

    /// <summary>
    /// Pays for the reached mission and begins the next, all in one frame, so that both are stored together. A wanted poster comes first.
    /// </summary>
    public static void ClaimReward()
    {
        if (!HasReward() || MainObjectiveFeature.HasPosterToStamp())
            return;

        var save = MainMissionSaveData.GetSave()!;
        if (save.GetMissionData() is not { } row || !MainMissionSequence.CanClaimReward(save.ID, save.ID, save.ObjectiveReached, row))
            return;

        UnseenRewards.Grant(row.ResolveRewardItems(), row.GetRewardViewID());
        save.MissionComplete();
        Instance!.SetMainmission();
    }

    /// <summary>Makes the current mission listen. Where there is nothing left to wait for, that reaches it.</summary>
    public void SetMainmission()
    {
        _hasBegun = true;
        MainMissionSaveData.GetSave()?.SubscribeToTriggers();
        OnSetMainMission?.Invoke();
    }

    private void BeginInArea()
    {
        SetMainmission(); // what was done before may count here
        LeftLootSaveData.TakeAlong(); // after a restart the mission listens only now
    }
}
