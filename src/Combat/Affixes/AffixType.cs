/*
 * Numbers are explicit, and 0 is a real kind: a default value means EquippedSkillOverride.
 */
namespace QV.Affixes;

/// <summary>What an affix gives.</summary>
public enum AffixType
{
    EquippedSkillOverride = 0,
    SkillGrant = 1,
    EquippedSkillBulletLauncherDataOverride = 2,
    StatGrant = 3,
    AbilityGrant = 4,
    AbilityOverride = 5,
    BuffGrant = 6,
}
