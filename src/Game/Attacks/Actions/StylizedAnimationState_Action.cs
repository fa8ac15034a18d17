namespace Velmoor.Game.Attacks.Actions;

/// <summary>An animation that somebody waits for: a taunt, a roar, a bow.</summary>
public class StylizedAnimationState_Action : StylizedAnimationState_CharacterActorBase, IAnimationCombatAction
{
    private readonly PendingCompletion _completion = new();

    public bool CompleteAtActionPoint { get; set; }

    /// <summary>Stops the walk's blend before it plays.</summary>
    public bool ResetMovementOnPlay { get; set; }

    protected override void OnDeactivated()
    {
        base.OnDeactivated(); // ends a running play, which completes its request
        _completion.Cancel();
    }

    public void RequestAnimation(Action? completed)
    {
        _completion.Set(completed);
        Play();
    }

    public void CancelCompletion() => _completion.Cancel();

    public override void Play(float phaseSpeedMultiplier = 1f)
    {
        if (!CanPlay)
        {
            _completion.Complete();
            return;
        }

        if (ResetMovementOnPlay)
        {
            Animator!.SetFloat("x", 0f);
            Animator.SetFloat("y", 0f);
        }

        base.Play(phaseSpeedMultiplier);
    }

    protected override void HandleActionPointEvent()
    {
        if (CompleteAtActionPoint)
            _completion.Complete();
    }

    protected override void HandleEndPointEvent() => _completion.Complete();
}
