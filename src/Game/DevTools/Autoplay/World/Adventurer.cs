using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>What the test player does in the world: step out of warnings, fight, pick up, and go where the mission leads.</summary>
internal sealed class Adventurer
{
    private const float ThreatDistance = 7f;
    private const float TrainingSecondsPerDefeat = 240f;
    private const int MostDefeatsCounted = 8;
    private const float SecondsToListen = 12f;
    private const float SecondsToLookAround = 8f;
    private const float BeginnersSecondsAfterFight = 6f;
    private const int MissionsToLearn = 15;

    // Hetty and Odda send the player to the next difficulty.
    private const int FirstMissionOfNightmare = 197, FirstMissionOfHell = 262;

    private readonly Walker _walker = new();
    private readonly Hunter _hunter;
    private readonly Finds _finds;
    private readonly Tolls _tolls = new();
    private readonly Atlas _atlas = new();
    private readonly HashSet<string> _areasSeen = [];
    private readonly Budget _budget;
    private (int Mission, int Count) _defeats;
    private float _trainsUntil;
    private float _lingersUntil;
    private Journey? _journey;
    private Area? _area;
    private Vector3 _huntingGround;

    /// <summary>No foe is after the hero, so there is time for a screen.</summary>
    public bool IsCalm => Level.CurrentGameMode == GameMode.None && _hunter.FindFoe(ThreatDistance * 2f, static foe => foe.isAlerted) is null;

    /// <summary>It has been beaten during this mission.</summary>
    public bool HasLost => _defeats.Count > 0 && _defeats.Mission == MissionID;

    public Adventurer(Budget budget) => (_hunter, _finds, _budget) = (new Hunter(_walker), new Finds(_walker), budget);

    /// <summary>Who has lost tries again at once. Who keeps losing gets stronger at the camps first, each time for longer.</summary>
    public void NoteDefeat()
    {
        _defeats = (MissionID, _defeats.Mission == MissionID ? _defeats.Count + 1 : 1);
        _trainsUntil = Time.UnscaledNow + TrainingSecondsPerDefeat * Math.Min(_defeats.Count - 1, MostDefeatsCounted);
    }

    /// <summary>Where it wants the map to take it, if anywhere. It tells that once.</summary>
    public Journey? TakeJourney()
    {
        (var journey, _journey) = (_journey, null);
        return journey;
    }

    public void Act()
    {
        if (_area != Level.ClonedArea)
            Arrive();

        _journey = null;
        if (_walker.TryDodge())
            return;

        if (Hero.GetHealthRemainRatio() < 0.5f && _finds.FindLoot(potion: true) is { } potion)
            _walker.WalkTo(potion, "fetching a potion");
        else if (_hunter.FindFoe(ThreatDistance, static foe => foe.isAlerted) is { } foe)
            Defend(foe);
        else if (_finds.FindLoot(potion: false) is { } loot)
            _walker.WalkTo(loot, "picking up loot");
        else if (Time.UnscaledNow < _lingersUntil)
            _walker.Stand("looking around");
        else if (_finds.TryMeet())
            Linger(SecondsToListen);
        else if (_finds.FindStranger() is { } stranger)
            _walker.WalkTo(stranger, "walking up to somebody");
        else if (_finds.FindChest() is { } chest)
            _walker.WalkTo(chest, "walking to a chest");
        else if (Level.CurrentAreaData!.Key == LevelManager.CampSelectionAreaKey)
            _walker.LetGoAt(Scene.InPlay<MouseUpRingTrigger>()[0], "choosing a camp");
        else if (Level.CurrentGameMode != GameMode.None)
            ClearRoom();
        else if (Time.UnscaledNow < _trainsUntil)
            _hunter.Hunt(_huntingGround);
        else if (_finds.FindWantedFoe() is { } wanted)
            _walker.WalkTo(wanted, "going after a wanted foe");
        else if (Mission is { } mission)
            Pursue(mission);
        else
            _walker.Stand("waiting for the next mission");
    }

    public override string ToString() => _walker.ToString();

