using Velmoor.Game.Clock;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Missions;

/// <summary>Draws six missions for each day, in UTC, and keeps them listening.</summary>
public static class DailyMissionSystem
{
    public const int FirstDailyMissionId = 100000;
    public const int MissionsPerDay = 6;

    /// <summary>The records that listen; null before the start. After a reload the account may no longer hold them.</summary>
    [ThreadStatic] private static List<DailyMissionSaveData>? _hooked;

    /// <summary>There are other missions than before: those of a new day, or of an account that was read anew.</summary>
    [field: ThreadStatic]
    public static event Action? OnDailyMissionsRerolled;

    [field: ThreadStatic]
    public static event Action? OnDailyMissionStateChanged;

    /// <summary>Whether a mission or a chest waits for the player.</summary>
    public static bool HasSomethingToClaim =>
        SaveHandler.GetAll<DailyMissionSaveData>().Exists(static mission => mission.IsClaimable)
        || SaveHandler.GetAll<DailyMissionChestSaveData>().Exists(static chest => !chest.Claimed);

    /// <summary>Whenever the account is loaded.</summary>
    public static void Initialize()
    {
        if (_hooked is null)
            RoutineManager.OnDayPassed += HandleDayPassed;
        _hooked ??= [];
        EnsureDailyMissionsExist();
    }

    public static void NotifyMissionStateChanged() => OnDailyMissionStateChanged?.Invoke();

    private static void EnsureDailyMissionsExist()
    {
        foreach (var withdrawn in SaveHandler.GetAll<DailyMissionSaveData>().Where(static mission => mission.GetMissionData() is null))
            SaveHandler.Remove(withdrawn);

        if (SaveHandler.GetAll<DailyMissionSaveData>().Count == 0)
            RerollMissions();
        InitializeMissions();
    }

    private static void HandleDayPassed()
    {
        RerollMissions();
        InitializeMissions();
    }

    private static void RerollMissions()
    {
        DailyMissionProgressSaveData.GetDailyMissionProgressSaveData().ResetDailyExperience();
        SaveHandler.RemoveAll<DailyMissionSaveData>();
        SaveHandler.RemoveAll<DailyMissionChestSaveData>();

        var candidates = (MainMissionSaveData.Rows ?? []).Where(static row => row.ID >= FirstDailyMissionId);
        var drawn = candidates.OrderBy(static _ => Dice.Range(0, int.MaxValue))
            .DistinctBy(static row => (row.MissionObjective, row.DataID)); // never "Craft 1 thing" and "Craft 2 things" on one day
        foreach (var row in drawn.Take(MissionsPerDay))
            DailyMissionSaveData.CreateNewDailyMissionSave(row.ID);
    }

    private static void InitializeMissions()
    {
        foreach (var earlier in _hooked!)
        {
            earlier.UnsubscribeToAllTriggers();
            earlier.UnRegisterAll();
        }

        _hooked = SaveHandler.GetAll<DailyMissionSaveData>();
        foreach (var mission in _hooked)
        {
            mission.SubscribeToTriggers();
            mission.Register(static _ => NotifyMissionStateChanged());
        }

        OnDailyMissionsRerolled?.Invoke(); // after the hooks, so that a screen shows the visit of the day as done
        NotifyMissionStateChanged();
    }
}
