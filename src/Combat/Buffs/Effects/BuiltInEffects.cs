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

    /// <summary>Rounded up, and at least 1.</summary>
    public static void DealDamage(this Buff buff, float damage) => buff.ApplyRuntimeDamage(Math.Max((int)MathF.Ceiling(damage), 1));

    /// <summary>The row's tick value in percent of the receiver's maximum health; 1 % when it has none.</summary>
    public static void DealHealthPercentDamage(this Buff buff)
    {
        var share = BuffData.TryParseFloat(buff.RootBuffData!.TickValue, out var percent) ? percent / 100f : 0.01f;
        buff.DealDamage(share * buff.Receiver!.GetMaxHealth());
    }
}
