namespace Velmoor.Engine.Animation;

/// <summary>How far a layer is in one of its states, as of the last evaluation.</summary>
public readonly struct AnimatorStateInfo
{
    internal AnimatorStateInfo(AnimatorState state, float normalizedTime)
    {
        State = state;
        NormalizedTime = normalizedTime;
    }

    public string Name => State?.Name ?? "";

    /// <summary>0 at the start, 1 after one play; it goes on growing after the end and through the rounds of a loop.</summary>
    public float NormalizedTime { get; }

    public bool Loops => State is { Loops: true };

    internal AnimatorState? State { get; }

    /// <summary>By the state's own name or with the layer's in front: "Cast" or "Base Layer.Cast".</summary>
    public bool IsName(string name) => State is not null && State.IsNamed(name);
}
