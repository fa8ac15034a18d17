namespace QV.Attacks;

/// <summary>The moments of one hit at which others are told.</summary>
public enum AttackHitPhase
{
    AttackerBeforeCreate = 0,
    OwnerBeforeCreate = 1,

    /// <summary>From here on it is neither dodged nor blocked nor evaded.</summary>
    AttackBeforeHit = 2,

    OwnerBeforeHit = 3,
    AttackerBeforeHit = 4,
    OwnerAfterHit = 5,
    AttackerAfterHit = 6,
    SuccessfulHit = 7,
    SuccessfulHitResolved = 8,

    /// <summary>The attack's own events, last of all. Also after a block.</summary>
    HitEvents = 9,
}
