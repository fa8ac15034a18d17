using QV.Attacks;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Hits;

/// <summary>A ball of a radius, or a box of a full size.</summary>
internal readonly record struct HitArea(bool IsBox, Vector3 Center, Quaternion Rotation, Vector3 Size, float Radius)
{
    public CollisionShape Shape => IsBox ? CollisionShape.Box(Center, Size * 0.5f, Rotation) : CollisionShape.Sphere(Center, Radius);

    public static HitArea Ball(Vector3 center, float radius) => new(IsBox: false, center, Quaternion.Identity, Vector3.Zero, radius);

    /// <summary>Shows developers the ground that it covers.</summary>
    public SceneObject DrawFootprint(Color color)
    {
        var gizmo = new SceneObject("HitGizmo");
        var mark = gizmo.Add(new GroundMark { Color = color, Radius = Radius, Fill = 1f });
        gizmo.Transform.Place(Center, Rotation);
        if (IsBox)
        {
            (mark.Form, mark.Width, mark.Radius) = (MarkForm.Line, Size.X, Size.Z);
            gizmo.Transform.Position -= gizmo.Transform.Forward * (Size.Z / 2f); // a line begins at its object
        }

        return gizmo;
    }
}

/// <summary>Finds whom an attack may hit. Actors are only ever found by their hurt boxes.</summary>
internal static class TargetQuery
{
    private static readonly int HurtBoxes = Layers.Mask("HurtBox");

    [ThreadStatic] private static AoeQuery? _query;

    public static GameActor? ActorOf(Collider collider) => collider.Find<HurtBox>()?.GameActor;

    /// <summary>The collider's actor, if it lives and is not of the spared camp.</summary>
    public static GameActor? TargetOf(Collider collider, int? sparedCamp) =>
        ActorOf(collider).OrNull() is { IsDead: false } actor && actor.CampID != sparedCamp ? actor : null;

    /// <summary>Adds the targets in an area to a list.</summary>
    /// <param name="oncePerHurtBox">Lists an actor for each of its hurt boxes, instead of once.</param>
    public static void Collect(in HitArea area, int? sparedCamp, List<GameActor> targets, bool oncePerHurtBox = false)
    {
        var found = (_query ??= new AoeQuery()).Overlap(area.Shape, HurtBoxes);
        foreach (var collider in found)
        {
            if (TargetOf(collider, sparedCamp) is { } target && (oncePerHurtBox || !targets.Contains(target)))
                targets.Add(target);
        }

        found.Clear();
    }
}
