namespace QV.Buffs.Effects;

/// <summary>Marks a buff as a freeze for those who hold the actor still.</summary>
public sealed class BuffEffect_Freeze : BuffEffect;
