using Velmoor.Game.Actors.Grants;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Actors;

/// <summary>Holds one stack of a buff on an actor. It ends when it is disposed, or when the buff does.</summary>
public sealed class BuffGrantLease : IDisposable
{
    private readonly GameActor _host;

    public string Key { get; }
    public string? SourceKey { get; }
    public GameActor Source { get; private set; }
    public AffixSave? Save { get; private set; }
    public bool Disposed { get; private set; }

    /// <summary>The buff that it holds; null once it has ended.</summary>
    public QV.Buffs.Buff? Buff => Slot?.Buff;

    internal OwnedBuffSlot? Slot { get; set; }

    internal BuffGrantLease(GameActor host, string key, GameActor? source, string? sourceKey, AffixSave? save)
    {
        _host = host;
        Key = key;
        SourceKey = sourceKey;
        Source = source.OrNull() ?? host;
        Save = save;
    }

    /// <summary>The buff follows if this is the lease that it takes its values from.</summary>
    public void Rebind(GameActor? source, AffixSave? save)
    {
        if (Disposed)
            return;

        Source = source.OrNull() ?? _host;
        Save = save;
        if (Slot?.Current == this)
            Slot.Rebind();
    }

    public void Dispose()
    {
        var slot = Slot;
        Expire();
        slot?.Release(this);
    }

    internal void Expire()
    {
        Disposed = true;
        Slot = null;
    }
}
