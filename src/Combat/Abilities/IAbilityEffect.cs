namespace QV.Abilities;

public interface IAbilityEffect<in TContext>
{
    /// <summary>Whether it has a state that lasts as long as the conditions hold.</summary>
    bool IsStateful { get; }

    void Execute(TContext context);
    void EnterState(TContext context);
    void ExitState(TContext context);

    /// <summary>Drops whatever the effect still holds.</summary>
    void CleanupState();
}
