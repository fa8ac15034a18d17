using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.EndlessDungeon.Props;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>
/// Leads to the main mission's place, or to the passage on the way there: by an arrow from afar, by a marker over it when near. A
/// closed gate on the way comes first. In a beaten arena the arrow leads to the chest, then to the portal. Where the map is the way, only a
/// passage nearby is shown.
/// </summary>
[HookOrder(999)] // after the camera has moved, and before arrow and marker take their places
public sealed class GpsManager : Singleton
{
    private const float ArrivalDistance = 12f;
    private const float SecondsBetweenLooks = 0.5f; // for another camp, while one hunts
    private const float NearbyPassage = 25f; // metres of way: as quick as the map, and soon in the picture
    private const float ArrowDistance = 4.5f; // nearer places lie within the arrow's circle, and it would point away from them
    private const float FoundDistance = 7f; // where the player sees what he has asked for
    private const float FadeSeconds = 0.3f;
    private const float SecondsAfterFight = 1f;
    private const float MarkerHeight = 2.6f;
    private const float MarkerHeightOverBubble = 4.7f;

    /// <summary>The part of the window, in shares, in which the HUD covers neither a place nor its marker.</summary>
    private static readonly Rect ClearView = new(0.08f, 0.25f, 0.84f, 0.37f);

    private static readonly Rect Picture = new(0.03f, 0.03f, 0.94f, 0.94f);

    private readonly GpsWay _way = new();
    private readonly HuntingGround _huntingGround;
    private Transform? _override;
    private bool _leadsOnce; // until the hero is there
    private Transform? _besideMap; // the passage into the area to which the map takes the hero, too
    private MapProp_Gate? _toll;
    private EnemySpawnPoint_ProjectBase? _camp; // where the mission is hunted
    private bool _isCampEmptied;
    private float _nextLookAt;
    private MissionData? _mission;
    private Transform? _missionPlace; // null while it lies in another area
    private ItemType _sought; // what the mission wants picked up
    private MapPropLabel? _arrivalMarker;
    private bool _leadsToPerson;
    private float _foughtUntil = float.NegativeInfinity;
    private float _visibility = 1f;
    private GpsExperiment? _experiment; // one for each activation, so that a late answer to an earlier one reaches nobody

    /// <summary>Another gate must be opened first, or none any more.</summary>
    [field: ThreadStatic]
    public static event Action? OnTollChanged;

    public static GpsManager? Instance => Newest<GpsManager>();

    /// <summary>Lies at the hero's feet, turned toward the goal.</summary>
    public required SceneObject Root { get; init; }

    public required GpsPointer OutScreenPointer { get; init; }
    public required Template ArrivalPointer { get; init; }

    /// <summary>Null while there is nowhere to lead.</summary>
    public Transform? GuidancePoint { get => field is { } point && point.Object.Exists() ? point : null; private set; }

    /// <summary>The closed gate on the way to the mission.</summary>
    public MapProp_Gate? Toll => _toll.OrNull();

    public GpsManager() => _huntingGround = new HuntingGround(_way);

    /// <summary>That mission is done in a menu.</summary>
    public static bool UsesStatsMenuTutorial(int currentMissionId) => currentMissionId == MainMissionSaveData.Mission2Id;

    public static Vector2 CalculateCharacterCenteredScreenPosition(Vector2 characterScreenPosition, Vector2 screenDirection, float radius) =>
        characterScreenPosition + screenDirection.Normalized() * MathF.Max(0f, radius);

    protected override void OnActivated()
    {
        LevelManager.OnDungeonCreated += SetGPS;
        MainMissionSaveData.OnMainMissionProgressChanged += SetGPS;
    }

