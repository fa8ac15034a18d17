using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Records;

/// <summary>How far the player is with one mission. While its objective is open it listens to the one event that counts for it.</summary>
[SavedIn("MissionSave")]
public class MissionSaveData : ISaveDataInstance
{
    /// <summary>The mission's row.</summary>
    public int ID;

    public int CurrentValue;
    public bool ObjectiveReached;

    /// <summary>Its reward is claimed.</summary>
    public bool Completed;

    private readonly ObjectiveHooks _hooks;

    public event Action<MissionSaveData>? OnMissionProgressChanged;

    public string KEY { get; set; } = "Mission";

    public MissionSaveData() => _hooks = new ObjectiveHooks(this);

    public MissionData? GetMissionData() => GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithID<MissionData>(ID) : null;

    public virtual int GetEffectiveTargetValue() => GetMissionData()?.TargetValue ?? 0;

    public virtual void SubscribeToTriggers()
    {
        if (ObjectiveReached || GetMissionData() is not { } row)
            return;

        UnsubscribeToAllTriggers();
        if (row.GetMissionObjective() == MissionObjective.LoginGame)
        {
            CurrentValue = GetEffectiveTargetValue();
            SetToObjectiveReached();
        }
        else if (CurrentValue > 0 && CurrentValue >= GetEffectiveTargetValue()) // a newer version may ask for less
        {
            SetToObjectiveReached();
        }
        else if (MissionProgress.IsMetAlready(this, row)) // a day may begin while the hero stands where it sends him
        {
            SetToObjectiveReached();
        }
        else
        {
            _hooks.Attach(row.GetMissionObjective());
        }
    }

    public void UnsubscribeToAllTriggers() => _hooks.DetachAll();

    public virtual void AddMissionValue(int amount)
    {
        if (GetMissionData() is null)
            return;

        if (!ObjectiveReached)
        {
            var previous = CurrentValue;
            CurrentValue = (int)Math.Min((long)previous + amount, int.MaxValue); // late heaps of gold are that large
            ForceInvoke();
            OnMissionValueChanged(previous, CurrentValue);
        }

        if (CurrentValue >= GetEffectiveTargetValue())
            SetToObjectiveReached();
    }

    public virtual void SetToObjectiveReached()
    {
        if (ObjectiveReached)
            return;
        ObjectiveReached = true;
        UnsubscribeToAllTriggers();
        ForceInvoke();
    }

    /// <summary>The claim. What follows from it is up to each kind of mission.</summary>
    public virtual void MissionComplete()
    {
    }

    public void ForceInvoke() => OnMissionProgressChanged?.Invoke(this);

    public void Register(Action<MissionSaveData> callback) => OnMissionProgressChanged += callback;

    public void UnRegisterAll() => OnMissionProgressChanged = null;

    /// <summary>The upgrade that the mission names, once a level of it was bought.</summary>
    internal UpgradeSaveData? FindUpgrade() =>
        GetMissionData() is { } row && row.GetMissionObjective() == MissionObjective.UpgradeSpecificStat
        && GameDataManager.Instance.GetGameDataWithKey<UpgradeData>(row.DataID) is { } upgrade
            ? UpgradeSaveData.Find(upgrade.ID)
            : null;

    internal virtual void CheckUpgradeLevelUp(UpgradeSaveData upgradeSaveData)
    {
        if (upgradeSaveData.ID == FindUpgrade()?.ID && upgradeSaveData.Level >= GetEffectiveTargetValue())
            SetToObjectiveReached();
    }

    protected virtual void OnMissionValueChanged(int previousValue, int currentValue)
    {
    }
}
