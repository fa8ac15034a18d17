using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Missions;

/// <summary>
/// Leads from one main mission to the next: it makes the current one listen, pays it once it is reached, and goes on. It needs no
/// window; what was won waits here until somebody has the peace to look at it.
/// </summary>
public sealed class MainMissionChain : Component
{
    [ThreadStatic] private static MainMissionChain? _instance;

    private readonly Queue<(List<GameItem> Items, int ViewID)> _unseenRewards = [];
    private bool _hasBegun;

    [field: ThreadStatic]
    public static event Action? OnSetMainMission;

    private static MainMissionChain? Instance => _instance.OrNull();

    protected override void OnCreated() => _instance = this;

    protected override void OnActivated() => LevelManager.OnDungeonCreated += SetMainmission; // what was done before may count here

    protected override void OnDeactivated() => LevelManager.OnDungeonCreated -= SetMainmission;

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

        var rewards = row.ResolveRewardItems();
        var viewID = GetItemHandler.ResolveGetItemViewID(rewards, row.GetRewardViewID());
        var items = GetItemHandler.GetItemsFromCode(rewards, viewID, showRewardView: false);
        if (viewID != GetItemHandler.NoView)
            Instance!._unseenRewards.Enqueue((items, viewID));
        save.MissionComplete();
        Instance!.SetMainmission();
    }

    public static bool HasUnseenReward() => Instance is { _unseenRewards.Count: > 0 };

    public static void ShowReward()
    {
        var (items, viewID) = Instance!._unseenRewards.Dequeue();
        GetItemHandler.ShowItemsInView(items, viewID);
    }

    /// <summary>Makes the current mission listen. Where there is nothing left to wait for, that reaches it.</summary>
    public void SetMainmission()
    {
        _hasBegun = true;
        MainMissionSaveData.GetSave()?.SubscribeToTriggers();
        OnSetMainMission?.Invoke();
    }
}
