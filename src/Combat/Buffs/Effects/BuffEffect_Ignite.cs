/*
 * Collects time and deals damage per full interval, scaled by a stat of the buff's source.
 */
namespace QV.Buffs.Effects;

/// <summary>Burns at each interval, the hotter the stronger the one who lit it.</summary>
public sealed class BuffEffect_Ignite : BuffEffect
{
    private float _tickTimer;

    public override void Tick(Buff buff, float deltaTime)
    {
        if (!buff.CanProcessRuntimeEffect())
            return;

        var interval = buff.RootBuffData!.GetTickIntervalSeconds(1f);
        _tickTimer += deltaTime;
        // With an interval of 0.5, a tick of 1.2 seconds burns twice and carries 0.2 over.
        while (_tickTimer >= interval && buff.CanProcessRuntimeEffect())
        {
            _tickTimer -= interval;
            var row = buff.RootBuffData!;
            var tag = string.IsNullOrWhiteSpace(row.ScalingStatTag) ? "DamageBoostFire" : row.ScalingStatTag;
            // Tick value 0.5 and stat 5 give 2.5, dealt as 3; a stat of 0 still deals 1.
            buff.DealDamage(row.GetTickValue(1f) * buff.ResolveSourceStatValue(tag));
        }
    }
}
