namespace QV.Attacks;

/// <summary>What a hit means, told by the game. <see cref="AttackPipeline"/> only fixes the order.</summary>
/// <typeparam name="TContext">One hit: who, whom, with what. Everybody gets a copy, except for the shield.</typeparam>
/// <typeparam name="TMessage">What the hit did.</typeparam>
public interface IAttackHitBindings<TContext, TMessage> where TMessage : class
{
    bool CanBegin(TContext context);

    /// <summary>Asked between the phases. False before any damage means that there was no hit.</summary>
    bool CanContinue(TContext context);

    TMessage? CreateMessage(TContext context);
    bool TryDodge(TContext context, TMessage message);
    void TakeHit(TContext context, TMessage message);
    bool TryBlock(TContext context, TMessage message);
    bool TryEvade(TContext context, TMessage message);
    bool HasShield(TContext context);

    /// <summary>The only one that may change the context for those after it.</summary>
    void TakeShieldDamage(ref TContext context, TMessage message);

    void AfterShieldDamage(TContext context, TMessage message);
    void TakeDamage(TContext context, TMessage message);
    void AfterDamage(TContext context, TMessage message);

    /// <summary>Tells the listeners of a phase. False when there was nobody to tell.</summary>
    bool Dispatch(TContext context, TMessage? message, AttackHitPhase phase);
}
