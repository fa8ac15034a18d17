using Velmoor.Game.Data;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>
/// Lets a hero walk through an area with a few foes in it: <c>area:KEY</c> for each area of the game, and
/// <c>mossgate</c> and <c>well</c> for the two that set the bar.
/// </summary>
public static class Outing
{
    private static readonly (string Area, string Place, string Foe, int Count)[] Packs =
    [
        ("Area0", "luggage yard door", "Grubbin", 2),
        ("Area0", "wolves east", "Wolf", 4),
        ("Area0", "wolves west", "Wolf", 4),
        ("Area0", "wolves north", "Wolf", 3),
        ("Area0", "washing line", "Magpie", 3),
        ("Area0", "goose pond", "Duchess", 1),
        ("Area0", "thieves' hollow", "Cutpurse", 3),
        ("Area0", "turnip field", "Scarecrow", 2),
        ("Area0", "molehills", "Moler", 4),
        ("Cave_BossRoom", "victory chest", "Gulp", 1),
    ];

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        foreach (var area in ShippedTables.RowsOf<AreaData>("AreaData"))
        {
            yield return new Template($"area:{area.Key}", root => Build(root, area), "Scene");
            if (area.Key == "Area0")
                yield return new Template("mossgate", root => Build(root, area), "Scene");
            if (area.Key == "Cave_BossRoom")
                yield return new Template("well", root => Build(root, area), "Scene");
        }
    }

    private static void Build(SceneObject root, AreaData area) => Arena.Stage(root, () =>
    {
        Template.Named("Music/Default").Instantiate(root);
        var places = Arena.Open(area.PrefabAddress).FindChild("Places")!;
        GuestProp.ShowAll(places.Parent!, area.Key);
        foreach (var roadblock in places.FindAllInChildren<Roadblock>()) // there is neither gold nor a mission to open a gate with
            roadblock.Object.Parent!.Active = false;
        foreach (var (_, place, foe, count) in Packs.Where(pack => pack.Area == area.Key))
        {
            for (var i = 0; i < count; i++)
                Arena.AddFoe(foe, places.FindChild(place)!.Transform.Position + Vector3.Transform(Vector3.UnitZ * 2.5f, Angle.AroundUp(i * 360f / count)));
        }

        Arena.AddHero("Aldren", places.Children[0].Transform.Position, isUnlocked: true).SetLightRadiusActive(area.UseLightRadius);
    });
}
