/*
 * Makes a portal that carries out one action, handed in by SetAction, when the player lets go
 * inside its ring. Words and action are kept in fields, so SetAction may come before or after the
 * label exists. Without an action the portal leads back to the last waystone. While active it also
 * passes the story's progress on to its own OnStoryProgress list.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Sound;
using Velmoor.Game.Analytics;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props;

/// <summary>The way out of a beaten arena. It goes with its area, so that a refused way shuts nobody in.</summary>
public sealed class MapProp_AreaSwitchPortal : MapPropBase
{
    private const string TravelToNextAreaTerm = "AreaSwitchPortal_TravelToNextArea";
    private const string ReturnWaypointTerm = "AreaSwitchPortal_ReturnWaypoint";
    private const string ChallengeBossTerm = "AreaSwitchPortal_ChallengeBoss";
    private const string EnterPortalEventPrefix = "EnterPortal:";

    private Action? _portalAction;
    private string _label = Translate.T(ReturnWaypointTerm);
    private string? _sourceAreaKey;

    /// <summary>Its label names where it leads, also while the hero stands in it.</summary>
    public override string? MouseUpHintTerm => null;

    /// <summary>A quest has gone on, which may open the place where it leads.</summary>
    public EventList OnStoryProgress { get; } = new();

    protected override void OnActivated()
    {
        base.OnActivated();
        // The event is static and would keep hold of a portal that is gone, so OnDeactivated takes
        // the same handler off again.
        MainMissionSaveData.OnMainMissionProgressChanged += OnStoryProgress.Invoke;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        // The label is made in base.OnStarted, so words set before that can only be written here.
        ClonedMapPropLabel?.SetLabelText(_label);
        Audio.Play("places/Gate", Transform.Position);
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= OnStoryProgress.Invoke;
        base.OnDeactivated();
    }

    /// <param name="label">Stands in place of the usual words.</param>
    public void SetAction(
        Action action, bool shouldTravelToNextArea, string? destinationAreaName, bool shouldChallengeBoss, string? label = null)
    {
        _portalAction = action;
        // Noted now and not at the click, so the analytics event names the area in which the
        // action was set.
        _sourceAreaKey = LevelManager.Instance?.CurrentAreaData?.Key;
        // The first case that fits wins: the caller's own words, the return, the boss, then the
        // next area by name. Without travel, shouldChallengeBoss and the area's name change
        // nothing.
        _label = !string.IsNullOrWhiteSpace(label) ? label
            : !shouldTravelToNextArea ? Translate.T(ReturnWaypointTerm)
            : shouldChallengeBoss ? Translate.T(ChallengeBossTerm)
            : Translate.T(TravelToNextAreaTerm, destinationAreaName);
        ClonedMapPropLabel?.SetLabelText(_label);
    }

    public override void OnButtonClicked()
    {
        Audio.Play("casts/Arcane");
        // With no area known only the event is left out; the portal still does its work.
        if (_sourceAreaKey is not null)
            GameAnalyticEventHandler.SendDesignEvent(EnterPortalEventPrefix + _sourceAreaKey);
        if (_portalAction is not null)
            _portalAction();
        else
            LevelManager.Instance?.ReturnToLastWaystone();
    }

    [Template("MapProp_AreaSwitchPortal")]
    private static void Build(SceneObject root)
    {
        var portal = root.Add(new MapProp_AreaSwitchPortal { MapPropLabelTemplate = Template.Named("PortalLabel") });
        MouseUpRingTrigger.Add(portal, radius: 1.7f).KeepCircleVisible = true;
        root.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = 1.9f, Color = Color.Hex(0x4FC8F0, 210) });
        root.AddChild("Light", new Lamp { Color = Color.Hex(0x7FE8F0), Range = 5f }).Transform.LocalPosition = Vector3.UnitY * 1.2f;
        Template.Named("PortalFX").Instantiate(root);
    }

    [Template("PortalLabel")]
    private static void BuildLabel(SceneObject root)
    {
        root.Add(new MapPropLabel { LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), size: 50f), Offset = Vector3.UnitY * 2.8f });
        // A second line beside LabelText, which SetLabelText does not reach, so it stays when
        // SetAction changes the words.
        MapPropLabel.AddText(root, "How", "Levels/PortalHow", size: 36f).Color = Palette.Gold;
    }
}
