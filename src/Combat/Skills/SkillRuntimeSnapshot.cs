namespace QV.Skills;

/// <summary>What a skill has left, to be kept while its owner is made anew.</summary>
public readonly record struct SkillRuntimeSnapshot(
    bool IsCasting, float CastRemaining, float CooldownRemaining, int Charges, bool ChargesInitialized);
