/*
 * Builds a scene around the level generator with a camera on a fixed point, and generates the
 * first level once the arena is staged.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Levels;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>The generator of paths, which no area uses, and its buttons: <c>./play --scene level-generator</c>.</summary>
internal static class GeneratorLab
{
    [Template("level-generator", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        var generator = root.Add(new LevelGenerator { TileTemplate = Template.Named("Prop/Crate"), BlockContainer = root.AddChild("Tiles") });
        // The follow camera needs a target; this one does not move, so the view stays still over
        // the tiles.
        var focus = root.AddChild("Focus").Transform;
        focus.LocalPosition = new Vector3(2f, 0f, 5f);
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = focus });
        Arena.Stage(root, () =>
        {
            generator.GenerateLevel();
            ButtonPanel.Show(root);
        });
    }
}
