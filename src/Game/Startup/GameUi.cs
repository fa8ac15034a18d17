/*
 * Builds the interface from the template "GameUi" as one tree of objects. Build adds the pieces
 * from back to front, AddStick first, and then gives the UIController references to the layers,
 * world labels, passing groups and black screen, so that step has to follow them. The tree
 * survives scene loads, so the pieces outlive the scene they were built in.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Steering;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup;

/// <summary>The interface as a whole: the stick at the bottom, then the layers, the black screen, and short messages above all.</summary>
public static class GameUi
{
    [Template("GameUi")]
    private static void Build(SceneObject root)
    {
        root.Add(new Canvas { Order = 10 });
        AddStick(root);
        var worldLabels = ScreenSpaceUIReferences.Add(root).Add(new CanvasGroup());
        // Index 0 puts the hurt view ahead of its siblings, so the other world labels lie over it.
        HeroHurtView.Add(worldLabels.Object).SiblingIndex = 0;
        var layers = new List<CanvasGroup>();
        // A layer's place in the list is its UILayers number, which is how the boss bar and the
        // notices are looked up here.
        for (var i = 0; i < UILayers.Count; i++)
            layers.Add(root.AddChild($"Layer {i}", new CanvasGroup()));
        Box.Of(layers[UILayers.BossBar].Object).CoversWindow = true; // like the HUD's pieces, a boss's bar goes to the window's corner

        var cover = root.AddChild("BlackScreen", new Backdrop { Color = Palette.Dark.WithAlpha(0.85f) });
        Kit.Icon(cover.Object, "Wait", "Refresh", 120f).Object.Add(new UIRotator { RotationSpeed = -240f });
        var note = Kit.Label(cover.Object, "Note", "", Letters.Caption, Palette.Cream, outline: 3.5f).Sized(900f, 60f).At(Spot.Center, up: -130f);
        cover.Object.Add(new WaitingNote { Text = note });
        cover.Object.Active = false;
        var flyOuts = CoinBurstController.Add(root, worldLabels.Get<ScreenSpaceUIReferences>());
        // A canvas of its own, ordered one above TopSortingOrder, keeps the hints over the item
        // view.
        var hints = root.AddChild("Hints", new Canvas { Order = GetItemView.TopSortingOrder + 1 }).Object;
        hints.Add<HintViewManager>();

        root.Add(new UIController
        {
            Layers = layers,
            WorldLabels = worldLabels,
            Passing = [flyOuts.Add<CanvasGroup>(), hints.Add<CanvasGroup>(), layers[UILayers.Notices]],
            GeneralBlackScreen = cover.Object,
            DebugOverlay = DebugOverlay.Add(root),
        });
        root.Add<RewardViewHost>();
        root.Add<HapticManager>();
        root.Add<UICleanup>();
        root.SurvivesSceneLoads = true;
    }

    /// <summary>It stands wherever the thumb comes down beside everything else.</summary>
    private static void AddStick(SceneObject root)
    {
        // The clear image shows nothing but takes the touch anywhere in the window; ring and knob
        // let the pointer through, so a press on them reaches this area as well.
        var area = root.AddChild("PlayArea", new Image { Color = Color.Clear });
        area.Box.CoversWindow = true;
        var ring = area.Object.AddChild("Ring", new Panel { Look = Palette.StickRing, CatchesPointer = false }).Sized(330f, 330f);
        // A radius of 60 is half of the 120 side, which makes the knob round.
        var knob = ring.Object.AddChild("Knob", new Panel { Look = Palette.Knob with { Radius = 60f }, CatchesPointer = false }).Sized(120f, 120f);
        var stick = area.Object.Add(new ScreenStick { Ring = ring.Box, Knob = knob.Box });
        var controller = area.Object.Add(new InputController_Touch { Stick = stick });
        area.Object.Add(new InputManager { Controller = controller });
    }
}
