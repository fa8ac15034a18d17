/*
 * Compares the game's tables with one another and with what stands in the sample of each area's
 * template, and gives a line of text for each mistake it finds. FindMistakes runs its queries when
 * called, not as its result is read, and a row that fails several of them is named several times.
 * For missions, FindMistake picks a rule by objective and looks for the goal among the things at
 * the mission's place: PointedAt finds those, AreasPointedAt follows the passages among them, and
 * FoesPointedAt gathers who can be fought there or behind them. No level has to be in play, but
 * the tables must be loaded.
 */
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Wanted;

namespace Velmoor.Game.Missions;

/// <summary>
/// Finds missions that can't be finished where they send the player, or when, posters without a reward, camps without foes, visitors
/// without a place, and talks about what is nowhere.
/// </summary>
internal sealed class MissionCheck(GameDataManager tables)
{
    /// <summary>For tables whose cells are right, each by itself.</summary>
    public IEnumerable<string> FindMistakes() =>
    [
        .. from mission in All<MissionData>()
           let mistake = FindMistake(mission)
           where mistake is not null
           select $"tables/MissionData.json, row \"{mission.Key}\", {mistake}",
        .. from mission in All<MissionData>()
           where mission.TargetValue > 1 && !MissionProgress.UsesCountProgress(mission.GetMissionObjective())
           select $"tables/MissionData.json, row \"{mission.Key}\", TargetValue: found {mission.TargetValue}, expected 1: "
               + $"MissionProgress.UsesCountProgress does not count {mission.GetMissionObjective()}",
        .. from mission in All<MissionData>()
           where mission.Difficulty.Length > 0 && mission.AreaKey.Length == 0
           select $"tables/MissionData.json, row \"{mission.Key}\", Difficulty: found \"{mission.Difficulty}\", "
               + "expected none without an AreaKey: what is done in a screen is done in all of them",
        .. from mission in All<MissionData>()
           where MainMissionSequence.IsMainMission(mission) && mission.Difficulty.Length == 0 && mission.AreaKey.Length > 0
           select $"tables/MissionData.json, row \"{mission.Key}\", Difficulty: found none, expected the one in which the story is in {mission.AreaKey}",
        .. from place in All<ClosedPlaceData>()
           from mission in All<MissionData>()
           where mission.ID <= place.UntilMission && mission.GetTier() is { } tier && place.CountsIn(tier) && LeadsTo(mission, place.Place)
           select $"tables/ClosedPlaceData.json, row \"{place.Key}\", UntilMission: found {place.UntilMission}, "
               + $"expected less than {mission.ID}, which leads there",
        .. from area in All<AreaData>()
           from barrier in PlacedIn<MapProp_MainMissionGate>(area.Key)
           where !All<ClosedPlaceData>().Any(row => row.Place == barrier.Place)
           select $"tables/ClosedPlaceData.json: no row has the Place \"{barrier.Place}\" of a barrier in {area.Key}",
        .. from foe in All<CharacterData>()
           where WantedList.IsWanted(foe) && WantedList.ResolveRewardItems(foe).Count == 0
           select $"tables/CharacterData.json, row \"{foe.Key}\", MainObjectiveRewardGetItemsDataKey: "
               + "a poster without a reward is never finished",
        .. from area in All<AreaData>()
           from camp in PlacedIn<TierCamp>(area.Key).DistinctBy(camp => camp.Tier)
           where !All<EnemyGroupData>().Any(pack => camp.IsOfTier(pack) && pack.IsValidForArea(area.Key))
           select $"tables/EnemyGroupData.json: no row {camp.Tier}_... names {area.Key} in its Areas, so its camps stay empty on {camp.Tier}",
        .. from visitor in All<DailyStageNpcData>()
           where !PlacedIn<DailyStageNpcSlot>(visitor.AreaKey).Exists(slot => slot.Location == visitor.LocationKey)
           select $"tables/DailyStageNpcAssignmentSaveData.json, row \"{visitor.Key}\", LocationKey: found \"{visitor.LocationKey}\", "
               + $"expected that of a VisitorSlot in {visitor.AreaKey}",
        .. from line in All<TutorialDialogueData>()
           where line.About.Length > 0 && !All<AreaData>().Any(area => Sample(area.Key)?.FindChild("Things/" + line.About) is not null)
           select $"tables/TutorialDialogueData.json, row \"{line.Key}\", About: found \"{line.About}\", expected the id of one of an area's things",
    ];

    /// <summary>
    /// Gives null for a mission that can be finished, else the end of a line that FindMistakes
    /// begins with table and row. It stops at the first rule that is broken, so a mission gets at
    /// most one line from here.
    /// </summary>
    private string? FindMistake(MissionData mission)
    {
        var objective = mission.GetMissionObjective();
        // What this names depends on the objective: a person, a foe, a gate's id or an area's key.
        var goal = mission.DataID;
        // The ID alone makes a mission daily here.
        var isDaily = mission.ID >= DailyMissionSystem.FirstDailyMissionId;
        var there = $"at place {mission.GPSPoint} of {mission.AreaKey}";
        // The order of the arms matters, as the first that fits decides. A daily UnlockGate is
        // refused before its gate is looked for, so it fails even where that gate stands.
        // DefeatEnemy with an empty DataID is let through before the arm that would look for an
        // area of that name. Objectives without an arm of their own, such as CollectGold, end at
        // null and are not checked.
        var expected = objective switch
        {
            MissionObjective.None or MissionObjective.ReachPoint or MissionObjective.PlayerDie => "an objective that some event counts for",
            MissionObjective.UpgradeSpecificStat or MissionObjective.UnlockGate when isDaily => "something that can be done again each day",
            MissionObjective.FindNPC when !PointedAt<NPC>(mission).Exists(npc => npc.MatchesMissionNpcName(goal)) => $"somebody {there}",
            MissionObjective.DefeatSpecificEnemy when !FoesPointedAt(mission).Contains(goal) => $"a foe {there}, or in a room behind it",
            MissionObjective.UnlockGate when !PointedAt<MapProp_Gate>(mission).Exists(gate => $"{gate.GateID}" == goal) => $"a gate {there}",
            MissionObjective.DefeatEnemy when goal.Length == 0 => null,
            MissionObjective.ReachArea or MissionObjective.DefeatEnemy when !AreasPointedAt(mission).Any(area => area.Key == goal) =>
                $"an area behind a passage {there}",
            MissionObjective.ReachWaystone when goal != mission.AreaKey || PointedAt<MapProp_Waystone>(mission) is [] =>
                $"the area of a waystone {there}",
            _ => null,
        };
        return expected is null ? null : $"DataID: found {objective} \"{goal}\", expected {expected}";
    }

