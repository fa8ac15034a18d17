/*
 * Checks that a hero can enter an area and get from there to its places and to things with a
 * trigger. FindIn finds the entry's spot on the navigation mesh, then measures how near that
 * spot's island comes to each target.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>Tells designers which places and things of an area a hero can't reach, and where the hero has none to enter by.</summary>
internal static class LostPlaces
{
    private const float Reach = 1f;

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => AreaPlan.Readable().SelectMany(FindIn);

    private static IEnumerable<string> FindIn(AreaPlan plan)
    {
        // An empty list fails this pattern too. Without an entry there is no island to measure
        // from, so the check ends.
        if (plan.File.Places is not [{ Template: null } entry, .. var places])
        {
            yield return $"{plan.Path}, places: expected first the one where a hero enters, without a template";
            yield break;
        }

        if (plan.BuildMesh() is not { } mesh)
            yield break;
        var ground = mesh.RegionOf(NavAreas.All);
        var start = mesh.Nearest(entry.At.Place, ground, out var nearest);
        if (Vector2.Distance(nearest, entry.At.Place) > Reach)
            yield return Tell(entry);

        foreach (var place in places.Where(place => place.Template is not null).Concat(plan.File.Things.Where(AnswersTouch))) // others may be landmarks
        {
            // Only the hero's island is searched: a place on walkable ground across a river is
            // still reported if that island stays over 1 metre away.
            mesh.Nearest(place.At.Place, ground, out nearest, ground.IslandOf(start));
            if (Vector2.Distance(nearest, place.At.Place) > Reach)
                yield return Tell(place);
        }

        // Looks at the template's sample, inactive colliders included. An unknown template counts
        // as no.
        static bool AnswersTouch(Thing thing) => thing.Template is { } name
            && Template.Find(name)?.Sample.FindAllInChildren<Collider>(includeInactive: true).Exists(static part => part.IsTrigger) == true;

        string Tell(Thing place) =>
            $"{plan.Path}, \"{place.Id}\" at {place.At.Place.X:0.#}, {place.At.Place.Y:0.#}: no way leads there";
    }
}
