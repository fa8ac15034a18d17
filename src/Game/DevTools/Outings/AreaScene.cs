using Velmoor.Game.Data;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.DevTools.Outings;

/// <summary><c>area:KEY</c> lets a hero walk through an area with all its gates open, to look at it.</summary>
public static class AreaScene
{
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        ShippedTables.RowsOf<AreaData>("AreaData").Select(area => new Template($"area:{area.Key}", root => Build(root, area), "Scene"));

    private static void Build(SceneObject root, AreaData area) => Arena.Stage(root, () =>
    {
        Template.Named("Music/Default").Instantiate(root);
        var places = Arena.Open(area.PrefabAddress).FindChild("Places")!;
        GuestProp.ShowAll(places.Parent!, area.Key);
        foreach (var roadblock in places.FindAllInChildren<Roadblock>()) // there is neither gold nor a mission to open a gate with
            roadblock.Object.Parent!.Active = false;
        Arena.AddHero("Aldren", places.Children[0].Transform.Position, isUnlocked: true).SetLightRadiusActive(area.UseLightRadius);
    });
}
