using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props;

/// <summary>Opens a view while the hero stands at it: at once, or on letting go where it has a ring.</summary>
public class MapProp_PopUpUI : MapPropBase
{
    private SceneObject? _clonedUI;

    /// <summary>The template of the view.</summary>
    public string UIName { get; set; } = "";

    public int UILayer { get; set; } = UILayers.Screens;

    /// <summary>The main mission from which its ring works; below 0 always.</summary>
    public int MouseUpUnlockMissionId { get; set; } = -1;

    public static bool ShouldEnableMouseUpRing(int unlockMissionId, int currentMissionId, bool saveLoadCompleted) =>
        unlockMissionId < 0 || (saveLoadCompleted && MainMissionSequence.HasStartedMission(currentMissionId, unlockMissionId));

    protected override void OnActivated()
    {
        base.OnActivated();
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshMouseUpRingAvailability;
        GameManager.OnAllSaveLoadedCompleted += RefreshMouseUpRingAvailability;
        RefreshMouseUpRingAvailability();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshMouseUpRingAvailability;
        GameManager.OnAllSaveLoadedCompleted -= RefreshMouseUpRingAvailability;
        base.OnDeactivated();
    }

    protected override void OnTeardown()
    {
        CloseOpenedView();
        base.OnTeardown();
    }

    public override void OnPlayerEnter()
    {
        if (Find<MouseUpRingTrigger>() is null)
            OpenView();
    }

    public override void OnButtonClicked()
    {
        if (!PopUPMenuUI_MissionObjectiveReached.IsOpen) // whoever lets go then has come for the quest
            OpenView();
    }

    public override void OnPlayerExit() => CloseOpenedView();

    public void OpenView()
    {
        if (!_clonedUI.Exists())
            _clonedUI = UIController.PopupUI(Template.Named(UIName), UILayer, fadeOtherUIs: true);
    }

    public void CloseOpenedView()
    {
        if (_clonedUI.Exists() && UIController.IsInitialized)
            UIController.CloseUIImmediately(_clonedUI);
        _clonedUI = null;
    }

    private void RefreshMouseUpRingAvailability()
    {
        if (MouseUpUnlockMissionId < 0 || Find<MouseUpRingTrigger>() is not { } ring)
            return;

        var isLoaded = GameManager.HasCompletedSaveLoad;
        ring.Enabled = ShouldEnableMouseUpRing(MouseUpUnlockMissionId, isLoaded ? MainMissionSaveData.CurrentMissionId : -1, isLoaded);
    }

    /// <summary>A ring in front of the crafter. It is there from the mission on that opens crafting.</summary>
    [Template("RecipeCounter")]
    private static void BuildRecipeCounter(SceneObject root)
    {
        var counter = root.AddChild("Counter", new MapProp_PopUpUI { UIName = nameof(CraftmanShopView) });
        counter.MapPropLabelTemplate = Template.Named("RecipeCounterLabel");
        MouseUpRingTrigger.Add(counter, radius: 1.2f).KeepCircleVisible = true;
        root.Add(new EnableAfterMainMission { TargetObject = counter.Object, RequiredMissionId = 10 });
    }

    [Template("RecipeCounterLabel")]
    private static void BuildRecipeCounterLabel(SceneObject root) => root.Add(new MapPropLabel
    {
        LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), text: "Crafting/ShopTitle", size: 38f),
        Offset = -Vector3.UnitZ * 2.1f, // below the ring: the crafter stands and speaks above it
    });
}
