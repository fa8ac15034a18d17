using System.Collections.Concurrent;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Animation;

/// <summary>
/// What somebody can do: states on layers, each with its clips and with what follows by itself, and the parameters that
/// code may set. Written in content/controllers, shared by all who use it.
/// </summary>
public sealed class AnimatorController
{
    public const string DefaultState = "Default";

    private readonly ConcurrentDictionary<Skeleton, BoneMap> _maps = new(ReferenceEqualityComparer.Instance);

    internal AnimatorController(string name, AnimatorParameter[] parameters, AnimatorLayerPlan[] layers)
    {
        Name = name;
        Parameters = parameters;
        Layers = layers;
        Moves = layers.SelectMany(layer => layer.States).SelectMany(state => state.Moves).ToArray();
        foreach (var (index, move) in Moves.Index())
            move.Index = index;
        X = IndexOf(AnimatorParameter.HashOf("x"));
        Y = IndexOf(AnimatorParameter.HashOf("y"));
        Names = new Skeleton(Moves
            .SelectMany(move => move.Clip.Tracks)
            .Select(track => track.Bone)
            .Distinct()
            .Select(name => new Bone(name, -1, Vector3.Zero, Quaternion.Identity))
            .ToArray());
    }

    public string Name { get; }

    /// <summary>All of them are numbers.</summary>
    public IReadOnlyList<AnimatorParameter> Parameters { get; }

    internal AnimatorLayerPlan[] Layers { get; }
    internal AnimatorMove[] Moves { get; }

    /// <summary>The names of all bones that its clips move, for things that have no skeleton of their own.</summary>
    internal Skeleton Names { get; }

    internal int X { get; }
    internal int Y { get; }

    /// <summary>The names of all states of a layer.</summary>
    public IEnumerable<string> StatesOf(int layer) => Layers[layer].States.Select(state => state.Name);

    /// <summary>The controller of this name, or null when there is none.</summary>
    public static AnimatorController? Find(string name) => ControllerBook.Find(name);

    /// <summary>The controller of this name, which must exist.</summary>
    public static AnimatorController Named(string name) =>
        Find(name) ?? throw new InvalidDataException($"There is no controllers/{name}.json");

    /// <summary>A controller that is not in a file, with clips of its own. Both are written as in the files.</summary>
    public static AnimatorController Read(string controller, string clips) => ControllerBook.Build(
        "",
        DesignFile.Parse<ControllerData>(controller),
        ClipBook.Read(clips, ""));

    /// <summary>A new controller that also has these states on its first layer. Keep it: it is worked out anew at each call.</summary>
    public AnimatorController With(IEnumerable<AddedState> states) => ControllerBook.Extend(Name, states);

    public override string ToString() => Name;

    internal int IndexOf(int hash)
    {
        for (var i = 0; i < Parameters.Count; i++)
        {
            if (Parameters[i].Hash == hash)
                return i;
        }

        return -1;
    }

    /// <summary>Which bones of a body the clips and layers mean. Worked out once for each body.</summary>
    internal BoneMap MapTo(Skeleton skeleton) =>
        _maps.TryGetValue(skeleton, out var map) ? map : _maps[skeleton] = new BoneMap(this, skeleton);
}

/// <summary>A state that code adds to a controller.</summary>
/// <param name="Like">A state whose clip it plays, or a clip.</param>
/// <param name="Then">What follows it by itself; left out, "Default". With its own name it stays in its last pose.</param>
public sealed record AddedState(string Name, string Like, float Seconds, string? Then = null);

/// <summary>A number that code sets and states read. Code keeps its hash, which is the same in every controller.</summary>
public readonly record struct AnimatorParameter(string Name, float Start)
{
    public int Hash { get; } = HashOf(Name);

    public static int HashOf(string name) => StableHash.Of(name);
}

internal sealed record AnimatorLayerPlan(string Name, string[]? Bones, string[] Without, float Weight, AnimatorState[] States)
{
    /// <summary>By its own name or with the layer's: "Cast" or "Base Layer.Cast".</summary>
    public AnimatorState? Find(string name)
    {
        foreach (var state in States)
        {
            if (state.IsNamed(name))
                return state;
        }

        return null;
    }
}
