using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Wanted;

namespace Velmoor.Game.Missions;

/// <summary>Finds missions that can't be finished where they send the player, posters without a reward, and visitors without a place.</summary>
internal sealed class MissionCheck(GameDataManager tables)
{
    /// <summary>For tables whose cells are right, each by itself.</summary>
    public IEnumerable<string> FindMistakes() =>
    [
        .. from mission in All<MissionData>()
           let mistake = FindMistake(mission)
           where mistake is not null
           select $"tables/MissionData.json, row \"{mission.Key}\", {mistake}",
        .. from foe in All<CharacterData>()
           where WantedList.IsWanted(foe) && WantedList.ResolveRewardItems(foe).Count == 0
           select $"tables/CharacterData.json, row \"{foe.Key}\", MainObjectiveRewardGetItemsDataKey: a poster without a reward is never finished",
        .. from visitor in All<DailyStageNpcData>()
           where !Holds<DailyStageNpcSlot>(visitor.AreaKey, slot => slot.Location == visitor.LocationKey)
           select $"tables/DailyStageNpcAssignmentSaveData.json, row \"{visitor.Key}\", LocationKey: found \"{visitor.LocationKey}\", "
               + $"expected that of a VisitorSlot in {visitor.AreaKey}",
    ];

    private string? FindMistake(MissionData mission)
    {
        var objective = mission.GetMissionObjective();
        var isDaily = mission.ID >= DailyMissionSystem.FirstDailyMissionId;
        var expected = objective switch
        {
            MissionObjective.None or MissionObjective.ReachPoint or MissionObjective.PlayerDie => "an objective that some event counts for",
            MissionObjective.UpgradeSpecificStat or MissionObjective.UnlockGate when isDaily => "something that can be done again each day",
            MissionObjective.FindNPC when !Holds<NPC>(mission.AreaKey, npc => npc.MatchesMissionNpcName(mission.DataID)) => $"somebody in {mission.AreaKey}",
            MissionObjective.ReachWaystone when Area(mission.DataID) is not { HaveWaystone: true } => "an area with a waystone",
            MissionObjective.DefeatSpecificEnemy when !CanMeet(mission.DataID, mission.AreaKey) => $"a foe of {mission.AreaKey}, or of a room that is entered from there",
            MissionObjective.UnlockGate when !Holds<MapProp_Gate>(mission.AreaKey, gate => mission.TryGetGateID(out var id) && gate.GateID == id) =>
                $"the number of a gate in {mission.AreaKey}",
            _ => null,
        };
        return expected is null ? FindWrongPlace(mission) : $"DataID: found {objective} \"{mission.DataID}\", expected {expected}";
    }

    /// <summary>Places go by their number, so one that is put between the others sends all later arrows astray.</summary>
    private string? FindWrongPlace(MissionData mission)
    {
        if (Area(mission.AreaKey) is not { } area)
            return null;

        var place = Template.Named(area.PrefabAddress).Sample.FindChild("Places")!.Children.ElementAtOrDefault(mission.GPSPoint);
        var isRight = place is not null && mission.GetMissionObjective() switch
        {
            MissionObjective.FindNPC => place.FindInChildren<NPC>(includeInactive: true)?.MatchesMissionNpcName(mission.DataID) == true,
            MissionObjective.UnlockGate => mission.TryGetGateID(out var id) && place.FindInChildren<MapProp_Gate>(includeInactive: true)?.GateID == id,
            MissionObjective.ReachWaystone => place.FindInChildren<MapProp_Waystone>(includeInactive: true) is not null,
            _ => true,
        };
        return isRight ? null : $"GPSPoint: found {mission.GPSPoint} (\"{place?.Name}\"), expected the place of \"{mission.DataID}\"";
    }

    /// <summary>The arrow ends at the door of a boss's room or a fight in waves, which lie in the same act as that door.</summary>
    private bool CanMeet(string foeKey, string areaKey) => Area(areaKey) is { } pointedAt && All<AreaData>().Any(area =>
        (area == pointedAt || (area.GetGameMode() != GameMode.None && area.Act == pointedAt.Act)) && LivesIn(foeKey, area));

    private bool LivesIn(string foeKey, AreaData area) =>
        area.BossKey == foeKey || tables.GetGameDataWithKey<CharacterData>(foeKey)?.AppearArea == area.Key
        || All<EnemyGroupData>().Any(group => group.IsValidForArea(area.Key)
            && DelimitedStringParser.SplitEntries(group.EnemyGroup).Exists(entry => entry.Split('(')[0].Trim() == foeKey));

    private bool Holds<T>(string areaKey, Predicate<T> isIt) where T : class =>
        Area(areaKey) is { } area && Template.Named(area.PrefabAddress).Sample.FindAllInChildren<T>(includeInactive: true).Exists(isIt);

    private AreaData? Area(string key) => tables.GetGameDataWithKey<AreaData>(key);

    private IReadOnlyList<T> All<T>() where T : class, IGameData => tables.GetAllGameData<T>()!;
}
