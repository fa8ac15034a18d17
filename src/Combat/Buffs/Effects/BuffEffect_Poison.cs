namespace QV.Buffs.Effects;

/// <summary>Takes a share of the receiver's health at each interval within the buff's time.</summary>
public sealed class BuffEffect_Poison : BuffEffect
{
    /// <summary>Without it the last dose of a whole number of intervals could be lost to rounding.</summary>
    private const double Tolerance = 0.0001;

    private double _tickTimer;

    public override void Tick(Buff buff, float deltaTime)
    {
        if (!buff.CanProcessRuntimeEffect())
            return;

        var interval = buff.RootBuffData!.GetTickIntervalSeconds(1f);
        _tickTimer += buff.HasDuration ? MathF.Min(deltaTime, MathF.Max(buff.RemainingDuration, 0f)) : deltaTime;
        while (_tickTimer + Tolerance >= interval && buff.CanProcessRuntimeEffect())
        {
            _tickTimer = Math.Max(0.0, _tickTimer - interval);
            buff.DealHealthPercentDamage();
        }
    }
}
