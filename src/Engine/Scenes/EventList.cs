namespace Velmoor.Engine.Scenes;

/// <summary>
/// A designer event: templates wire it to methods of components or to static ones, code may listen at run time. Copies of the
/// object keep the wires, each to its own components, and none of the run-time listeners.
/// </summary>
public abstract class ListenerList<TListener> : IWired where TListener : Delegate
{
    private TListener[] _wires = [];
    private TListener[] _listeners = []; // with room to spare
    private int _listenerCount;
    private TListener[]? _beingRaised;

    /// <summary>
    /// Calls a component though it is gone. For what the player has paid or watched for: it comes, though its window was
    /// closed meanwhile. Such a method asks whether the thing <see cref="Existence.Exists"/> before it shows anything.
    /// </summary>
    public bool OutlivesListeners { get; init; }

    public int Count => _wires.Length + _listenerCount;

    /// <summary>Connects a component's own method, or a static one, for good. Lambdas can't be copied, so they are refused.</summary>
    public void Wire(TListener method)
    {
        if (method.Target is not (null or Component))
            throw new ArgumentException("Wire a method of a component or a static one; other code listens with Add", nameof(method));
        _wires = [.. _wires, method];
    }

    public void Add(TListener listener)
    {
        if (_listenerCount == _listeners.Length)
            Array.Resize(ref _listeners, Math.Max(1, 2 * _listenerCount));
        _listeners[_listenerCount++] = listener; // beyond what a raise under way will call
    }

    /// <summary>Takes off the last one that was added equal to this. Without any it does nothing.</summary>
    public void Remove(TListener listener)
    {
        var index = _listenerCount == 0 ? -1 : Array.LastIndexOf(_listeners, listener, _listenerCount - 1);
        if (index < 0)
            return;

        if (_listeners == _beingRaised)
            _listeners = [.. _listeners];
        _listenerCount--;
        Array.Copy(_listeners, index + 1, _listeners, index, _listenerCount - index);
        Array.Clear(_listeners, _listenerCount, 1);
    }

    /// <summary>Takes off everything that was added at run time. Wires stay.</summary>
    public void RemoveAllListeners() => (_listeners, _listenerCount) = ([], 0);

    /// <summary>Calls wires, then listeners, as they stood when it began. A failing one is logged and the others go on.</summary>
    protected void Raise<TArguments>(Action<TListener, TArguments> call, TArguments arguments)
    {
        if (Count == 0)
            return;

        var outer = _beingRaised;
        var listeners = _listeners.AsSpan(0, _listenerCount);
        _beingRaised = _listeners;
        CallEach(_wires, call, arguments);
        CallEach(listeners, call, arguments);
        _beingRaised = outer;
    }

    private void CallEach<TArguments>(ReadOnlySpan<TListener> listeners, Action<TListener, TArguments> call, TArguments arguments)
    {
        foreach (var listener in listeners)
        {
            var component = listener.Target as Component;
            if (component is { IsGone: true } && !OutlivesListeners)
                continue;
            try
            {
                call(listener, arguments);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, component);
            }
        }
    }

    bool IWired.TryWire(Component target, string method)
    {
        if (Delegate.CreateDelegate(typeof(TListener), target, method, ignoreCase: false, throwOnBindFailure: false) is not TListener wire)
            return false;
        Wire(wire);
        return true;
    }

    void IWired.CopyWires(object source, Func<Component, Component> counterpart)
    {
        _wires = ((ListenerList<TListener>)source)._wires
            .Select(wire => wire.Target is Component own ? (TListener)Delegate.CreateDelegate(typeof(TListener), counterpart(own), wire.Method) : wire)
            .ToArray();
    }
}

internal interface IWired
{
    void CopyWires(object source, Func<Component, Component> counterpart);

    /// <summary>Connects a method by its name. False when the component has none that fits.</summary>
    bool TryWire(Component target, string method);
}

/// <inheritdoc/>
public sealed class EventList : ListenerList<Action>
{
    public void Invoke() => Raise(static (listener, _) => listener(), 0);
}

/// <inheritdoc/>
public sealed class EventList<T> : ListenerList<Action<T>>
{
    public void Invoke(T argument) => Raise(static (listener, argument) => listener(argument), argument);
}

/// <inheritdoc/>
public sealed class EventList<T1, T2> : ListenerList<Action<T1, T2>>
{
    public void Invoke(T1 first, T2 second) =>
        Raise(static (listener, both) => listener(both.first, both.second), (first, second));
}
