using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Missions;

/// <summary>Shows an object from a main mission on, and may hide it again with a later one.</summary>
public sealed class EnableAfterMainMission : Component
{
    /// <summary>Its own object when null.</summary>
    public SceneObject? TargetObject { get; set; }

    public int RequiredMissionId { get; set; }

    /// <summary>The first mission without it; null where it stays.</summary>
    public int? EndMissionId { get; set; }

    /// <summary>Hides it until the account is there to be asked.</summary>
    public bool DisableTargetByDefault { get; set; } = true;

    // It listens for all its life, for it may have switched its own object off.
    protected override void OnCreated()
    {
        TargetObject ??= Object;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshTargetState;
        GameManager.OnAllSaveLoadedCompleted += RefreshTargetState;
        if (GameManager.HasCompletedSaveLoad)
            RefreshTargetState();
        else if (DisableTargetByDefault)
            TargetObject.Active = false;
    }

    protected override void OnTeardown()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshTargetState;
        GameManager.OnAllSaveLoadedCompleted -= RefreshTargetState;
    }

    private void RefreshTargetState()
    {
        if (!GameManager.HasCompletedSaveLoad)
            return;

        var mission = MainMissionSaveData.CurrentMissionId;
        TargetObject.OrNull()?.Active = MainMissionSequence.HasStartedMission(mission, RequiredMissionId) && !(mission >= EndMissionId);
    }
}
