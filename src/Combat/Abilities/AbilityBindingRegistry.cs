namespace QV.Abilities;

/// <summary>Gives the names of calls their meaning. Names are case-sensitive.</summary>
public sealed class AbilityBindingRegistry<TContext>
{
    private readonly Dictionary<string, Action<TContext, AbilityCall>> _configure = new(StringComparer.Ordinal);

    public void Register(string name, Action<TContext, AbilityCall> configure)
    {
        ArgumentNullException.ThrowIfNull(name);
        ArgumentNullException.ThrowIfNull(configure);
        _configure[name] = configure;
    }

    /// <summary>False when nobody registered the name.</summary>
    public bool TryConfigure(string? name, TContext context, AbilityCall call)
    {
        if (!_configure.TryGetValue(name ?? "", out var configure))
            return false;
        configure(context, call);
        return true;
    }
}
