using QV.Pooling;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>
/// Shows the combat framework at work: <c>combat-lab</c>, or <c>combat-lab:Freeze</c> to begin with one outcome of a blow.
/// </summary>
internal static class CombatLab
{
    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        yield return new Template("combat-lab", root => Build(root, Lesson.Hit), "Scene");
        foreach (var lesson in Enum.GetValues<Lesson>())
            yield return new Template($"combat-lab:{lesson}", root => Build(root, lesson));
    }

    private static void Build(SceneObject root, Lesson begins)
    {
        root.AddChild("Pool", new PoolingSystem { UsePooling = true, MaxIdlePerPrefab = 40 });
        var places = Template.Named("CombatLab").Instantiate(root).FindChild("Places")!;
        var words = root.AddChild("Words", new Canvas()).Object.Add(new Words());
        AddDuel(places.FindChild("duel")!, words, begins);
        AddRange(places, words);
        Leaper.Add(root, words, "Pim", At("run"), At("run"), At("dash"), At("leap"));

        var middle = root.AddChild("Middle");
        middle.Transform.LocalPosition = new Vector3(0f, 0f, 4.4f);
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = middle.Transform, Distance = 19f });

        Vector3 At(string place) => places.FindChild(place)!.Transform.Position;
    }

    private static void AddDuel(SceneObject ring, Words words, Lesson begins)
    {
        var first = Duellist.Add(ring, words, "Aldren", "WoodenSword", "Shield");
        var second = Duellist.Add(ring, words, "OrcRecruit");
        first.Transform.LocalPosition = new Vector3(0f, 0f, -0.8f);
        second.Transform.LocalPosition = new Vector3(0f, 0f, 0.8f);
        second.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        ring.Transform.LocalAngles = new Vector3(0f, 60f, 0f);
        ring.Add(new Duel { First = first, Second = second, Begins = begins });
    }

    private static void AddRange(SceneObject places, Words words)
    {
        var stand = places.FindChild("shooter")!;
        var shooter = Duellist.Add(stand, words, "Ysolde", "DuskBow");
        var targets = new[] { "near", "ahead", "far" }.Select(which => Duellist.Add(places.FindChild($"target {which}")!, words, "Scarecrow")).ToArray();
        shooter.Transform.LookAt(targets[1].Transform.Position);
        foreach (var target in targets)
        {
            target.Transform.LookAt(stand.Transform.Position);
            var body = target.Object.AddChild("HurtBox", new CapsuleCollider { Radius = 0.35f, Height = 1.6f, Centre = new Vector3(0f, 0.8f, 0f), IsTrigger = true });
            body.Object.Layer = Layers.Named("HurtBox");
        }

        stand.Add(new ShootingRange { Shooter = shooter, Targets = targets });
    }
}
