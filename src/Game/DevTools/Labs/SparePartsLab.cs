/*
 * Gives each view that is otherwise hard to reach a button that opens it, over a running mission
 * scene. The methods marked as buttons open their templates as popups through Open. Two further
 * templates stand apart: a generated level with its own camera, and a sample window whose save
 * view follows the player's gold. That sample works through a manager, which is given the view and
 * initialised once the window is open.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>The views that nothing in the game opens, each behind a button: <c>./play --scene spare-parts</c>.</summary>
public sealed class SparePartsLab : Component
{
    private const int Mission = 20;

    [Button]
    public void KeyDungeon() => LevelScreens.OpenKeyDungeon();

    /// <summary>
    /// Open may give null, and then nothing is filled in. Otherwise the view gets sample figures to
    /// show.
    /// </summary>
    [Button]
    public void VoyageComplete() => Open(nameof(VoyageCompleteView))?.Get<VoyageCompleteView>().SetView(12, isNewRecord: true);

    [Button]
    public void AreaSelect() => Open(nameof(AreaView_AreaSelect));

    [Button]
    public void SaveViews()
    {
        // Initialised after opening, because the manager lives on the popup's own object.
        if (Open("SaveViewSample") is { } sample)
            sample.Get<SaveViewManager>().Initialize();
    }

    private static SceneObject? Open(string template) => UIController.PopupUI(Template.Named(template), UILayers.Screens);

    [Template("spare-parts", Labels = $"Scene {BootScene.Label}")]
    private static void Build(SceneObject root)
    {
        MissionScene.Build(root, Mission);
        var lab = root.AddChild("SpareParts", new SparePartsLab()).Object;
        // The buttons wait for the staging callback, so the panel is not shown before the arena is
        // ready.
        Arena.Stage(lab, () => ButtonPanel.Show(lab));
    }

    /// <summary>By itself, since its tiles would lie under the ground of an area.</summary>
    [Template("level-generator", Labels = "Scene")]
    private static void BuildGenerator(SceneObject root)
    {
        var generator = root.Add(new LevelGenerator { TileTemplate = Template.Named("Prop/Crate"), BlockContainer = root.AddChild("Tiles") });
        var focus = root.AddChild("Focus").Transform;
        focus.LocalPosition = new Vector3(2f, 0f, 5f);
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = focus });
        // Generating waits for the stage too, and comes before the panel so that tiles are there
        // when the buttons appear.
        Arena.Stage(root, () =>
        {
            generator.GenerateLevel();
            ButtonPanel.Show(root);
        });
    }

    [Template("SaveViewSample")]
    private static void BuildSaveViews(SceneObject root)
    {
        var window = Kit.Window(root, "Save views");
        // The heading starts empty; InitView gives it its text.
        root.Add(new SaveViewManager { Views = [root.Add(new GoldView { Text = window.Heading("") })] });
        // Touches only the wallet. The label is not set here but follows through the view's
        // subscription.
        window.Button("Earn", "Earn gold", Meaning.Go).OnClick.Add(() => Wallet.Add(CurrencyType.Gold, 10));
        window.AsPopup(new PopUpView());
    }

    private sealed class GoldView : SaveView
    {
        public required Label Text { get; init; }

        /// <summary>
        /// The event is static and would go on holding and calling a closed view unless it is
        /// unsubscribed.
        /// </summary>
        protected override void OnDeactivated() => Unsubscribe();

        /// <summary>
        /// Serves as both first fill and event handler, so it reads the whole amount afresh instead
        /// of adding a change.
        /// </summary>
        public override void InitView() => Text.Text = $"Gold: {Wallet.Amount(CurrencyType.Gold)}";

        public override void Subscribe() => CurrencySaveData.OnAmountChanged += InitView;

        /// <summary>
        /// Must name the same method as Subscribe, or the handler would not be removed.
        /// </summary>
        public override void Unsubscribe() => CurrencySaveData.OnAmountChanged -= InitView;
    }
}
