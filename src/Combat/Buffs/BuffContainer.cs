using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using QV.GameActors;
using QV.GameData;

namespace QV.Buffs;

/// <summary>The buffs that an actor carries. Each stack of a key is a buff of its own, with its own time.</summary>
/// <remarks>
/// Listeners and effects may grant and remove buffs at any moment. What is granted while buffs tick is first ticked in
/// the next round; what is granted while all are cleared is refused.
/// </remarks>
public sealed class BuffContainer
{
    private static readonly Func<string, BuffData?> FromFrameworkTable =
        static key => GameDataManager.Instance?.GetGameDataWithKey<BuffData>(key);

    private readonly GameActorBase _owner;
    private readonly Func<string, BuffData?> _resolveData;
    private readonly Func<BuffData, BuffEffect?>? _createEffect;
    private readonly Func<BuffData, IReadOnlyList<BuffData?>?>? _resolveGroup;
    private readonly Func<Buff, BuffData, float>? _resolveDuration;
    private readonly List<Buff> _activeBuffs = [];
    private bool _isClearing;
    private bool _isTicking;

    public event Action<Buff>? OnBuffAdded;

    /// <summary>The buff has left the list but still has its values.</summary>
    public event Action<Buff>? OnBuffRemoved;

    /// <summary>Supplies the empty buff of each grant, for an owner who reuses removed ones.</summary>
    public Func<Buff> CreateBuff { get; init; } = static () => new Buff();

    /// <summary>Oldest first. It is the live list.</summary>
    public IReadOnlyList<Buff> ActiveBuffs => _activeBuffs;

    /// <param name="resolveData">Finds the row of a key; without it the framework's own table is asked.</param>
    /// <param name="createEffect">Makes the effect of a row; where it gives none, the built-in one of that name acts.</param>
    /// <param name="resolveGroup">The rows that act together with a row.</param>
    /// <param name="resolveDuration">The seconds that a row asks for.</param>
    public BuffContainer(
        GameActorBase owner,
        Func<string, BuffData?>? resolveData = null,
        Func<BuffData, BuffEffect?>? createEffect = null,
        Func<BuffData, IReadOnlyList<BuffData?>?>? resolveGroup = null,
        Func<Buff, BuffData, float>? resolveDuration = null)
    {
        ArgumentNullException.ThrowIfNull(owner);
        _owner = owner;
        _resolveData = resolveData ?? FromFrameworkTable;
        _createEffect = createEffect;
        _resolveGroup = resolveGroup;
        _resolveDuration = resolveDuration;
    }

    /// <summary>Applies a buff; null when the actor can't take it.</summary>
    /// <param name="refreshExisting">Starts the time of all stacks again, even when no further one fits.</param>
    public Buff? Grant(string? key, GameActorBase? source = null, string? sourceAbilityKey = null, bool refreshExisting = false)
    {
        if (_isClearing || !TryFindRow(key, out var row) || !HasRoomFor(row, refreshExisting))
            return null;

        var buff = CreateBuff();
        try
        {
            buff.Apply(row, _owner, source, sourceAbilityKey, this, _createEffect, _resolveGroup?.Invoke(row), _resolveDuration);
            if (buff.RootBuffData is null)
                return null; // its own effect has taken it off again
            _activeBuffs.Add(buff);
        }
        catch
        {
            buff.Remove();
            throw;
        }

        OnBuffAdded?.Invoke(buff);
        return buff;
    }

    /// <summary>Takes off the newest buffs of a key and tells how many.</summary>
    /// <param name="sourceAbilityKey">Only those that this ability granted; empty for all.</param>
    public int Remove(string? key, string? sourceAbilityKey = null, int maxRemoveCount = int.MaxValue)
    {
        if (maxRemoveCount < 1 || string.IsNullOrWhiteSpace(key))
            return 0;

        var removed = 0;
        using var buffs = new Snapshot(_activeBuffs);
        for (var i = buffs.Count - 1; i >= 0 && removed < maxRemoveCount; i--)
        {
            var isMeant = buffs[i].BuffKey == key
                && (string.IsNullOrWhiteSpace(sourceAbilityKey) || buffs[i].SourceAbilityKey == sourceAbilityKey);
            if (isMeant && RemoveInstance(buffs[i]))
                removed++;
        }

        return removed;
    }

    public bool RemoveInstance(Buff? buff)
    {
        if (buff is null || !_activeBuffs.Remove(buff))
            return false;

        try
        {
            OnBuffRemoved?.Invoke(buff);
        }
        finally
        {
            buff.Remove();
        }

        return true;
    }

    /// <summary>Lets time pass, newest buff first.</summary>
    public void Tick(float deltaTime)
    {
        if (_isTicking || _activeBuffs.Count == 0)
            return;

        _isTicking = true;
        try
        {
            using var buffs = new Snapshot(_activeBuffs);
            for (var i = buffs.Count - 1; i >= 0; i--)
            {
                if (_activeBuffs.Contains(buffs[i]) && buffs[i].Tick(deltaTime))
                    RemoveInstance(buffs[i]);
            }
        }
        finally
        {
            _isTicking = false;
        }
    }

    public void Clear()
    {
        if (_isClearing)
            return;

        _isClearing = true;
        try
        {
            using var buffs = new Snapshot(_activeBuffs);
            for (var i = buffs.Count - 1; i >= 0; i--)
                RemoveInstance(buffs[i]);
        }
        finally
        {
            _isClearing = false;
        }
    }

    public bool HasBuff(string? key) => CountStacks(key) > 0;

    public int CountStacks(string? key, Buff? except = null)
    {
        if (string.IsNullOrWhiteSpace(key))
            return 0;

        var count = 0;
        foreach (var buff in _activeBuffs)
        {
            if (buff != except && buff.BuffKey == key)
                count++;
        }

        return count;
    }

    private bool TryFindRow(string? key, [NotNullWhen(true)] out BuffData? row)
    {
        row = null;
        if (_owner.CombatUnit is null || string.IsNullOrWhiteSpace(key))
        {
            Log.Warning("GrantBuff requires a CombatUnit and a BuffData key.", _owner);
            return false;
        }

        row = _resolveData(key);
        if (row is null)
            Log.Warning($"Could not load BuffData: {key}", _owner);
        return row is not null;
    }

    private bool HasRoomFor(BuffData row, bool refreshExisting)
    {
        if (refreshExisting)
        {
            using var buffs = new Snapshot(_activeBuffs);
            for (var i = 0; i < buffs.Count; i++)
            {
                if (buffs[i].BuffKey == row.Key)
                    buffs[i].ResetDuration();
            }
        }

        return row.MaxStacks == 0 || CountStacks(row.Key) < row.MaxStacks;
    }

    /// <summary>A copy of the list in a rented array, to walk while listeners grant and remove buffs.</summary>
    private readonly ref struct Snapshot : IDisposable
    {
        private readonly Buff[] _buffs;

        public int Count { get; }
        public Buff this[int index] => _buffs[index];

        public Snapshot(List<Buff> buffs)
        {
            Count = buffs.Count;
            _buffs = ArrayPool<Buff>.Shared.Rent(Count);
            buffs.CopyTo(_buffs);
        }

        public void Dispose() => ArrayPool<Buff>.Shared.Return(_buffs, clearArray: true);
    }
}
