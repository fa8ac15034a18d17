using System.Collections.Concurrent;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>What brings the hero nearer to another area: a passage of the one that he is in, or the map, which takes him to a waystone.</summary>
internal sealed record TravelStep(string AreaKey, int Tier, bool IsOnFoot)
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, string[]> Passages = new(StringComparer.Ordinal);

    /// <summary>Null while there is no main mission elsewhere. An arena is left by its portal.</summary>
    public static TravelStep? ToMission() =>
        MainMissionSaveData.GetSave() is { ObjectiveReached: false } save && save.GetMissionData() is { AreaKey.Length: > 0 } mission
        && LevelManager.Instance is { CurrentAreaData: { } here, CurrentGameMode: GameMode.None }
        && !(here.Key == mission.AreaKey && mission.CountsInCurrentTier())
            ? To(mission.AreaKey, mission.GetTier() ?? 0) // who tries a harder world early is led back
            : null;

    /// <summary>What the map marks: the waystone to which it takes the hero, or the mission's own area while a passage leads there.</summary>
    public static (AreaData Area, int Tier)? FindMissionOnMap()
    {
        if (ToMission() is { IsOnFoot: false } step)
            return (AreaData.Find(step.AreaKey)!, step.Tier);
        return MainMissionSaveData.GetSave() is { ObjectiveReached: false } save && save.GetMissionData() is { } mission
            && AreaData.Find(mission.AreaKey) is { } area
                ? (area, mission.GetTier() ?? DifficultySystem.CurrentTier)
                : null;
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
                return area == areaKey ? null : new TravelStep(onward[area], tier, IsOnFoot: true);
            if (DifficultySystem.CanTeleportToWaystone(tier, area))
                return new TravelStep(area, tier, IsOnFoot: false);

            // Roads run both ways. What lies next door is reached on foot, even where a waystone lies as near.
            foreach (var before in PassagesOf(area).OrderByDescending(before => before == here).Where(before => onward.TryAdd(before, area)))
                open.Enqueue(before);
        }

        return null;
    }

    private static IEnumerable<string> PassagesOf(string areaKey) => Passages
        .GetOrAdd(AreaData.Find(areaKey)!.PrefabAddress, ReadPassages)
        .Where(next => AreaData.Find(next)?.GetGameMode() == GameMode.None);

    private static string[] ReadPassages(string address)
    {
        var file = DesignFile.Read<AreaFile>($"areas/{address}.json");
        return
        [
            .. from thing in file.Places.Concat(file.Things)
               where thing.Set.ContainsKey("AreaSwitchTrigger.AreaKey")
               select thing.Set["AreaSwitchTrigger.AreaKey"].GetString()!,
        ];
    }
}
