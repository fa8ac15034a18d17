namespace QV.GameActors;

/// <summary>The root component of everything that takes part in combat.</summary>
public abstract class Actor : Component
{
    public abstract void Initialize(int level);
}
