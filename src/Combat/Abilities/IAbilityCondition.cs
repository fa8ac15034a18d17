namespace QV.Abilities;

public interface IAbilityCondition<in TContext>
{
    /// <summary>How many times the effects may run now. 0 or less: the condition does not hold.</summary>
    int Consume(TContext context);
}