    private void Arrive()
    {
        _area = Level.ClonedArea!;
        Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} enters {Level.CurrentAreaData!.Key}");
        _huntingGround = Here;
        _hunter.ForgetRound();
        if (_areasSeen.Add(Level.CurrentAreaData!.Key))
            Linger(SecondsToLookAround);
    }

    private void Linger(float seconds) => _lingersUntil = Time.UnscaledNow + seconds;

    private void Defend(Enemy foe)
    {
        _hunter.Fight(Level.CurrentGameMode == GameMode.TimedBoss && See<Boss>() is { IsDead: false } boss ? boss : foe); // the clock runs
        Linger(MissionID < MissionsToLearn ? BeginnersSecondsAfterFight : 0f);
    }

    private void ClearRoom()
    {
        if (_hunter.FindFoe(float.PositiveInfinity, static _ => true) is { } foe)
            _hunter.Fight(foe);
        else if (See<MapProp_AreaSwitchPortal>() is not { } portal)
            _walker.Stand("waiting for foes or the portal");
        else if (IsWrongBossNext() && See<AreaSwitchTrigger>() is { } wayOut)
            _walker.WalkTo(wayOut.Transform.Position, "leaving on foot");
        else
            _walker.LetGoAt(portal.FindInChildren<MouseUpRingTrigger>(), "taking the portal");
    }

    private static bool IsWrongBossNext() =>
        AreaData.Find(Level.CurrentAreaData!.NextAreaKey) is { BossKey.Length: > 0 } room && Mission is { } mission && mission.DataID != room.BossKey;

    private void Pursue(MissionData mission)
    {
        _budget.Toll = 0;
        var tier = Math.Max(Level.CurrentTier, mission.ID >= FirstMissionOfHell ? 2 : mission.ID >= FirstMissionOfNightmare ? 1 : 0);
        if (mission.AreaKey.Length > 0 && (mission.AreaKey, tier) != (Level.CurrentAreaData!.Key, Level.CurrentTier))
            Travel(mission.AreaKey, tier);
        else if (GpsManager.Instance!.GuidancePoint?.Position is { } goal)
            FollowArrow(mission, goal);
        else
            _hunter.Hunt(_huntingGround); // it is done in a screen, with what the hunt brings
    }

    private void FollowArrow(MissionData mission, Vector3 goal)
    {
        if (TryPayWayTo(goal))
            return;

        if (Scene.InPlay<AreaSwitchTrigger>().FirstOrDefault(IsAtGoal) is { } passage)
            Enter(passage);
        else if (Objective == MissionObjective.UnlockGate && Scene.InPlay<MapProp_Gate>().FirstOrDefault(IsAtGoal) is { } gate)
            Pay(gate);
        else if (Objective is MissionObjective.DefeatEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw)
            _hunter.Hunt(_huntingGround = goal);
        else if (Objective is MissionObjective.DefeatSpecificEnemy)
            _hunter.Hunt(goal, mission.DataID);
        else
            _walker.WalkTo(goal, "following the arrow");

        bool IsAtGoal(Component thing) => Vector3.Distance(thing.Transform.Position, goal) < 3f;
    }

    /// <summary>By the map to the nearest waystone that is known, and from there on foot.</summary>
    private void Travel(string areaKey, int tier)
    {
        var way = _atlas.FindWay(area => IsHere(area) || DifficultySystem.CanTeleportToWaystone(tier, area), areaKey);
        if (!IsHere(way[0]))
        {
            _journey = new Journey(way[0], tier);
            if (_hunter.FindFoe(ThreatDistance * 2f, static foe => foe.isAlerted) is { } pursuer)
                _hunter.Fight(pursuer);
            else
                _walker.Stand($"opening the map for {way[0]}");
        }
        else if (Scene.InPlay<AreaSwitchTrigger>().First(passage => passage.AreaKey == way[1]) is var passage && !TryPayWayTo(passage.Transform.Position))
        {
            Enter(passage);
        }

        bool IsHere(string area) => area == Level.CurrentAreaData!.Key && tier == Level.CurrentTier;
    }

    private void Enter(AreaSwitchTrigger passage)
    {
        if (BossRoomCooldown.GetRemainingSeconds(passage.AreaKey, Level.CurrentTier) > 0)
            _hunter.Hunt(passage.Transform.Position);
        else
            _walker.WalkTo(passage.Transform.Position, $"walking to {passage.AreaKey}");
    }

    private bool TryPayWayTo(Vector3 goal)
    {
        if (_tolls.FindGateBefore(goal) is not { } gate)
            return false;

        Pay(gate);
        return true;
    }

    private void Pay(MapProp_Gate gate)
    {
        _budget.Toll = Tolls.RestToPay(gate);
        if (Gold < _budget.Toll)
            _hunter.Hunt(gate.Transform.Position);
        else
            _walker.WalkTo(gate.Transform.Position, $"paying gate {gate.GateID}");
    }
}
