using Velmoor.Engine.Ui;
using Velmoor.Game.Analytics;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>The world map. Looking at other acts and tiers changes nothing; only a tap on an area travels there.</summary>
public sealed class AreaSwitchController : PopUpView
{
    public const string FirstCloseAreaViewEvent = "FirstCloseAreaView";

    private AreaView? _clonedAreaView;
    private int _tier;
    private int _act;
    private int _displayedAct = -1;

    /// <summary>The acts in their order, then the end game.</summary>
    public required List<ActButton> ActButtons { get; init; }

    public required DifficulltySwitcher DifficultySwitcher { get; init; }
    public required SceneObject AreaViewContainer { get; init; }
    public required Label Advice { get; init; }

    public static void Open() => UIController.PopupUI(Template.Named(nameof(AreaSwitchController)), UILayers.Screens);

    protected override void OnStarted()
    {
        base.OnStarted();
        foreach (var button in ActButtons)
            button.Button.OnClick.Add(() => SwitchAct(button.Act));
        if (TravelStep.ToMission() is { IsOnFoot: false, Way: [_, .., var place] })
            Advice.Text = Translate.T("WorldMap/Onward", AreaData.GetTranslatedAreaName(place));
        for (var tier = 1; tier <= DifficultySystem.LastTier; tier++)
            DifficultySystem.EnsureUnlockedTierEntry(tier);

        _tier = LevelManager.Instance!.CurrentTier;
        _act = LevelManager.Instance.CurrentAct;
        RefreshView(scrollTarget: null);
    }

    public override void CloseView()
    {
        GameAnalyticEventHandler.SendDesignEvent(FirstCloseAreaViewEvent, showLog: true);
        base.CloseView();
    }

    public void SetToEndGame() => SwitchAct(LevelManager.EndGameAct);

    public void SwitchAct(int act)
    {
        if (!HasReached(act))
        {
            HintViewManager.PlayMessage("ActNotReached");
            return;
        }

        _act = act;
        RefreshView(scrollTarget: null);
    }

    public void SwitchDifficulty(int tier)
    {
        if (tier == _tier)
            return;
        if (!DifficultySystem.IsUnlocked(tier))
        {
            DifficulltySwitcher.ShowLockedHint(tier);
            return;
        }

        DifficultySystem.EnsureUnlockedTierEntry(tier);
        if (LevelSaveData.OfTier(tier) is not { } record)
        {
            HintViewManager.PlayMessage("TierNotReached");
            return;
        }

        _tier = tier;
        var latest = DifficultySystem.GetLatestWaystoneArea(record);
        if (!HasReached(_act)) // else the player compares the same act
            _act = latest?.Act ?? 0;
        RefreshView(latest?.Act == _act ? latest : null);
    }

    /// <summary>A visit to the endless dungeon opens nothing: its doors stand in other acts than its own.</summary>
    private bool HasReached(int act) =>
        LevelSaveData.OfTier(_tier)?.GetCurrentActSaveData(act)?.AreaSaveDatas.Exists(static area => area.Key != EndlessDungeonFeature.AreaKey) == true;

    private void RefreshView(AreaData? scrollTarget)
    {
        DifficultySwitcher.SetSelectedTier(_tier);
        var mission = TravelStep.FindMissionOnMap();
        foreach (var button in ActButtons)
        {
            var leadsToMission = mission?.Tier == _tier && mission?.Area.Act == button.Act;
            button.Show(isChosen: button.Act == _act, isReached: HasReached(button.Act), leadsToMission);
        }

        var showsMission = mission?.Tier == _tier && mission?.Area.Act == _act;
        SpawnAreaView(showsMission ? mission?.Area : scrollTarget); // its star is what most open the map for
    }

    private void SpawnAreaView(AreaData? scrollTarget)
    {
        var isNew = _act != _displayedAct;
        if (isNew)
        {
            _clonedAreaView?.Object.Active = false;
            _clonedAreaView?.Object.Destroy();
            _clonedAreaView = Template.Named(AreaView.GetTemplateName(_act)).Instantiate(AreaViewContainer).Get<AreaView>();
            _displayedAct = _act;
        }

        _clonedAreaView!.SetView(_tier, _act, LevelManager.Instance!.CurrentAreaData, isNew || scrollTarget is not null, scrollTarget?.Key);
    }

    [Template(nameof(AreaSwitchController))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "WorldMap/Title", isFull: true, isBroad: true);
        var (tabs, page) = window.Halves(firstWidth: 0.25f); // beside the map, which so takes all the height of a wide window
        var tiers = DifficulltySwitcher.Add(tabs);
        var acts = MapTab.AddGroup(tabs, "Acts");
        tiers.AreaSwitchController = window.AsPopup(new AreaSwitchController
        {
            DifficultySwitcher = tiers,
            ActButtons = [.. LevelManager.Acts.Select(act => ActButton.Add(acts, act))],
            AreaViewContainer = page.Object.AddChild("Map", new Box()).Flexible(width: 1f, height: 1f).Object,
            Advice = page.Text("WorldMap/How", "How", Letters.Centered, Palette.FadedInk),
        });
        EventStatusPanel.Add(page);
    }
}
