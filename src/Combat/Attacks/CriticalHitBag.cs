namespace QV.Attacks;

/// <summary>
/// Draws critical hits like marbles from a bag: a chance of 25 % gives exactly one in every four hits, so luck never
/// runs out for long.
/// </summary>
public sealed class CriticalHitBag
{
    /// <summary>Chances count in tenths of a percent.</summary>
    private const int ChancePrecision = 1000;

    private int _configuredChanceUnits = -1;
    private int _remainingMarbles;
    private int _remainingCriticalMarbles;

    public bool Draw(float chancePercent)
    {
        var units = (int)MathF.Round(Math.Clamp(chancePercent, 0f, 100f) * 10f, MidpointRounding.ToEven);
        if (units is <= 0 or >= ChancePrecision)
        {
            Reset();
            return units > 0;
        }

        if (units != _configuredChanceUnits || _remainingMarbles == 0)
            Refill(units);
        var isCritical = Dice.Range(0, _remainingMarbles) < _remainingCriticalMarbles;
        _remainingMarbles--;
        if (isCritical)
            _remainingCriticalMarbles--;
        return isCritical;
    }

    public void Reset()
    {
        _configuredChanceUnits = -1;
        _remainingMarbles = 0;
        _remainingCriticalMarbles = 0;
    }

    private void Refill(int chanceUnits)
    {
        var divisor = GreatestCommonDivisor(chanceUnits, ChancePrecision);
        _configuredChanceUnits = chanceUnits;
        _remainingMarbles = ChancePrecision / divisor;
        _remainingCriticalMarbles = chanceUnits / divisor;
    }

    private static int GreatestCommonDivisor(int left, int right)
    {
        while (right != 0)
            (left, right) = (right, left % right);
        return left;
    }
}
