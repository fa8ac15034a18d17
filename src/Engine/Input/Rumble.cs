namespace Velmoor.Engine.Input;

/// <summary>Shakes the player's pad. The window passes on the strongest request of each frame.</summary>
public static class Rumble
{
    /// <summary>What has not reached the pad yet; a strength of 0 is nothing.</summary>
    [field: ThreadStatic]
    public static (float Strength, float Seconds) Pending { get; internal set; }

    /// <param name="strength">0 to 1.</param>
    public static void Play(float strength, float seconds)
    {
        if (strength > Pending.Strength)
            Pending = (strength, seconds);
    }
}
