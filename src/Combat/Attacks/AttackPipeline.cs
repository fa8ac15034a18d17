namespace QV.Attacks;

/// <summary>The one order in which every hit is resolved.</summary>
public static class AttackPipeline
{
    /// <summary>What the hit did, also when it was dodged, blocked or evaded. Null when it did not happen.</summary>
    public static TMessage? Resolve<TContext, TMessage>(TContext context, IAttackHitBindings<TContext, TMessage> bindings)
        where TMessage : class
    {
        ArgumentNullException.ThrowIfNull(bindings);

        if (!bindings.CanBegin(context)
            || !Notify(context, null, AttackHitPhase.AttackerBeforeCreate, bindings)
            || !NotifyOwner(context, null, AttackHitPhase.OwnerBeforeCreate, bindings))
            return null;

        var message = bindings.CreateMessage(context);
        if (message is null)
            return null;
        if (bindings.TryDodge(context, message))
            return message;
        bindings.TakeHit(context, message);
        if (!bindings.CanContinue(context))
            return null;
        if (bindings.TryBlock(context, message))
        {
            if (bindings.CanContinue(context))
                bindings.Dispatch(context, message, AttackHitPhase.HitEvents);
            return message;
        }

        if (bindings.TryEvade(context, message))
            return message;

        return Notify(context, message, AttackHitPhase.AttackBeforeHit, bindings)
            && NotifyOwner(context, message, AttackHitPhase.OwnerBeforeHit, bindings)
            && Notify(context, message, AttackHitPhase.AttackerBeforeHit, bindings)
                ? Land(context, message, bindings)
                : null;
    }

    /// <summary>From here on the hit has happened, whoever stops it.</summary>
    private static TMessage Land<TContext, TMessage>(
        TContext context, TMessage message, IAttackHitBindings<TContext, TMessage> bindings) where TMessage : class
    {
        if (bindings.HasShield(context))
        {
            bindings.TakeShieldDamage(ref context, message);
            if (!bindings.CanContinue(context))
                return message;
            bindings.AfterShieldDamage(context, message);
        }
        else
        {
            bindings.TakeDamage(context, message);
            if (!bindings.CanContinue(context))
                return message;
            bindings.AfterDamage(context, message);
        }

        if (NotifyOwner(context, message, AttackHitPhase.OwnerAfterHit, bindings)
            && Notify(context, message, AttackHitPhase.AttackerAfterHit, bindings)
            && Notify(context, message, AttackHitPhase.SuccessfulHit, bindings)
            && Notify(context, message, AttackHitPhase.SuccessfulHitResolved, bindings))
            bindings.Dispatch(context, message, AttackHitPhase.HitEvents);
        return message;
    }

    /// <summary>Dispatches a phase. False when the hit must not go on.</summary>
    private static bool Notify<TContext, TMessage>(
        TContext context, TMessage? message, AttackHitPhase phase, IAttackHitBindings<TContext, TMessage> bindings)
        where TMessage : class
    {
        bindings.Dispatch(context, message, phase);
        return bindings.CanContinue(context);
    }

    /// <summary>The same for the attacker's owner. Where there is none, nothing can have changed and nobody is asked.</summary>
    private static bool NotifyOwner<TContext, TMessage>(
        TContext context, TMessage? message, AttackHitPhase phase, IAttackHitBindings<TContext, TMessage> bindings)
        where TMessage : class =>
        !bindings.Dispatch(context, message, phase) || bindings.CanContinue(context);
}
