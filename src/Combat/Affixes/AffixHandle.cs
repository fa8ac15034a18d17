namespace QV.Affixes;

/// <summary>Undoes one applied affix. Whoever holds it disposes it when the item comes off.</summary>
public sealed class AffixHandle : IDisposable
{
    private readonly List<Action> _cleanup = [];

    public bool IsDisposed { get; private set; }

    /// <summary>Adds a step of the undoing. When all is undone already, it runs at once.</summary>
    public void Track(Action remove)
    {
        ArgumentNullException.ThrowIfNull(remove);
        if (IsDisposed)
            remove();
        else
            _cleanup.Add(remove);
    }

    /// <summary>Runs the steps, last one first. Those that fail don't stop the others and surface together.</summary>
    public void Dispose()
    {
        if (IsDisposed)
            return;

        IsDisposed = true;
        List<Exception>? failures = null;
        for (var i = _cleanup.Count - 1; i >= 0; i--)
        {
            try
            {
                _cleanup[i]();
            }
            catch (Exception failure)
            {
                (failures ??= []).Add(failure);
            }
        }

        _cleanup.Clear();
        if (failures is not null)
            throw new AggregateException("Affix cleanup failed.", failures);
    }
}
