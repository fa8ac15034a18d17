using QV.StylizedAnimation;
using Velmoor.Engine.Animation;

namespace Velmoor.Game.Actors.Foes;

/// <summary>Fits clips to warnings. Every attack clip has wound up shortly before its middle, and lands there.</summary>
internal static class ActionTiming
{
    public const float Strike = 0.5f;
    public const float SecondsBetweenWaves = 0.3f;

    private const float ClipSeconds = 0.8f;
    private const float WoundUp = 0.38f;
    private const float SwungThrough = 0.58f;
    private const float ThrowSeconds = 0.5f;

    // The shares of a jump's warning for going up and for hanging; the rest is the fall.
    private const float TakeOff = 0.35f;
    private const float Hold = 0.45f;
    private const float Touchdown = 0.25f; // of the landing's clip

    public static IEnumerable<AddedState> StatesOf(string name, FoeAction action) => action.Kind switch
    {
        FoeActionKind.Jump =>
        [
            new(name, "Leap/Up", action.Warning * TakeOff, Then: name + "Hold"),
            new(name + "Hold", "Leap/Hold", action.Warning * Hold, Then: name + "Landing"),
            new(name + "Landing", "Leap/Down", action.Warning * (1f - TakeOff - Hold) / Touchdown),
        ],
        FoeActionKind.Show => [new(name, action.Move ?? "Call", action.Warning / Strike)],
        _ => [new(name, action.Move ?? action.Kind.ToString(), ClipSeconds)],
    };

    /// <summary>The wind-up is slowed until it fills the warning; the blow itself stays quick. The foe aims only at the start.</summary>
    /// <param name="holdSeconds">For how long it stays in the pose of the blow.</param>
    public static StylizedAnimationInfo WindUp(string state, FoeAction action, float holdSeconds = 0f)
    {
        var seconds = (action.Kind == FoeActionKind.Lob ? ThrowSeconds : action.Warning) - (Strike - WoundUp) * ClipSeconds;
        return new StylizedAnimationInfo
        {
            StateName = state,
            AnticipationPoint = 0f,
            AnticipationDuration = seconds,
            SlowAmount = WoundUp * ClipSeconds / seconds,
            ActionPoint = Strike,
            FollowThroughPoint = SwungThrough,
            FollowThroughDuration = holdSeconds,
            EndPoint = action.Waves > 1 ? 1f : 0.85f,
            RotationPeriod = new Vector2(0f, 0.01f),
            Warning = action.Warning,
        };
    }

    public static StylizedAnimationInfo Unslowed(string state, float actionPoint = Strike, bool turns = true) => new()
    {
        StateName = state,
        AnticipationDuration = 0f,
        FollowThroughDuration = 0f,
        ActionPoint = actionPoint,
        RotationPeriod = new Vector2(0f, turns ? 0.01f : 0f),
    };

    public static StylizedAnimationInfo Landing(string state) => Unslowed(state, Touchdown, turns: false);

    /// <summary>So fast that the longest jump is over its spot when the fall begins.</summary>
    public static float JumpSpeed(FoeAction action) => action.Length / (action.Warning * (TakeOff + Hold));
}
