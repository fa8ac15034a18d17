using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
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
    private readonly MissionGoals _goals;
    private Transform? _override; // a lesson's place, which comes first
    private AskedWay? _asked;
    private MapProp_Gate? _toll;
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

    private bool IsLedElsewhere => _override is not null || _asked is not null;

    public GpsManager() => _goals = new MissionGoals(_way);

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
        if (_asked is { IsOver: true } || (!IsLedElsewhere && _goals.IsLookDue))
            SetGPS();
        if (!IsLedElsewhere && _goals.IsBesideMap)
            GuidancePoint = _goals.FindNearbyPassage();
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

        if (_asked is { IsOver: true })
            _asked = null;
        GuidancePoint = _override is { Object.ActiveInHierarchy: true } ? _override : _asked?.Place ?? _goals.TakeUpMission();
        _leadsToPerson = GuidancePoint?.Object.FindAllInChildren<NPC>().Count > 0;
        if (GuidancePoint is null)
            SetToll(null);
    }

    /// <summary>Leads somewhere else until it is cleared.</summary>
    public void SetGuidanceOverride(Transform target)
    {
        _override = target;
        SetGPS();
    }

    /// <summary>Whether an arrow helps to find it.</summary>
    public static bool IsFar(Transform place) =>
        PartyManager.Instance?.LeaderHeroPlayer is { } hero && Vector3.Distance(hero.Transform.Position, place.Position) >= FoundDistance;

    /// <summary>Leads to what the player has asked for, until he is there, has done it or begins the next mission. A lesson comes first.</summary>
    public void LeadOnce(Transform place, Func<bool> isDone)
    {
        _asked = new AskedWay(place, isDone);
        SetGPS();
    }

    /// <summary>Only who has set it can clear it.</summary>
    public void ClearGuidanceOverride(Transform target)
    {
        if (_override != target)
            return;

        _override = null;
        if (_asked is null)
            _goals.TakeBack();
        SetGPS();
    }

    private static bool Heals(Transform? place) => place?.Object.Find<MapProp_Waystone>() is not null;

    private static bool IsIn(Rect view, Vector3 place) =>
        Camera.Main?.WorldToScreen(place) is { Z: > 0f } pixel && view.Contains(pixel.AsVector2() / Screen.Size);

    /// <summary>What isn't the mission's waits until no screen lies over the game.</summary>
    private Goal? FindGoal()
    {
        if (!IsLedElsewhere)
            return _goals.FindGoal(GuidancePoint);
        return GuidancePoint is { } point && !UIController.HasOpenUI() && !PopUPMenuUI_NewFunctionUnlock.IsOpen
            ? new Goal(point, Heals(point) ? GoalSign.Arrow : GoalSign.Marker)
            : null;
    }

    private void Lead(HeroPlayer hero, Goal goal)
    {
        var isForMission = !IsLedElsewhere && GuidancePoint is not null;
        var gate = _way.FindGate(hero.Transform.Position, (GuidancePoint ?? goal.Place).Position);
        SetToll(isForMission ? gate : null);

        if (gate is not null)
            goal = new Goal(gate.Transform, goal.Sign == GoalSign.Foe ? GoalSign.Marker : goal.Sign);
        var (place, sign) = goal;
        var distance = Vector3.Distance(hero.Transform.Position, place.Position);
        var isNear = distance < ArrivalDistance;
        if (_override is null && _asked is not null && gate is null && distance < FoundDistance)
        {
            _asked = null;
            SetGPS();
            return;
        }

        if (isForMission && gate is null && _goals.Place is { } own && Vector3.Distance(hero.Transform.Position, own.Position) < ArrivalDistance)
            _experiment?.ReportArrival(); // not at a passage on the way there

        var hasMarker = isNear && sign == GoalSign.Marker;
        Mark(hasMarker ? place : null);
        var isSeen = hasMarker ? _arrivalMarker!.IsSeen : IsIn(sign == GoalSign.Foe ? Picture : ClearView, place.Position);
        var showsArrow = sign == GoalSign.Arrow || (!isNear && sign != GoalSign.Foe) || (distance > ArrowDistance && !isSeen);
        ShowArrow(showsArrow);
        FadeInFight(hero.Target.Exists() && sign != GoalSign.Foe);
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
