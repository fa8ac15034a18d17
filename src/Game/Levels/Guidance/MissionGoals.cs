using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.EndlessDungeon.Props;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Knows where the main mission leads in this area, and what comes before that.</summary>
internal sealed class MissionGoals(GpsWay way)
{
    private const float SecondsBetweenLooks = 0.5f; // for another camp, while one hunts
    private const float NearbyPassage = 25f; // metres of way: as quick as the map, and soon in the picture
    private const float NearbyLoot = 12f;

    private readonly HuntingGround _huntingGround = new(way);
    private Transform? _besideMap; // the passage into the area to which the map takes the hero, too
    private EnemySpawnPoint_ProjectBase? _camp; // where the mission is hunted
    private bool _isCampEmptied;
    private float _nextLookAt;

    public MissionData? Mission { get; private set; }

    /// <summary>Null while it lies in another area.</summary>
    public Transform? Place { get; private set; }

    /// <summary>The hunt may lead to another camp by now.</summary>
    public bool IsLookDue => _camp.OrNull() is { } camp && (camp.IsEmptied != _isCampEmptied || Time.Now >= _nextLookAt);

    /// <summary>The map is the way, and only a passage nearby is shown.</summary>
    public bool IsBesideMap => _besideMap is not null;

    private static bool IsInBossRoom => LevelManager.Instance is { CurrentGameMode: GameMode.TimedBoss };

    private ItemType Sought => Mission?.GetMissionObjective() switch
    {
        MissionObjective.CollectRaw => ItemType.RawItem,
        MissionObjective.CollectGold => ItemType.Gold,
        _ => ItemType.None,
    };

    /// <summary>Reads which mission is on.</summary>
    /// <returns>Its place, the camp where it is hunted now, or the passage on the way there.</returns>
    public Transform? TakeUpMission()
    {
        var record = MainMissionSaveData.GetSave();
        Mission = record?.GetMissionData();
        (Place, _besideMap, _camp) = (null, null, null);
        if (record is not { ObjectiveReached: false } || Mission is null || GpsManager.UsesStatsMenuTutorial(record.ID)
            || LevelManager.Instance is not { ClonedArea: { } area } level)
        {
            return null;
        }

        if (level.CurrentAreaData!.Key != Mission.AreaKey || !Mission.CountsIn(level.CurrentTier))
        {
            if (TravelStep.ToMission() is not { } step || step.Tier != level.CurrentTier)
                return null;

            var passage = area.GetAreaSwitchTriggers().Find(passage => passage.AreaKey == step.AreaKey)?.Transform;
            _besideMap = step.IsOnFoot ? null : passage;
            return step.IsOnFoot ? passage : FindNearbyPassage();
        }

        Place = area.GPSPoints.ElementAtOrDefault(Mission.GPSPoint);
        if (Place is null)
        {
            Log.Error($"[GPS] Invalid GPSPoint index {Mission.GPSPoint} for mission area {Mission.AreaKey}. Count={area.GPSPoints.Count}");
            return null;
        }

        var point = _huntingGround.Find(Mission, Place);
        _camp = HuntingGround.CampAt(point);
        (_isCampEmptied, _nextLookAt) = (_camp is { IsEmptied: true }, Time.Now + SecondsBetweenLooks);
        return point;
    }

    public Transform? FindNearbyPassage() =>
        _besideMap is { } passage && passage.Object.Exists() && PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true } hero
        && way.IsWithin(NearbyPassage, hero, passage.Position)
            ? passage
            : null;

    /// <inheritdoc cref="HuntingGround.TakeBack"/>
    public void TakeBack() => _huntingGround.TakeBack();

    /// <summary>The first that is there.</summary>
    public Goal? FindGoal(Transform? point) => FindVictoryChest()
        ?? (point is null
            ? FindPortal() ?? FindBoss() ?? FindCellarDoor()
            : FindNamedFoe() ?? FindLoot() ?? FindHunter()
                ?? new Goal(point, Mission is { ShowArrowAtDestination: true } ? GoalSign.Marker : GoalSign.None));

    /// <summary>What he has won, as long as he is where he won it.</summary>
    private static Goal? FindVictoryChest() =>
        IsInBossRoom && Scene.InPlay<VictoryChest>() is [{ IsWaiting: true } chest, ..] ? new(chest.Transform) : null;

    private static Goal? FindPortal() => Scene.InPlay<MapProp_AreaSwitchPortal>() is [var portal] ? new(portal.Transform) : null;

    /// <summary>Whoever runs from him in his room may lose sight of him.</summary>
    private static Goal? FindBoss() =>
        IsInBossRoom && Scene.InPlay<Boss>() is [{ IsDead: false } boss, ..] ? new(boss.Transform, GoalSign.Foe) : null;

    /// <summary>Not between two missions: the next begins in a moment, and may lead elsewhere.</summary>
    private static Goal? FindCellarDoor() =>
        !MainMissionChain.HasReward() && MapProp_EndlessDungeonEntrance.FindSought() is { } door ? new(door) : null;

    /// <summary>The one foe whom the mission names, while he is there: he may stand metres beside his ring, and has a mark of his own.</summary>
    private Goal? FindNamedFoe()
    {
        var marks = Scene.InPlay<MissionMarker>();
        for (var i = 0; Mission is { TargetValue: 1 } && i < marks.Count; i++)
        {
            if (marks[i].Pointer.Active)
                return new(marks[i].Enemy.Transform, GoalSign.Foe);
        }

        return null;
    }

    /// <summary>
    /// The nearest thing around him that he has to pick up: it comes before the next pack. The way there counts, or what lies behind a wall
    /// would draw the arrow to and fro.
    /// </summary>
    private Goal? FindLoot()
    {
        var sought = Sought;
        if (sought == ItemType.None || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return null;

        var (drops, nearest, least) = (DropItem.GetDropItems(), (Transform?)null, NearbyLoot);
        for (var i = 0; i < drops.Count; i++)
        {
            if (drops[i].DropManagerItemType == sought && drops[i] is { IsDropItemLanded: true, IsGiven: false }
                && way.Measure(hero, drops[i].Transform.Position, most: least) is var metres && metres < least)
                (nearest, least) = (drops[i].Transform, metres);
        }

        return nearest is null ? null : new(nearest);
    }

    /// <summary>The nearest of a pack that has left its camp to get him, while he strikes nobody: the marker would stand over an empty place.</summary>
    private Goal? FindHunter()
    {
        if (_camp.OrNull() is not { IsFighting: true } camp || PartyManager.Instance?.LeaderHeroPlayer is not { } hero || hero.Target.Exists())
            return null;

        Enemy? nearest = null;
        foreach (var foe in camp.Enemies)
        {
            if (foe is { IsHunting: true, IsDead: false } && (nearest is null || DistanceTo(foe) < DistanceTo(nearest)))
                nearest = foe;
        }

        return nearest is null ? null : new(nearest.Transform, GoalSign.Foe);

        float DistanceTo(Enemy foe) => Vector3.Distance(hero.Transform.Position, foe.Transform.Position);
    }
}
