using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound;

namespace Velmoor.Engine.Areas;

/// <summary>Things that stand in areas. Each recipe in content/props is a template, "Prop/Well", for places and tests.</summary>
public static class PropTemplates
{
    private const string Folder = "props";

    /// <summary>Gives an object the looks of a prop, with its solid foot, its light, its sound and what rises from it.</summary>
    public static Model Furnish(SceneObject stand, string recipe)
    {
        var model = stand.Add(new Model { Recipe = recipe });
        var traits = model.Plan.Prop;
        foreach (var foot in traits.Feet)
        {
            var height = model.Plan.Height;
            var center = new Vector3(foot, height * 0.5f, 0f);
            stand.Layer = Layers.Named("Wall");
            stand.Add<Collider>(traits.Blocks is [var across]
                ? new CapsuleCollider { Radius = across * 0.5f, Height = height, Center = center }
                : new BoxCollider { Size = new Vector3(traits.Blocks[0], height, traits.Blocks[1]), Center = center });
        }

        if (traits.Turns != Vector3.Zero)
            stand.Add(new Turning { DegreesASecond = traits.Turns });
        if (traits.Light is { } light)
        {
            var lamp = stand.AddChild("Light", new Lamp { Color = light.Colour, Range = light.Range, Strength = light.Strength, Flicker = light.Flicker });
            lamp.Transform.LocalPosition = light.At;
        }

        if (traits.Sound.Length > 0)
            stand.Add(new SoundSource { Sound = traits.Sound });
        if (traits.Air is { } air)
            stand.AddChild("Air", new ParticleSystem { Settings = air.Particles }).Transform.LocalPosition = air.At;
        return model;
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() => RecipeBook.NamesIn(Folder).Select(name => new Template("Prop/" + name, root => Build(root, name)));

    private static void Build(SceneObject root, string recipe)
    {
        var traits = Furnish(root, recipe).Plan.Prop;
        foreach (var foot in traits.Feet)
        {
            var obstacle = new NavObstacle { Size = new Vector2(traits.Blocks[0], traits.Blocks[^1]), IsRound = traits.Blocks.Length == 1 };
            root.AddChild("Foot", obstacle).Transform.LocalPosition = Vector3.UnitX * foot;
        }
    }
}
