using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>One part, ready to draw: its place on its bone and its paint.</summary>
internal readonly record struct ModelPart(
    int Bone, Shape Shape, Matrix4x4 Place, Color Paint, byte Glow, byte Sway, byte Gloss, float Length);

/// <summary>A recipe worked out: every part with its place, shape and paint. Shared by all who look the same.</summary>
public sealed class ModelPlan
{
    internal ModelPlan(Skeleton skeleton, ModelPart[] parts, float scale)
    {
        Skeleton = skeleton;
        Parts = parts;
        Scale = scale;
        var rest = new Matrix4x4[skeleton.Bones.Count];
        var poses = new BonePose[rest.Length];
        Array.Fill(poses, BonePose.Rest);
        skeleton.Place(poses, rest);
        RestBones = rest;

        var top = 0f;
        var reach = 0f;
        foreach (var part in parts)
        {
            var place = part.Place * rest[part.Bone];
            var half = HalfBoundsOf(place);
            top = MathF.Max(top, place.M42 + half.Y);
            reach = MathF.Max(reach, place.Translation.Flat().Length() + half.Flat().Length() * 0.8f);
        }

        Height = top * scale;
        Reach = reach * scale;
    }

    public Skeleton Skeleton { get; }

    /// <summary>The controller that an animator of this body plays, or null for things that stand still.</summary>
    public string? Moves { get; init; }

    /// <summary>Metres from the ground to the top of the highest part.</summary>
    public float Height { get; }

    /// <summary>Metres from the middle to the farthest part, seen from above.</summary>
    public float Reach { get; }

    /// <summary>From the written size to the wanted height.</summary>
    public float Scale { get; }

    /// <summary>How it stands in an area.</summary>
    public PropTraits Prop { get; init; } = new();

    internal ModelPart[] Parts { get; }

    /// <summary>Every bone at rest, in the model's own space, before <see cref="Scale"/>.</summary>
    internal Matrix4x4[] RestBones { get; }

    /// <summary>Half the size of the upright box around a placed part.</summary>
    internal static Vector3 HalfBoundsOf(in Matrix4x4 place) => 0.5f * new Vector3(
        MathF.Abs(place.M11) + MathF.Abs(place.M21) + MathF.Abs(place.M31),
        MathF.Abs(place.M12) + MathF.Abs(place.M22) + MathF.Abs(place.M32),
        MathF.Abs(place.M13) + MathF.Abs(place.M23) + MathF.Abs(place.M33));
}
