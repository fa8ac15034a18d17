namespace QV.NormalizedTimeEvents;

/// <summary>Something that a point of an animation sets off, such as a shot.</summary>
public interface INormalizedTimeAction
{
    void Execute();
}
