using System.Collections.Concurrent;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>What brings the hero nearer to another area: a passage of the one that he is in, or the map, which takes him to a waystone.</summary>
internal sealed record TravelStep(string AreaKey, int Tier, bool IsOnFoot)
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, string?[]> Doors = new(StringComparer.Ordinal);

    /// <summary>The areas from there to where one wants to go.</summary>
    public IReadOnlyList<string> Way { get; private init; } = [AreaKey];

    /// <summary>Null while there is no main mission elsewhere.</summary>
    public static TravelStep? ToMission()
    {
        if (FindMission() is not { AreaKey.Length: > 0 } mission || LevelManager.Instance?.CurrentAreaData is not { } here)
            return null;
        if (here.GetGameMode() != GameMode.None)
            return FindWayOut(here, mission);
        return here.Key == mission.AreaKey && mission.CountsInCurrentTier()
            ? null
            : To(mission.AreaKey, mission.GetTier() ?? 0); // who tries a harder world early is led back
    }

    /// <summary>What the map marks: the waystone to which it takes the hero, or the mission's own place while he can walk there.</summary>
    public static (AreaData Area, int Tier)? FindMissionOnMap()
    {
        if (ToMission() is { IsOnFoot: false } step)
            return (AreaData.Find(step.AreaKey)!, step.Tier);
        return FindMission() is { } mission && PlaceOf(mission) is { } place ? (place, mission.GetTier() ?? DifficultySystem.CurrentTier) : null;
    }

    /// <summary>Null for an area that the hero is in, or can't get to.</summary>
    public static TravelStep? To(string areaKey, int tier)
    {
        var here = LevelManager.Instance!.CurrentAreaData!.Key;
        var onward = new Dictionary<string, string> { [areaKey] = "" };
        var open = new Queue<string>([areaKey]);
        while (open.TryDequeue(out var area))
        {
            if (area == here && tier == DifficultySystem.CurrentTier)
                return area == areaKey ? null : new TravelStep(onward[area], tier, IsOnFoot: true) { Way = ListWay(onward[area]) };
            if (DifficultySystem.CanTeleportToWaystone(tier, area))
                return new TravelStep(area, tier, IsOnFoot: false) { Way = ListWay(area) };

            // Roads run both ways. What lies next door is reached on foot, even where a waystone lies as near.
            foreach (var before in PassagesOf(area).OrderByDescending(before => before == here).Where(before => onward.TryAdd(before, area)))
                open.Enqueue(before);
        }

        return null;

        List<string> ListWay(string first)
        {
            var way = new List<string>();
            for (var area = first; area.Length > 0; area = onward[area])
                way.Add(area);
            return way;
        }
    }

    private static MissionData? FindMission() => MainMissionSaveData.GetSave() is { ObjectiveReached: false } save ? save.GetMissionData() : null;

    /// <summary>The room of the boss whom the mission names, or what lies behind the passage to which its arrow leads. Else its own area.</summary>
    private static AreaData? PlaceOf(MissionData mission) => AreaData.Find(mission.AreaKey) is { } area
        ? FindBossRoom(mission.DataID, area.Act) ?? AreaData.Find(DoorsOf(area)[mission.GPSPoint]) ?? area
        : null;

    private static AreaData? FindBossRoom(string boss, int act) => boss.Length > 0
        ? GameDataManager.Instance.GetAllGameData<AreaData>()!.FirstOrDefault(room => room.BossKey == boss && room.Act == act)
        : null;

    /// <summary>An arena is left by the portal behind its last wave. Who has no errand there may go before, where a door is open.</summary>
    private static TravelStep? FindWayOut(AreaData arena, MissionData mission)
    {
        var isErrand = mission.CountsInCurrentTier() && DoorsOf(AreaData.Find(mission.AreaKey)!)[mission.GPSPoint] == arena.Key;
        return !isErrand && arena.GetGameMode() == GameMode.ClearWaves && PassagesOf(arena.Key).FirstOrDefault() is { } next
            ? new TravelStep(next, DifficultySystem.CurrentTier, IsOnFoot: true)
            : null;
    }

    private static IEnumerable<string> PassagesOf(string areaKey) =>
        DoorsOf(AreaData.Find(areaKey)!).OfType<string>().Where(next => AreaData.Find(next)?.GetGameMode() == GameMode.None);

    /// <summary>Where each place and thing of an area leads, in their order; null for those that are no passages.</summary>
    private static string?[] DoorsOf(AreaData area) => Doors.GetOrAdd(area.PrefabAddress, static address =>
    {
        var file = DesignFile.Read<AreaFile>($"areas/{address}.json");
        return
        [
            .. from thing in file.Places.Concat(file.Things)
               select thing.Set.TryGetValue("AreaSwitchTrigger.AreaKey", out var next) ? next.GetString() : null,
        ];
    });
}
