/*
 * Poses plain scene objects from a controller's clips, relative to where they stood when this was
 * made. The constructor matches each bone name to an object and notes which of turn, shift and
 * scale the clips touch. Show then takes the animator's pose and writes those alone, and PutBack
 * writes the rest pose the same way.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Animation;

/// <summary>
/// Lets clips move scene objects, for props and signs without a rig: "root" is the animator's own object, every other
/// name a child. Only what the controller's clips move is written, so code may still place the rest.
/// </summary>
internal sealed class MovedObjects
{
    private readonly Skeleton _names;
    /// <summary>
    /// Runs parallel to the bones of the names and to the poses. Null marks a name for which no
    /// object was found; its pose is still computed but goes nowhere.
    /// </summary>
    private readonly Part?[] _parts;
    private readonly BonePose[] _poses;

    public MovedObjects(AnimatorController controller, SceneObject root)
    {
        _names = controller.Names;
        _parts = _names.Bones.Select(bone => FindPart(controller, root, bone.Name)).ToArray();
        _poses = new BonePose[_parts.Length];
    }

    public void Show(Animator animator)
    {
        animator.Pose(_names, _poses);
        for (var i = 0; i < _parts.Length; i++)
            _parts[i]?.Show(_poses[i]);
    }

    public void PutBack()
    {
        foreach (var part in _parts)
            part?.Show(BonePose.Rest);
    }

    private static Part? FindPart(AnimatorController controller, SceneObject root, string name)
    {
        if ((name == "root" ? root : root.FindByName(name)) is not { } found)
            return null;
        // Looks through all clips of the controller, not just the one playing, so a part also
        // returns to its place while a clip runs that doesn't move it.
        var tracks = controller.Moves.SelectMany(move => move.Clip.Tracks).Where(track => track.Bone == name).ToList();
        return new Part(found.Transform)
        {
            IsTurned = tracks.Any(track => track.Turns is not null),
            IsShifted = tracks.Any(track => track.Shifts is not null),
            IsScaled = tracks.Any(track => track.Scales is not null),
        };
    }

    private sealed class Part(Transform place)
    {
        /// <summary>
        /// Taken once, at construction. Each pose is applied to these and not to the current
        /// placement, so frames don't add up: from x = 1, a shift of 2 gives 3 however often it is
        /// shown.
        /// </summary>
        private readonly Quaternion _rotation = place.LocalRotation;
        private readonly Vector3 _position = place.LocalPosition;
        private readonly Vector3 _scale = place.LocalScale;

        public required bool IsTurned { get; init; }
        public required bool IsShifted { get; init; }
        public required bool IsScaled { get; init; }

        public void Show(in BonePose pose)
        {
            // What no clip touches is left unwritten, so other code may set it between frames.
            if (IsTurned)
                place.LocalRotation = pose.Turn * _rotation;
            if (IsShifted)
                place.LocalPosition = _position + pose.Shift;
            if (IsScaled)
                place.LocalScale = _scale * pose.Scale;
        }
    }
}
