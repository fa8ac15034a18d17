/*
 * Adds up the distance moved between ticks and deals one dose of damage for each full step of it.
 */
namespace QV.Buffs.Effects;

/// <summary>Takes a share of the receiver's health for every stretch it moves. Standing still costs nothing.</summary>
public sealed class BuffEffect_Bleed : BuffEffect
{
    private Vector3 _lastPosition;
    private float _movedDistance;

    public override void OnApply(Buff buff)
    {
        if (!buff.Receiver.Exists())
            return;
        // Otherwise the first tick would count the way from the origin.
        _lastPosition = buff.Receiver.Transform.Position;
        _movedDistance = 0f;
    }

    public override void Tick(Buff buff, float deltaTime)
    {
        if (!buff.CanProcessRuntimeEffect())
            return;

        var position = buff.Receiver!.Transform.Position;
        _movedDistance += Vector3.Distance(_lastPosition, position);
        _lastPosition = position;
        // The lower bound lets the loop end even when the row says 0 or less.
        var step = MathF.Max(buff.RootBuffData!.GetSecondaryValue(1f), 0.01f);
        // With step 2, a distance of 5 deals two doses and keeps 1. A dose can kill the receiver,
        // hence the repeated check.
        while (_movedDistance >= step && buff.CanProcessRuntimeEffect())
        {
            _movedDistance -= step;
            buff.DealHealthPercentDamage();
        }
    }
}
