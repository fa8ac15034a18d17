using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Feel;

/// <summary>A body that was hit squashes, trembles and glows for a moment. It goes by real time, so it moves during a hit stop.</summary>
public sealed class BodyReaction : Component
{
    private const float Squash = 0.42f;
    private const float TrembleMetres = 0.16f;
    private const float Bounces = 1.5f;
    private const float Trembles = 4f;

    private static readonly Color Glow = Color.Hex(0xFFB070);

    private CharacterActor? _character;
    private Transform? _body;
    private (Vector3 Position, Vector3 Scale) _rest;
    private float _intensity;
    private float _seconds;
    private float _startedAt;

    public BodyReaction() => Enabled = false; // only on while it plays

    private float Progress => (Time.UnscaledNow - _startedAt) / _seconds;

    protected override void OnLateFrameUpdate()
    {
        var progress = Progress;
        if (progress >= 1f || !CombatFeelSettings.Enabled)
        {
            Stop();
            return;
        }

        var strength = MathF.Min(_intensity, 1.2f) * (1f - progress) * (1f - progress);
        var squash = Squash * strength * MathF.Cos(progress * Bounces * MathF.Tau);
        _body!.LocalScale = _rest.Scale * new Vector3(1f + squash * 0.7f, 1f - squash, 1f + squash * 0.7f);
        _body.LocalPosition = _rest.Position + Vector3.UnitX * (TrembleMetres * strength * MathF.Sin(progress * Trembles * MathF.Tau));
        _character!.View.SetPropertyOfAll(MaterialProperty.Emissive, Color.Lerp(Color.Black, Glow, MathF.Min(strength * 0.6f, 1f)));
    }

    protected override void OnDeactivated() => Stop();

    /// <summary>A weaker reaction does not cut a stronger one short.</summary>
    public void Play(CharacterActor character, float intensity, float seconds)
    {
        if (!Object.ActiveInHierarchy || (_body is not null && intensity < _intensity * (1f - Progress)))
            return;

        if (_body is null)
        {
            (_character, _body) = (character, character.animator.Transform); // below the root, which jumps and mounts move
            _rest = (_body.LocalPosition, _body.LocalScale);
        }

        (_intensity, _seconds, _startedAt) = (intensity, seconds, Time.UnscaledNow);
        Enabled = true;
    }

    public void Stop()
    {
        if (_body is null)
            return;

        (_body.LocalPosition, _body.LocalScale) = _rest;
        _body = null;
        _character!.View.RestorePropertyOfAll(MaterialProperty.Emissive);
        Enabled = false;
    }
}
