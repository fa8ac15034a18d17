namespace Velmoor.Engine.Scenes;

/// <summary>Goes through the components of an object that answer a hook, also while those hooks take components off and add others.</summary>
internal struct Answering(List<Component> components, Hook hook)
{
    private int _next;

    public Component Current { get; private set; } = null!;

    public readonly Answering GetEnumerator() => this;

    public bool MoveNext()
    {
        if (_next > components.Count || (_next > 0 && components[_next - 1] != Current))
            _next--; // the last one took itself off
        while (_next < components.Count)
        {
            Current = components[_next++];
            if (Current.Hooks.HasAny(hook))
                return true;
        }

        return false;
    }
}
