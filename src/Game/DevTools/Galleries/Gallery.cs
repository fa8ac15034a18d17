using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// Shows what the game is made of, for judging its look: <c>gallery</c> has everything and walks along it,
/// <c>gallery:people/foes</c> one folder of the content, <c>gallery:Wolf</c> one thing from near.
/// </summary>
public static class Gallery
{
    private const int ThingsInARow = 6;
    private const float Gap = 1.7f;
    private const float RowGap = 3f;

    private static readonly string[] Rooms =
        ["people/heroes", "people/town", "people/pets", "people/foes", "people/elites", "people/bosses", "gear/weapons", "gear/worn", "props"];

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        yield return new Template("gallery", root => Build(root, Rooms.SelectMany(RecipeBook.NamesIn)), "Scene");
        foreach (var room in Rooms)
        {
            yield return new Template($"gallery:{room}", root => Build(root, RecipeBook.NamesIn(room)), "Scene");
            foreach (var name in RecipeBook.NamesIn(room))
                yield return new Template($"gallery:{name}", root => BuildPortrait(root, name));
        }
    }

    private static void Build(SceneObject root, IEnumerable<string> names)
    {
        AddMeadow(root);
        var z = 0f;
        foreach (var row in names.Chunk(ThingsInARow))
        {
            var widths = row.Select(name => MathF.Max(Gap, RecipeBook.Plan(name, []).Reach * 2.1f)).ToArray();
            z += MathF.Max(0f, widths.Max() - Gap) * 0.6f;
            var x = -widths.Sum() * 0.5f;
            for (var i = 0; i < row.Length; i++)
            {
                AddStand(root, row[i], new Vector3(x + widths[i] * 0.5f, 0f, z));
                x += widths[i];
            }

            z += MathF.Max(RowGap, row.Max(name => RecipeBook.Plan(name, []).Height) * 1.2f);
        }

        var camera = root.AddChild("Camera");
        camera.Transform.LocalPosition = new Vector3(0f, 5.2f, -7.5f);
        camera.Transform.LocalAngles = new Vector3(28f, 0f, 0f);
        camera.Add(new Camera());
        camera.Add(new Stroll { Metres = MathF.Max(0f, z - RowGap * 2f) });
    }

    private static void BuildPortrait(SceneObject root, string name)
    {
        AddMeadow(root);
        AddStand(root, name, Vector3.Zero);
        var plan = RecipeBook.Plan(name, []);
        var size = MathF.Max(plan.Height, plan.Reach * 1.6f);
        var camera = root.AddChild("Camera", new Camera());
        camera.Transform.LocalPosition = new Vector3(0f, plan.Height * 0.5f + size * 0.7f, -size * 2.1f);
        camera.Transform.LookAt(new Vector3(0f, plan.Height * 0.5f, 0f));
    }

    private static void AddStand(SceneObject root, string name, Vector3 place)
    {
        var stand = root.AddChild(name);
        stand.Transform.LocalPosition = place;
        stand.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        stand.Add(new Model { Recipe = name });
        stand.Add<Rig>();
        stand.Add(new Turntable());
    }

    private static void AddMeadow(SceneObject root) => root.AddChild("Meadow", new Surface { Mesh = Meadow.Build(halfWidth: 30f, length: 90f) });
}
