using Velmoor.Engine.Input;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Scenes;

/// <summary>
/// A piece of behaviour on a scene object: <c>root.Add(new Gate { OpenSeconds = 2f })</c>. Its public settable
/// properties are its designer values: templates set them, area files overwrite them, clones copy them.
/// </summary>
/// <remarks>
/// The life of a component: <see cref="OnCreated"/> once, when its object is active for the first time;
/// <see cref="OnActivated"/> and <see cref="OnDeactivated"/> in pairs, inside the call that caused them;
/// <see cref="OnStarted"/> once, before its first round of per-frame hooks; <see cref="OnTeardown"/> last.
/// Only types that override a per-frame hook are called each frame; all others cost nothing.
/// </remarks>
public abstract class Component : EngineObject
{
    private bool _enabled = true;
    private SceneObject? _object;

    protected Component() => Hooks = HookSet.Of(GetType());

    public SceneObject Object => _object ?? throw new InvalidOperationException($"{GetType().Name} is on no object yet");
    public Transform Transform => Object.Transform;

    /// <summary>The component's own switch. Routines go on while only the component is switched off.</summary>
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value)
                return;
            _enabled = value;
            if (IsCreated)
                RefreshActivation();
        }
    }

    public bool ActiveAndEnabled => _enabled && !IsGone && _object is { ActiveInHierarchy: true };

    internal bool IsOnObject => _object is not null;
    internal HookSet Hooks { get; }
    internal bool IsCreated { get; private set; }
    internal bool IsActivated { get; private set; }
    internal bool IsStarted { get; private set; }
    internal bool HasRoutines { get; set; }

    /// <summary>Once, before anything else, when the object is active for the first time.</summary>
    protected virtual void OnCreated() { }

    /// <summary>Each time the component comes into play, inside the call that activates it.</summary>
    protected virtual void OnActivated() { }

    /// <summary>Once, before the component's first round of per-frame hooks.</summary>
    protected virtual void OnStarted() { }

    /// <summary>Each physics step. Stands still while the time scale is 0.</summary>
    protected virtual void OnPhysicsStep() { }

    protected virtual void OnFrameUpdate() { }

    /// <summary>After animation and all movement of the frame.</summary>
    protected virtual void OnLateFrameUpdate() { }

    protected virtual void OnOverlapBegin(Collisions.Collider other) { }
    protected virtual void OnOverlapStay(Collisions.Collider other) { }

    /// <summary>Also when one of the two was switched off, destroyed or warped away.</summary>
    protected virtual void OnOverlapEnd(Collisions.Collider other) { }

    protected virtual void OnContactBegin(Collisions.Collider other) { }
    protected virtual void OnContactEnd(Collisions.Collider other) { }

    protected virtual void OnPointerDown(PointerEvent pointer) { }
    protected virtual void OnPointerUp(PointerEvent pointer) { }
    protected virtual void OnPointerClick(PointerEvent pointer) { }
    protected virtual void OnPointerEnter(PointerEvent pointer) { }
    protected virtual void OnPointerLeave(PointerEvent pointer) { }
    protected virtual void OnDragBegin(PointerEvent pointer) { }
    protected virtual void OnDragMove(PointerEvent pointer) { }
    protected virtual void OnDragEnd(PointerEvent pointer) { }
    protected virtual void OnScrollWheel(PointerEvent pointer) { }

    /// <summary>The object or one of its ancestors has another parent.</summary>
    protected virtual void OnParentChanged() { }

    /// <summary>A direct child was added, removed or moved.</summary>
    protected virtual void OnChildrenChanged() { }

    protected virtual void OnAppPause(bool paused) { }
    protected virtual void OnAppFocus(bool focused) { }
    protected virtual void OnAppQuit() { }

    /// <summary>Once for each <see cref="OnActivated"/>. Of a destroyed object it runs at the end of the frame.</summary>
    protected virtual void OnDeactivated() { }

    /// <summary>The last hook of a component that was created.</summary>
    protected virtual void OnTeardown() { }

    /// <summary>Runs a routine at once up to its first wait, then once a frame, until it ends or the object leaves play.</summary>
    public Routine Start(IEnumerator<Wait> routine) => GameHost.Current.Routines.Start(this, routine);

    /// <summary>Calls a method later, in game time. A pending call of the same method is replaced.</summary>
    public void CallAfter(float seconds, Action method) => GameHost.Current.Calls.Plan(this, method, seconds, every: 0f);

    /// <summary>Calls a method again and again, in game time.</summary>
    public void CallEvery(float firstAfterSeconds, float everySeconds, Action method) =>
        GameHost.Current.Calls.Plan(this, method, firstAfterSeconds, everySeconds);

    public void CancelCall(Action method) => GameHost.Current.Calls.Cancel(this, method);

    /// <summary>Ends all routines and planned calls of this component.</summary>
    public void StopAll()
    {
        GameHost.Current.Routines.StopAll(this);
        GameHost.Current.Calls.CancelAll(this);
    }

    public T Get<T>() where T : class => Object.Get<T>();
    public T? Find<T>() where T : class => Object.Find<T>();
    public T? FindInParents<T>(bool includeInactive = false) where T : class => Object.FindInParents<T>(includeInactive);
    public T? FindInChildren<T>(bool includeInactive = false) where T : class => Object.FindInChildren<T>(includeInactive);

    public List<T> FindAllInChildren<T>(bool includeInactive = false) where T : class =>
        Object.FindAllInChildren<T>(includeInactive);

    /// <summary>Takes this component off its object; its last hooks run at the end of the frame.</summary>
    public void Destroy()
    {
        if (IsGone)
            return;
        Object.Drop(this);
        MarkDestroyed();
        GameHost.Current.Destruction.Add(this);
    }

    public override string ToString() => $"{GetType().Name} on {_object?.Path ?? "no object"}";

    internal virtual void PutOn(SceneObject owner)
    {
        if (_object is not null)
            throw new InvalidOperationException($"{this} can't be on two objects");
        _object = owner;
    }

    internal void Create()
    {
        if (IsCreated || IsGone || !Object.ActiveInHierarchy)
            return;
        IsCreated = true;
        Guarded(static component => component.OnCreated());
    }

    /// <summary>Brings the pair of hooks in line with whether the component is in play.</summary>
    internal void RefreshActivation()
    {
        var inPlay = ActiveAndEnabled;
        if (inPlay == IsActivated || !IsCreated)
            return;

        IsActivated = inPlay;
        GameHost.Current.InPlay.Update(this);
        if (inPlay)
        {
            GameHost.Current.Hooks.Add(this);
            Guarded(static component => component.OnActivated());
        }
        else
        {
            TimesLeftPlay++;
            Guarded(static component => component.OnDeactivated());
        }
    }

    internal void MarkDestroyed()
    {
        IsGone = true;
        TimesLeftPlay++;
        StopAll();
    }

    internal void CallLastDeactivated()
    {
        if (IsActivated)
        {
            IsActivated = false;
            GameHost.Current.InPlay.Update(this);
            Guarded(static component => component.OnDeactivated());
        }
    }

    internal void CallTeardown()
    {
        if (IsCreated)
            Guarded(static component => component.OnTeardown());
    }

    internal void CallStarted()
    {
        if (IsStarted)
            return;
        IsStarted = true;
        Guarded(static component => component.OnStarted());
    }

    internal void CallPhysicsStep() => OnPhysicsStep();
    internal void CallFrameUpdate() => OnFrameUpdate();
    internal void CallLateFrameUpdate() => OnLateFrameUpdate();
    internal void CallParentChanged() => Guarded(static component => component.OnParentChanged());
    internal void CallChildrenChanged() => Guarded(static component => component.OnChildrenChanged());

    internal void CallOverlap(Hook hook, Collisions.Collider other)
    {
        try
        {
            switch (hook)
            {
                case Hook.OverlapBegin: OnOverlapBegin(other); break;
                case Hook.OverlapStay: OnOverlapStay(other); break;
                case Hook.OverlapEnd: OnOverlapEnd(other); break;
                case Hook.ContactBegin: OnContactBegin(other); break;
                case Hook.ContactEnd: OnContactEnd(other); break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    internal void CallPointer(Hook hook, PointerEvent pointer)
    {
        try
        {
            switch (hook)
            {
                case Hook.PointerDown: OnPointerDown(pointer); break;
                case Hook.PointerUp: OnPointerUp(pointer); break;
                case Hook.PointerClick: OnPointerClick(pointer); break;
                case Hook.PointerEnter: OnPointerEnter(pointer); break;
                case Hook.PointerLeave: OnPointerLeave(pointer); break;
                case Hook.DragBegin: OnDragBegin(pointer); break;
                case Hook.DragMove: OnDragMove(pointer); break;
                case Hook.DragEnd: OnDragEnd(pointer); break;
                case Hook.ScrollWheel: OnScrollWheel(pointer); break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    internal void CallApp(Hook hook, bool value)
    {
        try
        {
            switch (hook)
            {
                case Hook.AppPause: OnAppPause(value); break;
                case Hook.AppFocus: OnAppFocus(value); break;
                case Hook.AppQuit: OnAppQuit(); break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    /// <summary>A failing hook is logged and ends only itself.</summary>
    private void Guarded(Action<Component> hook)
    {
        try
        {
            hook(this);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }
}
