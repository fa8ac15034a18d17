using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>The levels bought of one gold upgrade. Its KEY is its ID. <see cref="UpgradeRules"/> sells them.</summary>
[SavedIn("UpgradeSaves")]
public sealed class UpgradeSaveData : ISaveDataInstance
{
    /// <summary>The upgrade's row.</summary>
    public int ID;

    public int Level;

    [field: ThreadStatic]
    public static event Action? OnUpgradeSaveDataChanged;

    [field: ThreadStatic]
    public static event Action<UpgradeSaveData>? OnUpgradeLevelUp;

    public string KEY { get; set; } = "";

    /// <summary>Null before the first level is bought.</summary>
    public static UpgradeSaveData? Find(int id) => SaveHandler.GetWithKey<UpgradeSaveData>($"{id}");

    public static int GetLevel(int id) => Find(id)?.Level ?? 0;

    /// <summary>The first level.</summary>
    public static UpgradeSaveData CreateNewSave(int id)
    {
        var upgrade = new UpgradeSaveData { KEY = $"{id}", ID = id };
        upgrade.LevelUp();
        return upgrade;
    }

    public static void NotifyUpgradeSaveDataChanged() => OnUpgradeSaveDataChanged?.Invoke();

    public void LevelUp()
    {
        Level++;
        SaveHandler.Set(this);
        ReconcileUpgradeAttackTutorial();
        OnUpgradeSaveDataChanged?.Invoke();
        OnUpgradeLevelUp?.Invoke(this);
        ReconcileUpgradeAttackTutorial();
    }

    /// <summary>A player who finds the upgrades before their mission needs no lesson.</summary>
    private static void ReconcileUpgradeAttackTutorial()
    {
        if (MainMissionSaveData.GetSave() is { } mission && UpgradeAttackTutorialGate.ShouldCompleteBeforeAttackMission(mission.ID))
            TutorialSaveData.CompleteUpgradeAttackTutorial();
    }
}
