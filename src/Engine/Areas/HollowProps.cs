/*
 * Reports props with a solid part at body height whose middle still lies on the navigation mesh.
 * FindMistakes runs FindIn on each readable plan, which tests single props and the pieces of rows
 * alike against the spots from SolidParts.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Engine.Areas;

/// <summary>Tells designers what a hero would walk through: a prop on walkable ground that blocks too little of it.</summary>
internal static class HollowProps
{
    private const float Hip = 0.9f;
    private const float Shoulder = 1.1f;
    private const float Slight = 0.09f; // half across: nobody minds a twig

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => AreaPlan.Readable().SelectMany(FindIn);

    private static IEnumerable<string> FindIn(AreaPlan plan)
    {
        // A plan without a mesh gives no messages here.
        if (plan.BuildMesh() is not { } mesh)
            yield break;

        var everywhere = mesh.RegionOf(NavAreas.All);
        foreach (var prop in plan.Props.Concat(plan.Rows.SelectMany(row => row.Pieces)))
        {
            // One spot on the mesh is enough, so a prop is told of once however many parts stick
            // out.
            if (!SolidParts(prop, plan.Terrain).Any(place => mesh.Find(place, everywhere) != NavMesh.None))
                continue;
            var at = $"{prop.At.X:0.#}, {prop.At.Z:0.#}";
            yield return $"{plan.Path}, \"{prop.Recipe}\" at {at}: people walk through it. It \"blocks\" too little, or stands in the way";
        }
    }

    /// <summary>Where a body would bump into something.</summary>
    private static IEnumerable<Vector2> SolidParts(PlacedProp prop, Terrain terrain)
    {
        var look = prop.Plan;
        foreach (var part in look.Parts)
        {
            var place = part.Place * look.RestBones[part.Bone] * Matrix4x4.CreateScale(look.Scale) * prop.ToWorld;
            var half = ModelPlan.HalfBoundsOf(place);
            var spot = new Vector2(place.M41, place.M43);
            var height = place.M42 - terrain.WalkHeight(spot);
            // The part must reach into the band from Hip to Shoulder: from 1 to 2 metres counts, a
            // branch from 1.5 up or a top at 0.8 doesn't.
            if (part.Sway == 0 && MathF.Min(half.X, half.Z) > Slight && height + half.Y > Hip && height - half.Y < Shoulder)
                yield return spot;
        }
    }
}
