using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Attacks.Combos;

/// <summary>One step of a row of blows. It passes gestures on to the controllers on and below its object.</summary>
public sealed class Combo : Component
{
    private List<ComboStateControllerBase> _controllers = [];

    public StylizedAnimationState_CharacterActorBase? StylizedAnimationEvent { get; private set; }
    public Combo? NextComboEvent { get; set; }

    protected override void OnCreated()
    {
        StylizedAnimationEvent = Find<StylizedAnimationState_CharacterActorBase>();
        _controllers = FindAllInChildren<ComboStateControllerBase>();
    }

    public void Tap()
    {
        foreach (var controller in _controllers)
            controller.Tap();
    }

    public void Dragging(Vector3 direction)
    {
        foreach (var controller in _controllers)
            controller.Dragging(direction);
    }
}
