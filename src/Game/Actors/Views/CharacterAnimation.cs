using QV.Buffs;

namespace Velmoor.Game.Actors.Views;

/// <summary>How fast a character moves its body, and the poses that stuns and hits force on it.</summary>
internal sealed class CharacterAnimation(CharacterActor actor)
{
    private const float PauseSeconds = 0.3f;

    private readonly List<AnimationSpeedModifier> _modifiers = [];
    private readonly Dictionary<Buff, float> _buffPercents = [];
    private float? _pausedAt;

    /// <summary>It ends with whatever still holds the character, be it ice.</summary>
    public bool IsInStunPose { get; private set; }

    public float Speed
    {
        get
        {
            var speed = 1f;
            foreach (var modifier in _modifiers)
                speed *= modifier.value / 100f;
            foreach (var percent in _buffPercents.Values)
                speed *= percent / 100f;
            return speed;
        }
    }

    public void Add(AnimationSpeedModifier modifier)
    {
        if (!_modifiers.Contains(modifier))
            _modifiers.Add(modifier);
        ShowSpeed();
    }

    public void Remove(AnimationSpeedModifier modifier)
    {
        if (_modifiers.Remove(modifier))
            ShowSpeed();
    }

    /// <summary>Takes the speed that the buff's row has now.</summary>
    public void Bind(Buff buff)
    {
        if (buff.RootBuffData is not { } row || !row.TryGetAnimationSpeedPercent(out var percent) || MathF.Abs(percent - 100f) < 1e-4f)
        {
            Release(buff);
            return;
        }

        _buffPercents[buff] = percent;
        ShowSpeed();
    }

    public void Release(Buff buff)
    {
        if (_buffPercents.Remove(buff))
            ShowSpeed();
    }

    public void BeginStunPose()
    {
        if (IsInStunPose)
            return;

        IsInStunPose = true;
        if (!actor.animator.CurrentState().IsName(CharacterActor.ANIMSTATENAME_STUN))
            actor.animator.Play(CharacterActor.ANIMSTATENAME_STUN);
    }

    public void RefreshStunPose(bool restore)
    {
        if (!IsInStunPose)
            return;

        IsInStunPose = actor.isStunned || actor.HasLegacyFreezeControl();
        if (IsInStunPose && restore)
            actor.animator.Play(CharacterActor.ANIMSTATENAME_STUN);
        else if (!IsInStunPose && !actor.IsDead)
            actor.animator.Play(CharacterActor.ANIMSTATENAME_DEFAULT);
    }

    public void Refresh()
    {
        ShowSpeed();
        ShowStillness();
        RefreshStunPose(restore: true);
    }

    public void ShowStillness() => actor.View.HoldStill(actor.IsFrozen || _pausedAt is not null);

    public void Pause()
    {
        _pausedAt = Time.Now;
        ShowStillness();
    }

    public void EndPauseWhenDue()
    {
        if (_pausedAt is not { } since || Time.Now - since <= PauseSeconds)
            return;

        _pausedAt = null;
        ShowStillness();
    }

    private void ShowSpeed() => actor.View.SetAnimSpeedModifier(Speed);
}
