using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Animation;

/// <summary>
/// The joints of the <see cref="Model"/> on the same object. An <see cref="Animator"/> poses them when somebody looks,
/// so a rig that nobody sees costs next to nothing. The model is drawn as they say, and anchors follow their bones.
/// </summary>
[HookOrder(-900)]
public sealed class Rig : Component
{
    private readonly List<(int Bone, SceneObject Anchor)> _anchors = [];
    private Model? _model;
    private ModelPlan? _plan;
    private Animator? _animator;
    private BonePose[] _poses = [];
    private Matrix4x4[] _bones = [];
    private bool _isPosed;

    public Skeleton Skeleton => Plan.Skeleton;

    /// <summary>How each bone differs from its rest. Asking for them means that they are about to change.</summary>
    public Span<BonePose> Poses
    {
        get
        {
            _ = Plan;
            Animate();
            _isPosed = false;
            return _poses;
        }
    }

    /// <summary>Where each bone is, in the body's own space as its recipe is written.</summary>
    public ReadOnlySpan<Matrix4x4> Bones
    {
        get
        {
            var skeleton = Skeleton;
            Animate();
            if (!_isPosed)
            {
                skeleton.Place(_poses, _bones);
                _isPosed = true;
            }

            return _bones;
        }
    }

    private ModelPlan Plan
    {
        get
        {
            _model ??= Get<Model>();
            var plan = _model.Plan;
            if (plan == _plan)
                return plan;

            if (_poses.Length != plan.Skeleton.Bones.Count) // what it wears may change, its bones don't
            {
                _poses = new BonePose[plan.Skeleton.Bones.Count];
                _bones = new Matrix4x4[_poses.Length];
                Array.Fill(_poses, BonePose.Rest);
            }

            _isPosed = false;
            return _plan = plan;
        }
    }

    /// <summary>A child object that follows a bone, for lights, effects and things in a hand. Null without that bone.</summary>
    public SceneObject? Anchor(string bone)
    {
        var index = Skeleton.Find(bone);
        if (index < 0)
            return null;
        foreach (var (known, anchor) in _anchors)
        {
            if (known == index && anchor.Exists())
                return anchor;
        }

        var made = Object.AddChild(bone);
        _anchors.Add((index, made));
        Follow(index, made);
        return made;
    }

    /// <summary>Turns a bone, with all that hangs on it, further than the animation does, until the next frame. For late hooks.</summary>
    /// <param name="turn">In the axes of the body, so that a turn around y is one around its upright.</param>
    public void Turn(string bone, Quaternion turn)
    {
        var index = Skeleton.Find(bone);
        if (index < 0)
            return;
        var parent = Skeleton.Bones[index].Parent;
        var above = parent >= 0 && Matrix4x4.Decompose(Bones[parent], out _, out var found, out _) ? found : Quaternion.Identity;
        ref var pose = ref Poses[index];
        pose.Turn = Quaternion.Conjugate(above) * turn * above * pose.Turn;
        FollowBones();
    }

    /// <summary>The animator has moved on: the next look at the bones takes its pose.</summary>
    internal void Expect(Animator animator) => _animator = animator;

    protected override void OnLateFrameUpdate() => FollowBones();

    private void Animate()
    {
        if (_animator is not { } animator)
            return;
        _animator = null;
        _isPosed = false;
        animator.Pose(Skeleton, _poses);
    }

    private void FollowBones()
    {
        foreach (var (bone, anchor) in _anchors)
        {
            if (anchor.Exists())
                Follow(bone, anchor);
        }
    }

    private void Follow(int bone, SceneObject anchor)
    {
        var place = Bones[bone];
        anchor.Transform.LocalPosition = place.Translation * Plan.Scale;
        if (Matrix4x4.Decompose(place, out _, out var turn, out _))
            anchor.Transform.LocalRotation = turn;
    }
}
