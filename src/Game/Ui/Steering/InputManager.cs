namespace Velmoor.Game.Ui.Steering;

/// <summary>Knows what the player steers, and whether it listens yet.</summary>
public sealed class InputManager : Singleton
{
    private Component? _controlled; // as a component, so that a destroyed one is missed

    public static InputManager? Instance => Newest<InputManager>();

    public IControllable? Controllable => _controlled.OrNull() as IControllable;

    public bool IsControlReady { get; private set; }

    /// <summary>Tells it what the player does. Switched off, it lets go and tells nothing.</summary>
    public required InputController Controller { get; set; }

    /// <summary>Takes the stick from one thing and gives it to another, which gets to feel it once it is ready.</summary>
    public void SetIControllable(SceneObject? thing)
    {
        _controlled = thing?.Find<IControllable>() as Component;
        IsControlReady = false;
    }

    public void SetControlReady(bool isReady) => IsControlReady = isReady && Controllable is not null;
}
