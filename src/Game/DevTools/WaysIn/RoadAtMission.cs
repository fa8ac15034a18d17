using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>Walks the road up to a main mission in the records: areas, waystones and gates, tier by tier.</summary>
internal static class RoadAtMission
{
    private const int FirstMissionBehindWaystone = 2;

    /// <returns>The mission's area when its waystone is still ahead; null when the hero begins at a waystone, or on the jetty.</returns>
    public static AreaData? Write(List<MissionData> missions, int missionID)
    {
        var party = PartySaveData.GetPartySaveData();
        party.currentTier = TierAt(missionID);
        AreaData? ahead = null;
        for (var tier = 0; tier <= party.currentTier; tier++)
            ahead = WalkTier(tier, missions.FindAll(mission => TierAt(mission.ID) == tier), missionID, party);
        SaveHandler.Set(party);
        foreach (var level in SaveHandler.GetAll<LevelSaveData>()) // the next difficulty may be open already
        {
            level.DifficultyUnlockPopupShown = true;
            SaveHandler.Set(level);
        }

        return ahead;

        int TierAt(int id) => missions.FindLast(mission => mission.ID <= id && mission.GetTier() is not null)?.GetTier() ?? 0;
    }

    /// <summary>Opens the gates of the area that the earlier missions here lay behind, now that it can be walked.</summary>
    public static void OpenPassedGates(int missionID)
    {
        var (level, tolls) = (LevelManager.Instance!, new Tolls());
        var (start, area) = (PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position, LevelSaveData.OfCurrentArea()!);
        var done = MainMissionSaveData.Rows!.Where(mission => MainMissionSequence.IsMainMission(mission) && mission.ID < missionID
            && mission.AreaKey == area.Key && mission.CountsIn(level.CurrentTier));
        foreach (var mission in done)
        {
            while (tolls.FindGateBefore(start, level.ClonedArea!.GPSPoints[mission.GPSPoint].Position) is { } gate)
            {
                area.gateSaves.Add(new GateSave { GateID = gate.GateID, AmountDeposited = gate.RestToPay, Unlocked = true });
                gate.Object.DestroyNow();
            }
        }

        LevelSaveData.SaveAtCurrentTier();
    }

    private static AreaData? WalkTier(int tier, List<MissionData> missions, int missionID, PartySaveData party)
    {
        var done = missions.FindAll(mission => mission.ID < missionID);
        List<string> entered = [LevelManager.FirstPlayableAreaKey, .. done.SelectMany(AreasOf)];
        if (missions.Find(mission => mission.ID == missionID) is { } current && entered.Contains(current.AreaKey))
            entered.Add(current.AreaKey); // to any other the player has yet to find the way
        var areas = entered.Select(AreaData.Find).OfType<AreaData>().ToList();
        var here = areas[^1];
        foreach (var area in areas.Distinct())
        {
            LevelSaveData.SetAreaWaypointFound(tier, area.Act, area.Key);
            var gates = GameDataManager.Instance.GetAllGameData<GateData>()!.Where(gate => gate.AreaKey == area.Key
                && (done.Exists(mission => Opens(mission, gate)) || (tier > 0 && area != here))); // no mission asks for them again
            LevelSaveData.FetchAreaSaveData(tier, area.Act, area.Key)!.gateSaves.AddRange(
                gates.Select(gate => new GateSave { GateID = gate.GateID, AmountDeposited = gate.UnlockCost, Unlocked = true }));
            if (HasReachedWaystone(area))
                DifficultySystem.RecordWaystone(tier, area.Act, area.Key, indexInArea: 0);
        }

        party.currentAct = here.Act;
        party.LastWayStoneLocation = areas.FindLast(HasReachedWaystone)?.Key ?? "";
        return party.LastWayStoneLocation is "" || party.LastWayStoneLocation == here.Key ? null : here;

        bool HasReachedWaystone(AreaData area) => area.HaveWaystone && missionID >= FirstMissionBehindWaystone && !missions.Exists(mission =>
            mission.ID >= missionID && mission.GetMissionObjective() == MissionObjective.ReachWaystone && mission.DataID == area.Key);
    }

    private static IEnumerable<string> AreasOf(MissionData mission) =>
        mission.GetMissionObjective() == MissionObjective.ReachArea ? [mission.AreaKey, mission.DataID] : [mission.AreaKey];

    private static bool Opens(MissionData mission, GateData gate) =>
        mission.AreaKey == gate.AreaKey && mission.TryGetGateID(out var id) && id == gate.GateID;
}
