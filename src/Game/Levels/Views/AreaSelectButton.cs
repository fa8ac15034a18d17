/*
 * Builds the icon of one area on the map and keeps its look in step with the player's progress.
 * Add puts the parts together and wires the taps, but the state comes from SetView, which must
 * follow for the tier and act that the map shows. SetView remembers both, because taps and the
 * visitor's bubble need them later. While active, the component also listens to two game events,
 * which refresh the bubble alone.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Views;

/// <summary>An area on the map. A tap travels to its waystone, once that was reached.</summary>
public sealed class AreaSelectButton : Component
{
    private static readonly Color AreaNotFoundColor = Color.Hex(0x6B4630, 150);

    /// <summary>
    /// Both come from the last SetView and stay 0 until then; a tap or a refresh works with
    /// whatever they hold.
    /// </summary>
    private int _tier;
    private int _act;

    public required string SourceKey { get; init; }
    public required Button Button { get; init; }
    public required Panel Plate { get; init; }
    public required Image AreaIcon { get; init; }

    /// <summary>Stands over the area in which the player is.</summary>
    public required SceneObject Arrow { get; init; }

    /// <summary>Shows while a visitor of the day waits there with a task.</summary>
    public required SceneObject NPCNotificationObject { get; init; }

    /// <summary>Shows where the main mission sends the hero.</summary>
    public required SceneObject MissionMark { get; init; }

    /// <summary>
    /// Looked up anew at each access, and null for an unknown key, which the callers here treat as
    /// an area without a waystone.
    /// </summary>
    public AreaData? AreaData => AreaData.Find(SourceKey);

    protected override void OnActivated()
    {
        // These events are static and would hold on to this component, so each += here needs its
        // -= in OnDeactivated.
        GameManager.OnAllSaveLoadedCompleted += RefreshNotification;
        DailyStageNpcSystem.OnAssignmentsRerolled += RefreshNotification;
    }

    protected override void OnDeactivated()
    {
        GameManager.OnAllSaveLoadedCompleted -= RefreshNotification;
        DailyStageNpcSystem.OnAssignmentsRerolled -= RefreshNotification;
    }

    public void SetView(int tierID, int actID, AreaData? current)
    {
        _tier = tierID;
        _act = actID;
        var hasWaystone = AreaData is { HaveWaystone: true };
        var canTeleport = hasWaystone && DifficultySystem.CanTeleportToWaystone(tierID, SourceKey);
        var isCurrent = tierID == DifficultySystem.CurrentTier && current?.Key == SourceKey;
        // Where there is a waystone, it must be reached for the area to count as found; elsewhere
        // a saved visit is enough. So a visited area without a waystone looks found, though its
        // button stays disabled. The hero's own area counts in either case.
        var isFound = isCurrent || (hasWaystone ? canTeleport : LevelSaveData.HaveArea(tierID, actID, SourceKey));

        Button.Interactable = canTeleport;
        Arrow.Active = isCurrent;
        // Compares the tier too: a mission in tier 2 puts no mark on the same area in the map of
        // tier 1.
        MissionMark.Active = TravelStep.FindMissionOnMap() is { } mission && mission.Tier == tierID && mission.Area.Key == SourceKey;
        AreaIcon.Color = isFound ? Color.White : AreaNotFoundColor;
        Plate.Look = (isCurrent ? Palette.MarkedPanel : isFound ? Palette.Panel : Palette.EmptyCard) with { Radius = 90f, EdgeWidth = 7f };
        RefreshNotification();
    }

    public void ButtonClicked()
    {
        if (AreaData is not { HaveWaystone: true } area)
            return;

        // Asked again at the tap, since Interactable only holds the answer from the last SetView.
        if (!DifficultySystem.CanTeleportToWaystone(_tier, area.Key))
        {
            TellWhyNot();
            return;
        }

        UIController.PressBack(); // first, or it would meet a download view in place of the map
        LevelManager.Instance?.TeleportToWaystone(area, _tier);
    }

    private void TellWhyNot()
    {
        // A reason for a closed place goes before the two general hints. It is shown as it is,
        // while the others are passed as keys.
        if (ClosedPlaces.FindReason(SourceKey, _tier) is { } reason)
            HintViewManager.PlayRawMessage(reason);
        else
            HintViewManager.PlayMessage(AreaData is { HaveWaystone: true } ? "AreaNotReached" : "AreaWithoutWaystone");
    }

    private void RefreshNotification()
    {
        var progress = LevelSaveData.FetchAreaSaveData(_tier, _act, SourceKey);
        // Until the saves are loaded there are no visitors and the bubble stays hidden;
        // OnAllSaveLoadedCompleted then brings this method back.
        var visitors = GameManager.HasCompletedSaveLoad ? DailyStageNpcAssignmentSaveData.GetOrCreateSaveData()?.Assignments : null;
        // With no progress saved for the area, the comparison with true still lets the visitor
        // show: nothing saved means nothing completed. Area keys are compared without regard to
        // case here, unlike in SetView.
        NPCNotificationObject.Active = (visitors ?? []).Exists(visitor =>
            visitor.AreaKey.Equals(SourceKey, StringComparison.OrdinalIgnoreCase) && progress?.HasCompleted(visitor.DailySubmissionID) != true);
    }

    internal static AreaSelectButton Add(SceneObject parent, AreaData area)
    {
        var plate = parent.AddChild(area.Key, new Panel { Look = Palette.Panel }).Sized(180f, 180f);
        var icon = Kit.Icon(plate.Object, "Icon", Icons.Find("AreaView/" + area.IconPath), 138f);
        var ribbon = plate.Object.AddChild("Ribbon", new Panel { Look = Palette.Chip with { Radius = 27f } })
            .Sized(height: 54f).At(Spot.Bottom, 0f, -45f).Object;
        ribbon.Add(new RowLayout { Padding = new Margins(21f, 0f), Alignment = Spot.Center });
        Kit.Label(ribbon, "Name", AreaData.AreaNameTermPrefix + area.Key, Letters.Small with { Weight = 900, Wrap = false }, Palette.Cream);
        var arrow = Kit.Icon(plate.Object, "Arrow", "ArrowDown", 84f).At(Spot.Top, 0f, 84f);
        arrow.Color = Palette.Banner.Body.TopLeft;

        // The whole plate is the travel button. The bubble gets a button of its own, so that a tap
        // on it explains the visitor and doesn't start a journey.
        var button = plate.Object.Add(new TapButton());
        var bubble = plate.Object.AddChild("Visitor", new Panel { Look = Palette.ChosenTab with { Radius = 33f } })
            .Sized(66f, 66f).At(Spot.TopRight, 15f, 9f);
        var visitor = bubble.Object;
        Kit.Icon(visitor, "Icon", "Chat", 42f);
        visitor.Add(new TapButton { TargetGraphic = bubble }).OnClick.Add(static () => HintViewManager.PlayMessage("VisitorWaits"));
        var view = plate.Object.Add(new AreaSelectButton
        {
            SourceKey = area.Key,
            Button = button,
            Plate = plate,
            AreaIcon = icon,
            Arrow = arrow.Object,
            NPCNotificationObject = visitor,
            MissionMark = Kit.Icon(plate.Object, "MissionMark", "GoldStar", 84f).At(Spot.TopLeft, -15f, 9f).Object,
        });
        button.OnClick.Wire(view.ButtonClicked);
        // Wired to the same explanation that ButtonClicked gives, so a refused tap is answered
        // too.
        button.OnRefused.Wire(view.TellWhyNot);
        return view;
    }
}
