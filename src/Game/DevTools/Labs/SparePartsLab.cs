using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>The views and tools that nothing in the game opens, each behind a button: <c>./play --scene spare-parts</c>.</summary>
internal sealed class SparePartsLab : Component
{
    [Button]
    public void KeyDungeon() => LevelScreens.OpenKeyDungeon();

    [Button]
    public void VoyageComplete() => Open(nameof(VoyageCompleteView))?.Get<VoyageCompleteView>().SetView(12, isNewRecord: true);

    [Button]
    public void AreaSelect() => Open(nameof(AreaView_AreaSelect));

    [Button]
    public void SaveViews()
    {
        if (Open("SaveViewSample") is { } sample)
            sample.Get<SaveViewManager>().Initialize();
    }

    private static SceneObject? Open(string template) => UIController.PopupUI(Template.Named(template), UILayers.Screens);

    [Template("spare-parts", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        root.Add<SparePartsLab>();
        var generator = root.Add(new LevelGenerator { TileTemplate = Template.Named("Prop/Crate"), BlockContainer = root.AddChild("Tiles") });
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
        root.Add(new SaveViewManager { Views = [root.Add(new GoldView { Text = window.Heading("") })] });
        window.Button("Earn", "Earn gold", Meaning.Go).OnClick.Add(() => CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(10));
        window.AsPopup(new PopUpView());
    }

    private sealed class GoldView : SaveView
    {
        public required Label Text { get; init; }

        protected override void OnDeactivated() => Unsubscribe();

        public override void InitView() => Text.Text = $"Gold: {Wallet.Amount(CurrencyType.Gold)}";

        public override void Subscribe() => CurrencySaveData.OnAmountChanged += InitView;

        public override void Unsubscribe() => CurrencySaveData.OnAmountChanged -= InitView;
    }
}
