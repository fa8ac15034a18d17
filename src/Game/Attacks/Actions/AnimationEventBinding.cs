using QV.StylizedAnimation;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>What a template lets happen at one moment of an action.</summary>
public sealed class AnimationEventBinding
{
    public AnimationEventType EventType { get; set; }
    public EventList OnEvent { get; } = new();

    /// <summary>Wires a method of a component to a moment.</summary>
    public static AnimationEventBinding At(AnimationEventType eventType, Action method)
    {
        var binding = new AnimationEventBinding { EventType = eventType };
        binding.OnEvent.Wire(method);
        return binding;
    }
}