    /// <summary>
    /// A mission leads to a place if it is set there, names it as its goal, or points at a ring
    /// that has the place as its EnemyGroupSourceKey. A passage alone is not enough: the area
    /// behind it counts only if its boss is the mission's goal.
    /// </summary>
    private bool LeadsTo(MissionData mission, string place) => mission.AreaKey == place || mission.DataID == place
        || AreasPointedAt(mission).Any(area => area.Key == place && area.BossKey == mission.DataID)
        || PointedAt<MapProp_SpawnKillReward>(mission).Exists(ring => ring.EnemyGroupSourceKey == place);

    /// <summary>
    /// Gathers foes from three sources: elites at the place itself, bosses of the rooms behind its
    /// passages, and members of the packs that its camps, its rings or those rooms can bring.
    /// </summary>
    private IEnumerable<string> FoesPointedAt(MissionData mission)
    {
        // AreasPointedAt also gives the open area at the end of a chain. Its foes must not count,
        // so only rooms are kept.
        var rooms = AreasPointedAt(mission).Where(IsRoom).ToList();
        var camps = PointedAt<EnemySpawnPoint_ProjectBase>(mission);
        var rings = PointedAt<MapProp_SpawnKillReward>(mission);
        var packs = All<EnemyGroupData>().Where(pack => camps.Exists(camp => Brings(camp, pack, mission.AreaKey))
            || rings.Exists(ring => ring.EnemyGroupSourceKey == pack.Key) || rooms.Exists(room => pack.IsValidForArea(room.Key)));
        // An entry such as "Wolf(3)" is cut at the bracket and gives "Wolf"; one without a bracket
        // is kept whole. Keys may repeat, which does no harm to a search with Contains.
        return
        [
            .. PointedAt<EnemySpawnPoint_Elite>(mission).Select(home => home.EnemyKey),
            .. rooms.Select(room => room.BossKey),
            .. packs.SelectMany(pack => DelimitedStringParser.SplitEntries(pack.EnemyGroup)).Select(entry => entry.Split('(')[0].Trim()),
        ];
    }

    /// <summary>
    /// A TierCamp takes packs by tier and area, so its EnemyGroupSourceKey is not looked at. Other
    /// camps bring just the pack that they name.
    /// </summary>
    private static bool Brings(EnemySpawnPoint_ProjectBase camp, EnemyGroupData pack, string areaKey) => camp is TierCamp later
        ? pack.IsValidForArea(areaKey) && later.IsOfTier(pack)
        : pack.Key == camp.EnemyGroupSourceKey;

    /// <summary>Where the passages at a mission's place lead. The portal of a room leads on, as far as the next open area.</summary>
    private IEnumerable<AreaData> AreasPointedAt(MissionData mission)
    {
        // Besides being the result, the set ends the walk below: Add gives false for an area
        // already found, so rooms that lead back to each other can't keep it going for ever.
        var found = new HashSet<AreaData>();
        foreach (var passage in PointedAt<AreaSwitchTrigger>(mission))
        {
            // Add comes before IsRoom, so the open area that ends the walk is found too. If a
            // passage leads to room A, A to room B and B to open area C, the result is A, B and C.
            var area = Area(passage.AreaKey);
            while (area is not null && found.Add(area) && IsRoom(area))
                area = Area(area.NextAreaKey);
        }

        return found;
    }

    /// <summary>
    /// An area with a game mode is a room; one with GameMode.None is open, and the walk through
    /// portals ends there.
    /// </summary>
    private static bool IsRoom(AreaData area) => area.GetGameMode() != GameMode.None;

    /// <summary>Places go by their number, so one that is put between the others sends all later arrows astray.</summary>
    private List<T> PointedAt<T>(MissionData mission) where T : Component =>
        Sample(mission.AreaKey)?.FindChild("Places")!.Children[mission.GPSPoint].FindAllInChildren<T>(includeInactive: true) ?? [];

    /// <summary>
    /// Searches the whole area, where PointedAt searches one place of it. An area that is not in
    /// the table gives an empty list.
    /// </summary>
    private List<T> PlacedIn<T>(string areaKey) where T : Component => Sample(areaKey)?.FindAllInChildren<T>(includeInactive: true) ?? [];

    /// <summary>
    /// Null when no area has the key, which callers take as nothing being there.
    /// </summary>
    private SceneObject? Sample(string areaKey) => Area(areaKey) is { } area ? Template.Named(area.PrefabAddress).Sample : null;

    private AreaData? Area(string key) => tables.GetGameDataWithKey<AreaData>(key);

    private IReadOnlyList<T> All<T>() where T : class, IGameData => tables.GetAllGameData<T>()!;
}
