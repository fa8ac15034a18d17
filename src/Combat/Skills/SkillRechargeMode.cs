namespace QV.Skills;

/// <summary>What the end of a skill's timer gives back.</summary>
public enum SkillRechargeMode
{
    /// <summary>Nothing: a plain cooldown.</summary>
    TimerOnly = 0,

    RefillAll = 1,

    /// <summary>One charge; the timer starts again while charges are missing.</summary>
    OneAtATime = 2,
}
