using QV.GameActors;

namespace QV.Affixes;

/// <summary>Applies affixes, each kind in the way that was registered for it.</summary>
/// <typeparam name="TContext">Where an affix comes from, such as a piece of equipment.</typeparam>
public sealed class AffixService<TContext>
{
    private readonly Dictionary<AffixType, Action<AffixDefinition, TContext, AffixHandle>> _bindings = [];
    private readonly Func<TContext, GameActorBase?> _resolveOwner;

    /// <param name="resolveOwner">The actor that gets the affixes of a context.</param>
    public AffixService(Func<TContext, GameActorBase?> resolveOwner)
    {
        ArgumentNullException.ThrowIfNull(resolveOwner);
        _resolveOwner = resolveOwner;
    }

    /// <param name="apply">Grants the affix and tracks on the handle how to take it back.</param>
    public void Register(AffixType type, Action<AffixDefinition, TContext, AffixHandle> apply)
    {
        ArgumentNullException.ThrowIfNull(apply);
        _bindings[type] = apply;
    }

    /// <summary>The way to undo it, or null when there is nobody to get it.</summary>
    public AffixHandle? Apply(AffixDefinition? definition, TContext context)
    {
        if (definition is null || !_resolveOwner(context).Exists())
            return null;
        var type = definition.GetAffixType();
        if (!_bindings.TryGetValue(type, out var apply))
            throw new InvalidOperationException($"No affix binding registered for {type}");

        var handle = new AffixHandle();
        try
        {
            apply(definition, context, handle);
        }
        catch (Exception failure)
        {
            Undo(handle, failure);
            throw;
        }

        return handle;
    }

    private static void Undo(AffixHandle handle, Exception failure)
    {
        try
        {
            handle.Dispose();
        }
        catch (Exception second)
        {
            throw new AggregateException(failure, second);
        }
    }
}
