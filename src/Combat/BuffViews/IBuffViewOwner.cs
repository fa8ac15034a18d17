using QV.Buffs;

namespace QV.BuffViews;

/// <summary>Somebody whose buffs can be seen.</summary>
public interface IBuffViewOwner
{
    event Action<Buff>? OnBuffAdded;

    /// <summary>While the buff still has its row.</summary>
    event Action<Buff>? OnBuffRemoved;

    event Action? OnAboutToAttack;
    event Action? OnAboutToAttackCleared;
    event Action<bool>? OnVisibilityChanged;

    /// <summary>Oldest first.</summary>
    IReadOnlyList<Buff> ActiveBuffs { get; }

    /// <summary>A life begins.</summary>
    EventList OnGameActorInitialize { get; }

    EventList OnTakeDamage { get; }
    EventList OnDestroyed { get; }
}
