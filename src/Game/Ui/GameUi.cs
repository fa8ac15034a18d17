/*
 * Assembles the template "GameUi" from back to front, layers first and the black cover last, and
 * hands the finished parts to UIController.
 */
using Velmoor.Engine;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>The interface as a whole: layers, short messages above them, and the black screen above all.</summary>
public static class GameUi
{
    [Template("GameUi")]
    private static void Build(SceneObject root)
    {
        root.Add(new Canvas { Order = 10 });
        var layers = new List<CanvasGroup>();
        // Index i in the list is the child "Layer i", so the order of adding must stay.
        for (var i = 0; i < UIController.LayerCount; i++)
            layers.Add(root.AddChild($"Layer {i}", new CanvasGroup()));
        root.AddChild("Hints", new HintViewManager()).Filling();

        var cover = root.AddChild("BlackScreen", new Image { Color = Color.Black });
        cover.Box.CoversWindow = true;
        // Hidden from the start, or it would black out the window.
        cover.Object.Active = false;

        root.Add(new UIController { Layers = layers, GeneralBlackScreen = cover.Object });
        root.Add<UICleanup>();
        root.SurvivesSceneLoads = true;
    }
}