    protected override void OnLateFrameUpdate()
    {
        if (_camp.OrNull() is { } camp && (camp.IsEmptied != _isCampEmptied || Time.Now >= _nextLookAt))
            SetGPS();
        if (_besideMap is not null)
            GuidancePoint = FindNearbyPassage();
        if (FindGoal() is { } goal && PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true } hero)
        {
            Lead(hero, goal);
        }
        else
        {
            ShowArrow(false);
            Mark(null);
        }
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCreated -= SetGPS;
        MainMissionSaveData.OnMainMissionProgressChanged -= SetGPS;
        _arrivalMarker?.Object.Destroy();
        _arrivalMarker = null;
        _experiment = null;
    }

    protected override void OnTeardown() => OutScreenPointer.OrNull()?.Object.Destroy(); // it has moved into the interface

    public void SetGPS()
    {
        if (_experiment is null && LevelManager.Instance is { IsReady: true }) // it wakes before there is an account to ask about
        {
            _experiment = new GpsExperiment();
            _experiment.ResolveAsync().Forget();
        }

        _besideMap = null;
        if (_leadsOnce && (_override is not { Object.ActiveInHierarchy: true } // it was in another area
            || _mission != MainMissionSaveData.GetSave()?.GetMissionData()))
            (_override, _leadsOnce) = (null, false);
        GuidancePoint = _override is { Object.ActiveInHierarchy: true } ? _override : FindMissionPoint();
        _camp = _override is null ? HuntingGround.CampAt(GuidancePoint) : null;
        _isCampEmptied = _camp is { IsEmptied: true };
        _sought = _mission?.GetMissionObjective() switch
        {
            MissionObjective.CollectRaw => ItemType.RawItem,
            MissionObjective.CollectGold => ItemType.Gold,
            _ => ItemType.None,
        };
        _nextLookAt = Time.Now + SecondsBetweenLooks;
        _leadsToPerson = GuidancePoint?.Object.FindAllInChildren<NPC>().Count > 0;
        if (GuidancePoint is null)
            SetToll(null);
    }

    /// <summary>Leads somewhere else until it is cleared.</summary>
    public void SetGuidanceOverride(Transform target)
    {
        (_override, _leadsOnce) = (target, false);
        SetGPS();
    }

    /// <summary>Whether an arrow helps to find it.</summary>
    public static bool IsFar(Transform place) =>
        PartyManager.Instance?.LeaderHeroPlayer is { } hero && Vector3.Distance(hero.Transform.Position, place.Position) >= FoundDistance;

    /// <summary>Leads to what the player has asked for, until he is there or the next mission begins. A lesson comes first.</summary>
    public void LeadOnce(Transform place)
    {
        if (_override is not null && !_leadsOnce)
            return;

        (_override, _leadsOnce) = (place, true);
        SetGPS();
    }

    /// <summary>Only who has set it can clear it.</summary>
    public void ClearGuidanceOverride(Transform target)
    {
        if (_override != target)
            return;

        if (!_leadsOnce)
            _huntingGround.TakeBack();
        _override = null;
        SetGPS();
    }

    private static Transform? FindPortal() => Scene.InPlay<MapProp_AreaSwitchPortal>() is [var portal] ? portal.Transform : null;

    /// <summary>What he has won, as long as he is where he won it.</summary>
    private static Transform? FindVictoryChest() =>
        LevelManager.Instance is { CurrentGameMode: GameMode.TimedBoss } && Scene.InPlay<VictoryChest>() is [{ IsWaiting: true } chest, ..] ? chest.Transform : null;

    private static bool Heals(Transform? place) => place?.Object.Find<MapProp_Waystone>() is not null;

    private static bool IsIn(Rect view, Vector3 place) =>
        Camera.Main?.WorldToScreen(place) is { Z: > 0f } pixel && view.Contains(pixel.AsVector2() / Screen.Size);

    private Transform? FindMissionPoint()
    {
        var record = MainMissionSaveData.GetSave();
        _mission = record?.GetMissionData();
        _missionPlace = null;
        if (record is not { ObjectiveReached: false } || _mission is null || UsesStatsMenuTutorial(record.ID)
            || LevelManager.Instance is not { ClonedArea: { } area } level)
        {
            return null;
        }

        if (level.CurrentAreaData!.Key != _mission.AreaKey || !_mission.CountsIn(level.CurrentTier))
        {
            if (TravelStep.ToMission() is not { } step || step.Tier != level.CurrentTier)
                return null;

            var passage = area.GetAreaSwitchTriggers().Find(passage => passage.AreaKey == step.AreaKey)?.Transform;
            _besideMap = step.IsOnFoot ? null : passage;
            return step.IsOnFoot ? passage : FindNearbyPassage();
        }

        _missionPlace = area.GPSPoints.ElementAtOrDefault(_mission.GPSPoint);
        if (_missionPlace is not null)
            return _huntingGround.Find(_mission, _missionPlace);
        Log.Error($"[GPS] Invalid GPSPoint index {_mission.GPSPoint} for mission area {_mission.AreaKey}. Count={area.GPSPoints.Count}");
        return null;
    }

    private Transform? FindNearbyPassage() =>
        _besideMap is { } passage && passage.Object.Exists() && PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true } hero
        && _way.IsWithin(NearbyPassage, hero, passage.Position)
            ? passage
            : null;

    /// <summary>A lesson's place waits until no screen lies over the game.</summary>
    private Transform? FindGoal() => _override is null
        ? FindVictoryChest() ?? (GuidancePoint is null
            ? FindPortal() ?? FindBoss() ?? FindCellarDoor()
            : FindNamedFoe() ?? FindLoot() ?? FindHunter() ?? GuidancePoint)
        : UIController.HasOpenUI() || PopUPMenuUI_NewFunctionUnlock.IsOpen ? null : GuidancePoint;

    /// <summary>Whoever runs from him in his room may lose sight of him.</summary>
    private static Transform? FindBoss() =>
        LevelManager.Instance is { CurrentGameMode: GameMode.TimedBoss } && Scene.InPlay<Boss>() is [{ IsDead: false } boss, ..] ? boss.Transform : null;

    /// <summary>Not between two missions: the next begins in a moment, and may lead elsewhere.</summary>
    private static Transform? FindCellarDoor() => MainMissionChain.HasReward() ? null : MapProp_EndlessDungeonEntrance.FindSought();

    /// <summary>The one foe whom the mission names, while he is there: he may stand metres beside his ring, and has a mark of his own.</summary>
    private Transform? FindNamedFoe()
    {
        var marks = Scene.InPlay<MissionMarker>();
        for (var i = 0; _mission is { TargetValue: 1 } && i < marks.Count; i++)
        {
            if (marks[i].Pointer.Active)
                return marks[i].Enemy.Transform;
        }

        return null;
    }

    /// <summary>The nearest thing around him that he has to pick up: it comes before the next pack.</summary>
    private Transform? FindLoot()
    {
        if (_sought == ItemType.None || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return null;

        var (drops, nearest, least) = (DropItem.GetDropItems(), (Transform?)null, ArrivalDistance);
        for (var i = 0; i < drops.Count; i++)
        {
            var distance = Vector3.Distance(hero.Transform.Position, drops[i].Transform.Position);
            if (distance < least && drops[i].DropManagerItemType == _sought && drops[i] is { IsDropItemLanded: true, IsGiven: false })
                (nearest, least) = (drops[i].Transform, distance);
        }

        return nearest;
    }

    /// <summary>The nearest of a pack that has left its camp to get him, while he strikes nobody: the marker would stand over an empty place.</summary>
    private Transform? FindHunter()
    {
        if (_camp.OrNull() is not { IsFighting: true } camp || PartyManager.Instance?.LeaderHeroPlayer is not { } hero || hero.Target.Exists())
            return null;

        Enemy? nearest = null;
        foreach (var foe in camp.Enemies)
        {
            if (foe is { isAlerted: true, IsDead: false } && (nearest is null || DistanceTo(foe) < DistanceTo(nearest)))
                nearest = foe;
        }

        return nearest?.Transform;

        float DistanceTo(Enemy foe) => Vector3.Distance(hero.Transform.Position, foe.Transform.Position);
    }

    private void Lead(HeroPlayer hero, Transform goal)
    {
        var isForMission = _override is null && GuidancePoint is not null;
        var gate = _way.FindGate(hero.Transform.Position, (GuidancePoint ?? goal).Position);
        SetToll(isForMission ? gate : null);

        var place = gate?.Transform ?? goal;
        var distance = Vector3.Distance(hero.Transform.Position, place.Position);
        var isNear = distance < ArrivalDistance;
        if (_leadsOnce && gate is null && distance < FoundDistance)
        {
            ClearGuidanceOverride(_override!);
            return;
        }

        if (isForMission && gate is null && _missionPlace is { } own && Vector3.Distance(hero.Transform.Position, own.Position) < ArrivalDistance)
            _experiment?.ReportArrival(); // not at a passage on the way there

        var isFoe = place.Object.Find<Enemy>() is not null; // who comes into the picture by himself
        var isToBeHealed = _override is not null && Heals(GuidancePoint); // a marker over the stone might stand on his head
        var hasMarker = isNear && !isFoe && !isToBeHealed
            && (goal != GuidancePoint || _override is not null || _mission is { ShowArrowAtDestination: true }); // chest and portal always have one
        Mark(hasMarker ? place : null);
        var isSeen = hasMarker ? _arrivalMarker!.IsSeen : IsIn(isFoe ? Picture : ClearView, place.Position);
        var showsArrow = isToBeHealed || (!isNear && !isFoe) || (distance > ArrowDistance && !isSeen);
        ShowArrow(showsArrow);
        FadeInFight(hero.Target.Exists() && !isFoe);
        if (showsArrow)
            Point(hero, place.Position, isForMission);
    }

    private void Point(HeroPlayer hero, Vector3 place, bool isForMission)
    {
        if (isForMission)
            _experiment?.ReportExposure();
        OutScreenPointer.Shines = _experiment is { Shines: true };
        OutScreenPointer.Heart.Object.Active = Heals(GuidancePoint);
        var (from, next) = (hero.Transform.Position, _way.FindNext(hero, place));
        Root.Transform.Place(from, Angle.Look((next - from).Flat()));
        OutScreenPointer.Point(hero.Transform, next);
    }

    private void SetToll(MapProp_Gate? gate)
    {
        if (gate == _toll) // not Toll: a gate that has been paid is gone, and somebody must hear of that, too
            return;

        _toll = gate;
        OnTollChanged?.Invoke();
    }

    private void ShowArrow(bool isShown)
    {
        OutScreenPointer.Object.Active = isShown;
        Root.Active = isShown && !UIController.IsStageGiven; // it lies on the ground, and steps back with the HUD
    }

    private void Mark(Transform? markedPlace)
    {
        if (markedPlace is not null)
        {
            _arrivalMarker ??= MapPropLabel.Show(ArrivalPointer, markedPlace);
            _arrivalMarker.SetTarget(markedPlace);
            _arrivalMarker.Offset = Vector3.UnitY * (markedPlace == GuidancePoint && _leadsToPerson ? MarkerHeightOverBubble : MarkerHeight);
        }

        _arrivalMarker?.Object.Active = markedPlace is not null;
    }

    /// <summary>Arrow and marker would lie over the hero and his foes, and he isn't going anywhere.</summary>
    private void FadeInFight(bool isFighting)
    {
        if (isFighting)
            _foughtUntil = Time.Now;
        var step = Time.Delta / FadeSeconds;
        _visibility = Math.Clamp(_visibility + (Time.Now < _foughtUntil + SecondsAfterFight ? -step : step), 0f, 1f);
        OutScreenPointer.Object.GetOrAdd<CanvasGroup>().Alpha = _visibility;
        _arrivalMarker?.Object.GetOrAdd<CanvasGroup>().Alpha = _visibility;
    }

    [Template("GpsManager")]
    private static void Build(SceneObject root)
    {
        var arrow = root.AddChild("Arrow");
        var tip = new GroundMark { Form = MarkForm.Fan, Radius = 0.55f, FanDegrees = 70f, Color = Color.Hex(0xFFD24A, 150) };
        arrow.AddChild("Tip", tip);
        tip.Transform.Place(Vector3.UnitZ * 1.1f, Angle.AroundUp(180f)); // the point of a fan is its foot
        arrow.Active = false;
        root.Add(new GpsManager { Root = arrow, OutScreenPointer = GpsPointer.Add(root), ArrivalPointer = Template.Named("ArrivalPointer") });
    }
}

/// <summary>An arrow that hops over the place to which the player is led.</summary>
internal sealed class ArrivalPointer : MapPropLabel
{
    private const float Size = 108f; // it fits between the words over a gate and a hero who is about to enter its ring
    private const float Hop = 24f;

    public required Box Arrow { get; init; }

    internal override int Turn => ScreenSpaceTurns.Goal;

    protected override bool IsPointer => true;

    protected override void OnCreated() =>
        Tween.Value(-Hop / 2f, Hop / 2f, 0.45f, up => Arrow.AnchoredPosition = Vector2.UnitY * up).With(Ease.OutQuad).Repeat(-1, thereAndBack: true).On(this);

    [Template("ArrivalPointer")]
    private static void Build(SceneObject root)
    {
        var arrow = Kit.Icon(AsColumn(root).AddChild("Room", new Box()).Sized(Size, Size + Hop).Object, "Arrow", "Guide", Size);
        arrow.Color = Color.Hex(0xFFC93C);
        var words = AddText(root); // it has none, and they would take their room
        words.Object.Active = false;
        arrow.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI);
        root.Add(new ArrivalPointer { Arrow = arrow.Box, LabelText = words, UiLayer = ScreenSpaceLayers.Prompts });
    }
}
