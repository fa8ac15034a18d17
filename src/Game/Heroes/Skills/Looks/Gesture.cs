using Velmoor.Engine.Animation;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Skills.Looks;

/// <summary>A move that is laid over whatever the skill's owner does, so that he can go on running. Nothing waits for it.</summary>
public sealed class Gesture : Component
{
    public const string UpperBody = "Gesture";
    public const string WholeBody = "Spin";

    private const float FadeSeconds = 0.08f;

    private Animator? _animator; // while it plays
    private float _endTime;

    public required string State { get; init; }
    public string Layer { get; init; } = UpperBody;

    /// <summary>The share of the animation that is skipped.</summary>
    public float From { get; init; }

    /// <summary>Left out, it plays for as long as its object is on.</summary>
    public float Seconds { get; init; } = float.PositiveInfinity;

    protected override void OnActivated()
    {
        if (float.IsInfinity(Seconds))
            Play();
    }

    protected override void OnFrameUpdate()
    {
        if (!_animator.Exists())
            return;

        var weight = Math.Clamp((_endTime - Time.Now) / FadeSeconds, 0f, 1f);
        var layer = _animator.LayerIndex(Layer);
        if (_animator.CurrentState(layer).IsName(State)) // else another skill has taken the layer
            _animator.SetLayerWeight(layer, weight);
        if (weight == 0f)
            _animator = null;
    }

    protected override void OnDeactivated()
    {
        if (_animator.Exists())
            _animator.SetLayerWeight(_animator.LayerIndex(Layer), 0f);
        _animator = null;
    }

    /// <summary>A body without the layer stays as it is.</summary>
    public void Play()
    {
        if (FindInParents<CharacterActor>()?.animator is not { } animator || animator.LayerIndex(Layer) is not (>= 0 and var layer))
            return;

        (_animator, _endTime) = (animator, Time.Now + Seconds);
        animator.Play(State, layer, From);
        animator.SetLayerWeight(layer, 1f);
    }
}
