using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>A hit at one defender, whose attack row its skill names.</summary>
public sealed class SkillAttackSingleTarget : AttackSingleTarget
{
    public void ConfigureSourceKey(string key) => SourceKey = key;
}
