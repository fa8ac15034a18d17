using QV.StylizedAnimation;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>The callbacks that somebody has on one action state, kept so that exactly these can be taken off again.</summary>
internal sealed class StateSubscription
{
    private readonly List<(AnimationEventType Type, Action Callback)> _callbacks = [];

    public StylizedAnimationState_CharacterActorBase? State { get; private set; }

    /// <summary>Takes all callbacks off the state before; null subscribes to none.</summary>
    public void SwitchTo(StylizedAnimationState_CharacterActorBase? state)
    {
        foreach (var (type, callback) in _callbacks)
            State!.RemoveEventAction(type, callback);
        _callbacks.Clear();
        State = state;
    }

    public void Add(AnimationEventType type, Action callback)
    {
        if (State is null)
            return;

        State.AddEventAction(type, callback);
        _callbacks.Add((type, callback));
    }
}
