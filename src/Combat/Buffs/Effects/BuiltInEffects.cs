namespace QV.Buffs.Effects;

/// <summary>The effects that a row can name.</summary>
internal static class BuiltInEffects
{
    public static BuffEffect? Create(string name) => name switch
    {
        "Freeze" => new BuffEffect_Freeze(),
        "Stun" => new BuffEffect_Stun(),
        "Poison" => new BuffEffect_Poison(),
        "Ignite" => new BuffEffect_Ignite(),
        "Bleed" => new BuffEffect_Bleed(),
        _ => null,
    };

    /// <summary>Deals the next whole number up, at least 1, and tells whether the receiver can take more.</summary>
    public static void Hurt(this Buff buff, float damage) => buff.ApplyRuntimeDamage(Math.Max((int)MathF.Ceiling(damage), 1));

    /// <summary>A share of the receiver's whole health. The row gives it in percent; without a number it is one.</summary>
    public static void HurtByHealth(this Buff buff)
    {
        var share = BuffData.TryParseFloat(buff.RootBuffData!.TickValue, out var percent) ? percent / 100f : 0.01f;
        buff.Hurt(share * buff.Receiver!.GetMaxHealth());
    }
}
