namespace Velmoor.Game.Attacks.Actions;

/// <summary>Passes the moments of an action on to the effects and sounds of another object, whatever state its owner is in.</summary>
public sealed class StylizedAnimationState_CharacterActorRelay : Component
{
    private readonly StateSubscription _subscription = new();

    public StylizedAnimationState_CharacterActorBase? TargetAnimationEvent { get; set; }
    public bool AutoFindTargetInParents { get; set; } = true;
    public List<AnimationEventBinding> RuntimeBindings { get; set; } = [];

    protected override void OnActivated()
    {
        if (AutoFindTargetInParents)
            TargetAnimationEvent ??= FindInParents<StylizedAnimationState_CharacterActorBase>();

        _subscription.SwitchTo(TargetAnimationEvent);
        foreach (var binding in RuntimeBindings)
            _subscription.Add(binding.EventType, binding.OnEvent.Invoke);
    }

    protected override void OnDeactivated() => _subscription.SwitchTo(null);
}
