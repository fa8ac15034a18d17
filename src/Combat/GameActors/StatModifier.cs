namespace QV.GameActors;

/// <summary>One change to one stat. Whoever makes it takes it off again.</summary>
public sealed class StatModifier
{
    private CombatUnit? _combatUnit;
    private float _value;
    private bool _isAttached;

    public event Action? OnValueChanged;

    /// <summary>Who made it. Only the debugger shows it.</summary>
    public string DebugName { get; set; } = "";

    public string StatTag { get; private set; } = "";
    public CalculationType CalculationType { get; private set; }

    private bool IsBound => _combatUnit is not null && StatTag.Length > 0;

    public float GetValue() => _value;

    /// <summary>Binds it to a stat, moves it to another, or gives it another value where it is.</summary>
    public void AttachToCombatUnit(CombatUnit? combatUnit, string? statTag, float newValue, CalculationType calcType)
    {
        statTag ??= "";
        if (combatUnit != _combatUnit || statTag != StatTag || calcType != CalculationType)
            RemoveFromCombatUnit();

        _combatUnit = combatUnit;
        StatTag = statTag;
        CalculationType = calcType;
        if (!_isAttached && IsBound)
        {
            _isAttached = true; // before the event: a listener may take it off again
            _combatUnit!.GetStatByTag(StatTag).AddModifier(this); // listeners still read the old value here
        }

        _value = newValue;
        OnValueChanged?.Invoke();
        if (IsBound)
            _combatUnit!.GetStatByTag(StatTag).RefreshValue();
    }

    /// <summary>It stays bound: attaching it again in the same way brings it back.</summary>
    public void RemoveFromCombatUnit()
    {
        var wasAttached = _isAttached;
        _isAttached = false;
        if (wasAttached && IsBound)
            _combatUnit!.GetStatByTag(StatTag).RemoveModifier(this);
    }
}
