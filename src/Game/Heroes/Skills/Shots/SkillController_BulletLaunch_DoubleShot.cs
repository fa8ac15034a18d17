namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>Two arrows, one after the other. Its launcher counts them.</summary>
public sealed class SkillController_BulletLaunch_DoubleShot : SkillController_BulletLaunch_StylizedAnimationBase;
