using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>
/// Lets a hero walk through an area with nothing to do but look: <c>mossgate</c>, <c>well</c>, and <c>area:KEY</c> for
/// each area of the game.
/// </summary>
public static class Outing
{
    private const string Mossgate = "Area0";

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        yield return new Template("mossgate", BuildMossgate, "Scene");
        yield return new Template("well", root => Build(root, "Area_Cave_BossRoom"), "Scene");
        foreach (var area in ShippedTables.RowsOf<AreaData>("AreaData"))
            yield return new Template($"area:{area.Key}", root => Build(root, area.PrefabAddress), "Scene");
    }

    private static void BuildMossgate(SceneObject root)
    {
        var places = Build(root, Mossgate);
        AddPack(places, "wolves east", "Wolf", 4);
        AddPack(places, "wolves west", "Wolf", 4);
        AddPack(places, "wolves north", "Wolf", 3);
        AddPack(places, "washing line", "Magpie", 3);
        AddPack(places, "thieves' hollow", "Cutpurse", 3);
        AddPack(places, "turnip field", "Scarecrow", 2);
        AddPack(places, "molehills", "Moler", 4);
        AddPack(places, "luggage yard door", "Grubbin", 2);
    }

    private static SceneObject Build(SceneObject root, string area)
    {
        var places = Template.Named(area).Instantiate(root).FindChild("Places")!;
        Template.Named("Music/Default").Instantiate(root);
        var hero = Walk(root.AddChild("Hero"), "Aldren", speed: 5f);
        hero.Object.Add<Walker>();
        hero.Transform.LocalPosition = places.Children[0].Transform.LocalPosition;
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = hero.Transform });
        return places;
    }

    private static void AddPack(SceneObject places, string place, string foe, int count)
    {
        for (var i = 0; i < count; i++)
        {
            var stray = Walk(places.FindChild(place)!.AddChild(foe), foe, speed: 1.6f);
            stray.Transform.LocalPosition = Vector3.Transform(Vector3.UnitZ * 2.5f, Angle.AroundUp(i * 360f / count));
            stray.Object.Add<Stray>();
        }
    }

    private static NavAgent Walk(SceneObject body, string name, float speed)
    {
        People.AddBody(body, name);
        return body.Add(new NavAgent { Speed = speed });
    }
}
