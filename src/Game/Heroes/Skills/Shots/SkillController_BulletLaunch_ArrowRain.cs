namespace Velmoor.Game.Heroes.Skills.Shots;

/// <summary>Arrows fall on one spot. Its launcher makes the rain.</summary>
public sealed class SkillController_BulletLaunch_ArrowRain : SkillController_BulletLaunch_StylizedAnimationBase;
