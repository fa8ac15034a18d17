namespace QV.Abilities;

/// <summary>The effects that the framework knows by name.</summary>
public enum AbilityEffectType
{
    LaunchBullet = 0,
    GrantBuff = 1,
}
