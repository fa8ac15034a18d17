using QV.Buffs.Effects;
using QV.GameActors;

namespace QV.Buffs;

/// <summary>
/// One applied buff: its stat modifiers, its effect and its timer. It lives in a container or, without one, with
/// whoever applied it, who then ticks and removes it. A removed one can be applied again.
/// </summary>
public sealed class Buff
{
    private readonly List<StatModifier> _modifiers = []; // the first _modifierCount are in use; the rest wait for the next Apply
    private int _modifierCount;
    private IReadOnlyList<BuffData?> _dataGroup = [];
    private BuffEffect? _runtimeEffect;
    private BuffContainer? _container;
    private Func<Buff, BuffData, float>? _resolveDuration;
    private bool _isRemoving;

    /// <summary>After every reset, change and countdown of its time or values.</summary>
    public event Action<Buff>? OnBuffRefreshed;

    public event Action<Buff>? OnBuffRemoved;

    public string BuffKey { get; private set; } = "";

    /// <summary>The ability that granted it, or empty.</summary>
    public string SourceAbilityKey { get; private set; } = "";

    /// <summary>Null once the buff is removed.</summary>
    public BuffData? RootBuffData { get; private set; }

    public GameActorBase? Receiver { get; private set; }
    public GameActorBase? SourceActor { get; private set; }
    public float RemainingDuration { get; private set; }
    public bool HasDuration { get; private set; }
    public int MaxStacks => RootBuffData?.MaxStacks ?? 0;

    public int CurrentStacks
    {
        get
        {
            if ((_runtimeEffect as IBuffStackCountProvider)?.GetStackCount(this) is { } stacks)
                return Math.Max(stacks, 0);
            return _container?.CountStacks(BuffKey) ?? (RootBuffData is null ? 0 : 1);
        }
    }

    public void Apply(
        BuffData rootBuffData,
        GameActorBase receiver,
        GameActorBase? sourceActor,
        string? sourceAbilityKey = null,
        BuffContainer? container = null,
        Func<BuffData, BuffEffect?>? createEffect = null,
        IReadOnlyList<BuffData?>? group = null,
        Func<Buff, BuffData, float>? resolveDuration = null)
    {
        _container = container;
        _resolveDuration = resolveDuration;
        RootBuffData = rootBuffData;
        Receiver = receiver;
        SourceActor = sourceActor;
        BuffKey = rootBuffData.Key;
        SourceAbilityKey = sourceAbilityKey ?? "";
        _dataGroup = group ?? rootBuffData.GetBuffGroup();
        if (_dataGroup.Count == 0)
            _dataGroup = [rootBuffData];

        for (var i = 0; i < _dataGroup.Count; i++)
        {
            if (_dataGroup[i] is not { } row || string.IsNullOrWhiteSpace(row.StatTag))
                continue;
            if (_modifierCount == _modifiers.Count)
                _modifiers.Add(new StatModifier());
            var modifier = _modifiers[_modifierCount++];
            modifier.DebugName = SourceAbilityKey.Length == 0 ? row.Key : $"{SourceAbilityKey}_{row.Key}";
            Attach(modifier, row);
        }

        _runtimeEffect = createEffect?.Invoke(rootBuffData) ?? BuiltInEffects.Create(rootBuffData.GetRuntimeEffectType());
        _runtimeEffect?.OnApply(this);
        ResetDuration();
    }

    /// <summary>Starts the time again: the longest that any row of the group asks for.</summary>
    public void ResetDuration()
    {
        var duration = 0f;
        if (RootBuffData is not null)
        {
            for (var i = 0; i < _dataGroup.Count; i++)
            {
                if (_dataGroup[i] is { } row)
                    duration = MathF.Max(duration, _resolveDuration?.Invoke(this, row) ?? row.GetDuration());
            }
        }

        RemainingDuration = duration;
        HasDuration = duration > 0f;
        Refresh();
    }

    /// <summary>For a buff that has run for a while on somebody else.</summary>
    public void SetRemainingDuration(float seconds)
    {
        RemainingDuration = seconds;
        Refresh();
    }

    /// <summary>For whoever hands a removed buff to another grant.</summary>
    public void ForgetListeners() => (OnBuffRefreshed, OnBuffRemoved) = (null, null);

    /// <summary>Tells all listeners, without changing anything.</summary>
    public void Refresh() => OnBuffRefreshed?.Invoke(this);

    /// <summary>True when its time has run out; taking it off is up to the caller.</summary>
    public bool Tick(float deltaTime)
    {
        if (RootBuffData is null || _isRemoving)
            return false;

        _runtimeEffect?.Tick(this, deltaTime);
        if (RootBuffData is null || !HasDuration)
            return false;

        RemainingDuration -= deltaTime;
        Refresh();
        return RemainingDuration <= 0f;
    }

