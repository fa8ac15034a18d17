namespace Velmoor.Engine.Animation;

/// <summary>Which bones of one body the clips and layers of a controller mean.</summary>
internal sealed class BoneMap
{
    private readonly int[][] _bonesOfMove;
    private readonly bool[]?[] _movedByLayer;

    public BoneMap(AnimatorController controller, Skeleton skeleton)
    {
        _bonesOfMove = controller.Moves
            .Select(move => move.Clip.Tracks.Select(track => skeleton.Find(track.Bone)).ToArray())
            .ToArray();
        _movedByLayer = controller.Layers
            .Select(layer => layer.Bones is null && layer.Without.Length == 0 ? null : Mask(layer, skeleton))
            .ToArray();
    }

    /// <summary>For each track of the clip its bone, or -1.</summary>
    public ReadOnlySpan<int> BonesOf(AnimatorMove move) => _bonesOfMove[move.Index];

    /// <summary>For each bone whether the layer moves it; null when it moves all.</summary>
    public bool[]? MovedBy(int layer) => _movedByLayer[layer];

    private static bool[] Mask(AnimatorLayerPlan layer, Skeleton skeleton)
    {
        var mask = new bool[skeleton.Bones.Count];
        for (var i = 0; i < mask.Length; i++)
        {
            var bone = skeleton.Bones[i];
            mask[i] = !IsIn(layer.Without, bone.Name)
                && (bone.Parent >= 0 && mask[bone.Parent] || (layer.Bones is null ? bone.Parent < 0 : IsIn(layer.Bones, bone.Name)));
        }

        return mask;
    }

    /// <summary>A pair may be named without its side.</summary>
    private static bool IsIn(string[] names, string bone) =>
        names.Any(name => bone == name || bone == name + "Right" || bone == name + "Left");
}
