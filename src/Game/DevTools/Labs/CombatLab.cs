using QV.Pooling;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Galleries;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Shows the combat framework at work: <c>./play --scene combat-lab</c>.</summary>
internal static class CombatLab
{
    [Template("combat-lab", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        root.AddChild("Pool", new PoolingSystem { UsePooling = true });
        root.AddChild("Meadow", new Surface { Mesh = Meadow.Build(halfWidth: 20f, length: 40f) });
        var words = root.AddChild("Words", new Canvas()).Object.Add(new Words());
        AddDuel(root, words);

        var middle = root.AddChild("Middle");
        middle.Transform.LocalPosition = new Vector3(0f, 0f, 2f);
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = middle.Transform });
    }

    private static void AddDuel(SceneObject root, Words words)
    {
        var ring = root.AddChild("Duel");
        ring.Transform.LocalAngles = new Vector3(0f, 60f, 0f);
        var first = Duellist.Add(ring, words, "Aldren", "WoodenSword", "Shield");
        var second = Duellist.Add(ring, words, "OrcRecruit");
        first.Transform.LocalPosition = new Vector3(0f, 0f, -0.75f);
        second.Transform.LocalPosition = new Vector3(0f, 0f, 0.75f);
        second.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        ring.Add(new Duel { First = first, Second = second });
    }
}
