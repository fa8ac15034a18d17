namespace QV.Buffs.Effects;

/// <summary>Stuns the receiver until its last stun is gone.</summary>
public sealed class BuffEffect_Stun : BuffEffect
{
    public override void OnApply(Buff buff) => buff.Receiver.OrNull()?.SetToStun();

    public override void OnRemove(Buff buff)
    {
        if (!buff.HasSiblingBuff("Stun"))
            buff.Receiver.OrNull()?.ClearStun();
    }
}
