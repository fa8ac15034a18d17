namespace Velmoor.Engine.Animation;

/// <summary>A joint at rest: where it sits on its parent, how far it is turned, and how much it enlarges what hangs on it.</summary>
public readonly record struct Bone(string Name, int Parent, Vector3 At, Quaternion Turn, float Scale = 1f);

/// <summary>How a bone differs from its rest just now.</summary>
public struct BonePose
{
    public static readonly BonePose Rest = new() { Turn = Quaternion.Identity, Scale = Vector3.One };

    /// <summary>In the axes of the parent: x around which it swings forward and back, y up.</summary>
    public Quaternion Turn;
    public Vector3 Shift;
    public Vector3 Scale;

    public static BonePose Lerp(in BonePose from, in BonePose to, float share) => new()
    {
        Turn = Quaternion.Lerp(from.Turn, to.Turn, share),
        Shift = Vector3.Lerp(from.Shift, to.Shift, share),
        Scale = Vector3.Lerp(from.Scale, to.Scale, share),
    };
}

/// <summary>
/// The joints of a body at rest, parents before their children. All share the names of their bones: "root", "hips",
/// "chest", "head", and pairs such as "armRight" and "armLeft".
/// </summary>
public sealed class Skeleton(IReadOnlyList<Bone> bones)
{
    private readonly Bone[] _bones = [.. bones];

    public IReadOnlyList<Bone> Bones => _bones;

    /// <summary>The place of a bone in the list, or -1.</summary>
    public int Find(string name)
    {
        for (var i = 0; i < _bones.Length; i++) // asked each frame, so no lambda
        {
            if (_bones[i].Name == name)
                return i;
        }

        return -1;
    }

    /// <summary>Whether a bone is another one or hangs on it.</summary>
    public bool IsOn(int bone, int other)
    {
        while (bone > other) // parents come first
            bone = _bones[bone].Parent;
        return bone == other;
    }

    /// <summary>Works out where each bone of a posed body is, in the body's own space.</summary>
    public void Place(ReadOnlySpan<BonePose> poses, Span<Matrix4x4> placed)
    {
        for (var i = 0; i < _bones.Length; i++)
        {
            ref readonly var bone = ref _bones[i];
            ref readonly var pose = ref poses[i];
            var own = Matrix4x4.CreateFromQuaternion(pose.Turn * bone.Turn);
            var scale = pose.Scale * bone.Scale;
            own.M11 *= scale.X;
            own.M12 *= scale.X;
            own.M13 *= scale.X;
            own.M21 *= scale.Y;
            own.M22 *= scale.Y;
            own.M23 *= scale.Y;
            own.M31 *= scale.Z;
            own.M32 *= scale.Z;
            own.M33 *= scale.Z;
            own.Translation = bone.At + pose.Shift;
            placed[i] = bone.Parent < 0 ? own : own * placed[bone.Parent];
        }
    }
}
