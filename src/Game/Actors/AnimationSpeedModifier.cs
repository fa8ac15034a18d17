namespace Velmoor.Game.Actors;

/// <summary>Speeds a character's body up or slows it down. Whoever adds one keeps it, to take it off again.</summary>
public sealed class AnimationSpeedModifier
{
    /// <summary>Percent: 100 changes nothing.</summary>
    public float value { get; set; } = 100f;
}