    /// <summary>Ends the buff. A failing listener or effect surfaces only when all is taken off.</summary>
    public void Remove()
    {
        if (RootBuffData is null || _isRemoving)
            return;

        _isRemoving = true;
        try
        {
            OnBuffRemoved?.Invoke(this);
        }
        finally
        {
            try
            {
                _runtimeEffect?.OnRemove(this);
            }
            finally
            {
                DetachModifiers();
            }
        }
    }

    /// <summary>
    /// Points a running buff at other rows of the same layout, such as those of its next level. It keeps its time and
    /// effect. False when the buff is gone.
    /// </summary>
    public bool RebindValues(BuffData definition, IReadOnlyList<BuffData?> group, GameActorBase? source)
    {
        if (RootBuffData is null || _isRemoving)
            return false;
        if (definition is null || group is null || group.Count == 0 || group.Count != _dataGroup.Count
            || group[0] != definition || definition.Key != BuffKey)
            throw new ArgumentException("Buff rebinding requires the same definition group identity.");
        for (var i = 0; i < group.Count; i++)
        {
            if (!HaveSameLayout(_dataGroup[i], group[i]))
                throw new ArgumentException("Buff value rebinding cannot change its effect/stat layout.");
        }

        RootBuffData = definition;
        _dataGroup = group;
        SourceActor = source;
        for (int i = 0, next = 0; i < group.Count; i++)
        {
            if (string.IsNullOrWhiteSpace(group[i]!.StatTag))
                continue;
            Attach(_modifiers[next++], group[i]!);
            if (RootBuffData is null)
                return false; // a listener of the stat took the buff off
        }

        Refresh();
        return RootBuffData is not null;
    }

    /// <summary>The time left as players read it.</summary>
    public string GetRemainingDuration()
    {
        var seconds = MathF.Max(RemainingDuration, 0f);
        return seconds >= 1f ? $"{seconds:0}" : PlayerCulture.Write($"{seconds:0.0}");
    }

    /// <summary>For effects: the receiver is there and alive.</summary>
    public bool CanProcessRuntimeEffect() => RootBuffData is not null && Receiver.Exists() && !Receiver.IsDead;

    public void ApplyRuntimeDamage(int damage)
    {
        if (damage > 0 && Receiver.Exists())
            Receiver.ApplyEffectDamage(damage, SourceActor, this);
    }

    /// <summary>A stat of whoever caused the buff, together with the same stat of the actor it works for.</summary>
    public int ResolveSourceStatValue(string? statTag)
    {
        if (!SourceActor.Exists() || string.IsNullOrWhiteSpace(statTag))
            return 0;

        var value = FinalValue(SourceActor, statTag);
        if (SourceActor.RuntimeOwner is { } owner && owner.Exists() && owner != SourceActor)
            value += FinalValue(owner, statTag);
        return value;
    }

    /// <summary>Whether the receiver carries another buff of this key.</summary>
    public bool HasSiblingBuff(string buffKey) => _container?.CountStacks(buffKey, except: this) > 0;

    private static int FinalValue(GameActorBase actor, string statTag) =>
        actor.CombatUnit?.GetStatByTag(statTag).GetFinalValueInt() ?? 0;

    private static bool HaveSameLayout(BuffData? old, BuffData? other) =>
        old is not null && other is not null
        && old.ID == other.ID
        && old.Key == other.Key
        && old.StatTag == other.StatTag
        && old.GetCalculationType() == other.GetCalculationType()
        && old.GetRuntimeEffectType() == other.GetRuntimeEffectType()
        && old.MaxStacks == other.MaxStacks;

    private void Attach(StatModifier modifier, BuffData row) =>
        modifier.AttachToCombatUnit(Receiver!.CombatUnit, row.StatTag, row.GetStatValue(), row.GetCalculationType());

    /// <summary>A failing listener of one stat must not leave the others changed.</summary>
    private void DetachModifiers(int modifier = 0)
    {
        if (modifier >= _modifierCount)
        {
            ClearState();
            return;
        }

        try
        {
            _modifiers[modifier].RemoveFromCombatUnit();
        }
        finally
        {
            DetachModifiers(modifier + 1);
        }
    }

    private void ClearState()
    {
        foreach (var modifier in _modifiers)
            modifier.AttachToCombatUnit(null, "", 0f, CalculationType.Additive); // as good as new
        _modifierCount = 0;
        _runtimeEffect = null;
        _container = null;
        _dataGroup = [];
        _resolveDuration = null;
        BuffKey = "";
        SourceAbilityKey = "";
        RootBuffData = null;
        Receiver = null;
        SourceActor = null;
        RemainingDuration = 0f;
        HasDuration = false;
        _isRemoving = false;
    }
}
