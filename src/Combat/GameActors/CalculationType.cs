namespace QV.GameActors;

/// <summary>How a modifier changes a stat.</summary>
public enum CalculationType
{
    /// <summary>Adds to the base value.</summary>
    Additive = 0,

    /// <summary>Multiplies by value / 100.</summary>
    Multiply = 1,

    /// <summary>Adds percentage points to one common percentage, which starts at 100.</summary>
    PercentIncrease = 2,
}
