using QV.Buffs;
using Velmoor.Game.Abilities.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>What makes an ability of the older form act like a buff: stacks, a timer, a speed, a stun or a freeze. It is none of the actor's buffs.</summary>
internal sealed class KivAbilityBuffState(AbilityData row)
{
    private const int UnlimitedStacks = 9999;

    private readonly Buff _animation = new();
    private CharacterActor? _controlled;

    public int StackCount { get; private set; }
    public float RemainingDuration { get; private set; }
    public bool HasControlEffect => _controlled is not null;
    public bool HasAnimationEffect => _animation.RootBuffData is not null;

    public void SetStackCount(int count) => StackCount = Math.Clamp(count, 0, row.MaxStack < 1 ? UnlimitedStacks : row.MaxStack);
    public void SetDuration(float seconds) => RemainingDuration = seconds;

    /// <summary>True once, in the tick in which the timer runs out.</summary>
    public bool TickDuration(float deltaTime)
    {
        if (RemainingDuration <= 0f)
            return false;

        RemainingDuration -= deltaTime;
        return RemainingDuration <= 0f;
    }

    /// <param name="percent">Of the usual speed.</param>
    public void ApplyAnimationEffect(CharacterActor? target, float percent)
    {
        RemoveAnimationEffect();
        if (target is null)
            return;

        var speed = new QvBuffData
        {
            Key = $"AbilityRow:{row.ID}:Animation",
            MaxStacks = 1,
            RuntimeEffectType = BuffCells.PlainEffect,
            AnimationSpeedPercent = percent.ToString(),
        };
        _animation.Apply(speed, target, null, row.Key, group: [speed]);
        target.BindBuffAnimationPresentation(_animation);
    }

    public void RemoveAnimationEffect()
    {
        (_animation.Receiver as CharacterActor).OrNull()?.ReleaseBuffAnimationPresentation(_animation);
        _animation.Remove();
    }

    /// <summary>Only rows of the keys "Stun" and "Freeze" have one.</summary>
    public void BeginControlEffect(GameActor? receiver)
    {
        if (HasControlEffect || receiver is not CharacterActor character || !(row.Key == "Freeze" || (row.Key == "Stun" && !character.IsEliteOrBoss)))
            return;

        _controlled = character;
        if (row.Key == "Stun")
            character.SetToStun();
        else
            character.View.HoldStill(true);
        character.StopAgent();
    }

    public void EndControlEffect()
    {
        var character = _controlled.OrNull();
        _controlled = null;
        if (character is null)
            return;

        if (row.Key == "Stun")
            character.ClearStun();
        ControlBuffBinding.Release(character);
    }
}
