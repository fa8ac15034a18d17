using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>What the test player does in the world: step out of warnings, fight, pick up, and go where the mission leads.</summary>
internal sealed class Adventurer
{
    private const float ThreatDistance = 7f;
    private const float WoundedBelow = 0.6f;
    private const float RestedFrom = 0.9f;
    private const float MostSecondsOfRest = 60f;
    private const int LevelsToTrain = 2;
    private const float SecondsToListen = 12f;
    private const float SecondsToLookAround = 8f;
    private const float BeginnersSecondsAfterFight = 6f;
    private const int MissionsToLearn = 15;

    private readonly Walker _walker = new();
    private readonly Hunter _hunter;
    private readonly Finds _finds;
    private readonly Pursuit _pursuit;
    private readonly HashSet<string> _areasSeen = [];
    private (int Mission, int Count) _defeats;
    private int _trainsToLevel;
    private float? _restsUntil; // null while it isn't wounded
    private float _lingersUntil;
    private Area? _area;

    public Days Days { get; }
    public Doors Doors { get; }
    public Whims Whims { get; }

    /// <summary>No foe is after the hero, so there is time for a screen.</summary>
    public bool IsCalm => Level.CurrentGameMode == GameMode.None && _hunter.FindPursuer() is null;

    /// <summary>It has been beaten during this mission.</summary>
    public bool HasLost => _defeats.Count > 0 && _defeats.Mission == MissionID;

    private bool IsTraining => PartySaveData.PlayerLevel < _trainsToLevel;

    public Adventurer(Budget budget)
    {
        _hunter = new Hunter(_walker);
        _finds = new Finds(_walker);
        _pursuit = new Pursuit(_walker, _hunter, budget);
        Days = new Days(_walker, _pursuit);
        Doors = new Doors(_walker);
        Whims = new Whims(_pursuit);
    }

    /// <summary>Another one has played before, and knows places and people.</summary>
    public void Remember(Adventurer before)
    {
        _areasSeen.UnionWith(before._areasSeen);
        _finds.Remember(before._finds);
        Doors.Remember(before.Doors);
    }

    /// <summary>
    /// Who has lost tries again at once. Who keeps losing rises some levels at the camps first. What he loses there doesn't count, or he
    /// would never leave them.
    /// </summary>
    public void NoteDefeat()
    {
        if (Whims.IsAway)
            Whims.GoHome();
        if (Whims.IsAway || IsTraining)
            return;

        _defeats = (MissionID, _defeats.Mission == MissionID ? _defeats.Count + 1 : 1);
        if (_defeats.Count > 1)
            _trainsToLevel = PartySaveData.PlayerLevel + LevelsToTrain;
    }

    /// <summary>Where it wants the map to take it, if anywhere. It tells that once.</summary>
    public Journey? TakeJourney()
    {
        var journey = _pursuit.Journey;
        _pursuit.Journey = null;
        return journey;
    }

    public void Act()
    {
        if (_area != Level.ClonedArea)
            Arrive();

        _pursuit.Journey = null;
        Doors.Look();
        if (_walker.TryDodge())
            return;

        if (Hero.GetHealthRemainRatio() < 0.5f && _finds.FindLoot(potion: true) is { } potion)
            _walker.WalkTo(potion, "fetching a potion");
        else if (_hunter.FindFoe(ThreatDistance, static foe => foe.isAlerted) is { } foe)
            Defend(foe);
        else if (_finds.FindLoot(potion: false) is { } loot)
            _walker.WalkTo(loot, "picking up loot");
        else if (IsResting())
            _walker.Stand("getting its breath back");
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
        else if (Days.IsOnRound)
            Days.MakeRound();
        else if (Whims.TryTravel())
            return;
        else if (IsTraining)
            _hunter.HuntOn();
        else if (_finds.FindWantedFoe() is { } wanted)
            _walker.WalkTo(wanted, "going after a wanted foe");
        else if (Doors.TryGoOn())
            return;
        else if (Mission is { } mission)
            _pursuit.Pursue(mission);
        else
            _walker.Stand("waiting for the next mission");
    }

    public override string ToString() => _walker.ToString();

    private void Arrive()
    {
        _area = Level.ClonedArea!;
        Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} enters {Level.CurrentAreaData!.Key}");
        _hunter.BeginHere();
        Days.Arrive();
        Doors.Remember(Level.CurrentAreaData.Key);
        if (_areasSeen.Add(Level.CurrentAreaData!.Key))
            Linger(SecondsToLookAround);
    }

    /// <summary>Not where waves come, or a clock runs.</summary>
    private void Linger(float seconds) => _lingersUntil = Level.CurrentGameMode == GameMode.None ? Time.UnscaledNow + seconds : 0f;

    /// <summary>Nobody goes wounded to the next fight who can wait a little. A boss waits for nobody.</summary>
    private bool IsResting()
    {
        var health = Hero.GetHealthRemainRatio();
        if (health >= RestedFrom || See<Boss>() is { IsDead: false, isAlerted: true })
            _restsUntil = null;
        else if (health < WoundedBelow)
            _restsUntil ??= Time.UnscaledNow + MostSecondsOfRest;
        return Time.UnscaledNow < _restsUntil;
    }

    private void Defend(Enemy foe)
    {
        _restsUntil = null;
        var isRace = Level.CurrentGameMode == GameMode.TimedBoss; // no time for the boss's helpers
        _hunter.Fight(isRace && See<Boss>() is { IsDead: false } boss ? boss : foe);
        Linger(MissionID < MissionsToLearn ? BeginnersSecondsAfterFight : 0f);
    }

    private void ClearRoom()
    {
        if (_hunter.FindFoe(float.PositiveInfinity, static _ => true) is { } foe)
            _hunter.Fight(foe);
        else if (See<MapProp_AreaSwitchPortal>() is not { } portal)
            _walker.Stand("waiting for foes or the portal");
        else if (!Doors.IsCurious && IsWrongBossNext() && See<AreaSwitchTrigger>() is { } wayOut)
            _walker.WalkTo(wayOut.Transform.Position, "leaving on foot");
        else
            _walker.LetGoAt(portal.FindInChildren<MouseUpRingTrigger>(), "taking the portal");
    }

    private static bool IsWrongBossNext() => AreaData.Find(Level.CurrentAreaData!.NextAreaKey) is { BossKey.Length: > 0 } room
        && Mission is { } mission && mission.DataID != room.BossKey;
}
