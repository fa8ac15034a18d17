namespace QV.Buffs;

/// <summary>What a buff does besides changing stats. Each buff has its own.</summary>
public class BuffEffect
{
    public virtual void OnApply(Buff buff) { }

    /// <summary>Before the buff counts the same time off its duration.</summary>
    public virtual void Tick(Buff buff, float deltaTime) { }

    public virtual void OnRemove(Buff buff) { }
}

/// <summary>An effect that knows better than its container how many stacks a buff has.</summary>
public interface IBuffStackCountProvider
{
    /// <summary>Null leaves the answer to the container.</summary>
    int? GetStackCount(Buff buff);
}
