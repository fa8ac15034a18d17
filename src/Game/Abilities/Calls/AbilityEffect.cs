using QV.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>One thing that an ability does. It begins nothing once the ability has ended, as an earlier effect may have made it.</summary>
internal abstract class AbilityEffect : IAbilityEffect<AbilityContext>
{
    public virtual bool IsStateful => false;

    /// <summary>The ability begins to work for its owner.</summary>
    public virtual void Bind(GameActor owner) { }

    /// <summary>Somebody else grants the ability now.</summary>
    public virtual void Rebind(GameActor source, AffixSave? save) { }

    public virtual void ExitState(AbilityContext context) { }
    public virtual void CleanupState() { }

    void IAbilityEffect<AbilityContext>.Execute(AbilityContext context)
    {
        if (!context.Ability.IsDisposed)
            Execute(context);
    }

    void IAbilityEffect<AbilityContext>.EnterState(AbilityContext context)
    {
        if (!context.Ability.IsDisposed)
            EnterState(context);
    }

    protected virtual void Execute(AbilityContext context) { }
    protected virtual void EnterState(AbilityContext context) { }
}

/// <param name="isStateful">It acts when the conditions begin to hold, not each time that they do.</param>
internal sealed class PlainEffect(Action<AbilityContext> act, bool isStateful) : AbilityEffect
{
    public override bool IsStateful => isStateful;

    protected override void EnterState(AbilityContext context) => act(context);

    protected override void Execute(AbilityContext context)
    {
        if (!isStateful)
            act(context);
    }
}

/// <summary>Tells the owner that the ability acts. One that only holds a state tells when the state begins.</summary>
internal sealed class ExecutionNotice(bool isStateful) : AbilityEffect
{
    public override bool IsStateful => isStateful;

    protected override void EnterState(AbilityContext context)
    {
        context.ExecutionNotified = true;
        context.Owner.NotifyNativeAbilityExecuted(context.Ability.Data.Key);
    }

    protected override void Execute(AbilityContext context)
    {
        if (!context.ExecutionNotified && (!isStateful || context.RepeatInitialization))
            EnterState(context);
    }
}
