using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Animation;

/// <summary>
/// The joints of the <see cref="Model"/> on the same object. Whoever animates writes <see cref="Poses"/> each frame;
/// the model is drawn as they say, and anchors follow their bones.
/// </summary>
[HookOrder(-900)]
public sealed class Rig : Component
{
    private readonly List<(int Bone, SceneObject Anchor)> _anchors = [];
    private Model? _model;
    private ModelPlan? _plan;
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

    protected override void OnLateFrameUpdate()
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
