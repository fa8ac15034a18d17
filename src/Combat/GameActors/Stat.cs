namespace QV.GameActors;

/// <summary>One number of a fighter: a base value and all that changes it.</summary>
public sealed class Stat(string tag, float defaultValue)
{
    private readonly List<StatModifier> _multipliers = [];
    private readonly List<StatModifier> _additives = [];
    private readonly List<StatModifier> _percentIncreases = [];
    private float _baseValue = defaultValue;
    private string? _guid;

    /// <summary>After every change of the base value or of the modifiers.</summary>
    public event Action? OnValueChanged;

    public string Tag => tag;

    /// <summary>Tells this stat from all others in logs and tools.</summary>
    public string Guid => _guid ??= System.Guid.NewGuid().ToString();

    public float GetBaseValue() => _baseValue;

    public Stat SetBaseValue(float value)
    {
        _baseValue = value;
        OnValueChanged?.Invoke();
        return this;
    }

    /// <summary>The sum stays within the bounds. The lower one wins where they cross.</summary>
    public Stat AddToBaseValue(float value, float max, float min) =>
        SetBaseValue(MathF.Max(MathF.Min(_baseValue + value, max), min));

    /// <summary>Computed afresh, in 32-bit floats and in this order: 100 +10 % reads 110, never 111.</summary>
    public float GetFinalValueFloat()
    {
        var added = 0f;
        foreach (var modifier in _additives)
            added += modifier.GetValue();

        var factor = 1f;
        foreach (var modifier in _multipliers)
            factor *= modifier.GetValue() / 100f;

        var percent = 100f;
        foreach (var modifier in _percentIncreases)
            percent += modifier.GetValue();

        return percent / 100f * (factor * (added + _baseValue));
    }

    /// <summary>The next whole number up: 10.2 reads as 11.</summary>
    public int GetFinalValueInt() => (int)MathF.Ceiling(GetFinalValueFloat());

    public int GetFinalValue() => GetFinalValueInt();

    public void AddModifier(StatModifier modifier)
    {
        if (ListOf(modifier.CalculationType) is { } list && !list.Contains(modifier))
            list.Add(modifier);
        OnValueChanged?.Invoke();
    }

    public void RemoveModifier(StatModifier modifier)
    {
        _multipliers.Remove(modifier);
        _additives.Remove(modifier);
        _percentIncreases.Remove(modifier);
        OnValueChanged?.Invoke();
    }

    public void RemoveAllModifiers()
    {
        _additives.Clear();
        _multipliers.Clear();
        _percentIncreases.Clear();
        OnValueChanged?.Invoke();
    }

    public List<StatModifier> GetAllModifiers() => [.. _multipliers, .. _additives, .. _percentIncreases];

    /// <summary>Tells all listeners, for instance because a modifier has another value.</summary>
    public void RefreshValue() => OnValueChanged?.Invoke();

    public Stat Register(Action action)
    {
        OnValueChanged += action;
        return this;
    }

    public Stat UnRegister(Action action)
    {
        OnValueChanged -= action;
        return this;
    }

    public void ClearEvent() => OnValueChanged = null;

    private List<StatModifier>? ListOf(CalculationType type) => type switch
    {
        CalculationType.Additive => _additives,
        CalculationType.Multiply => _multipliers,
        CalculationType.PercentIncrease => _percentIncreases,
        _ => null,
    };
}
