namespace Velmoor.Engine.Numbers;

/// <summary>Shapes a share of 0 to 1 outside of tweens, which have their eases.</summary>
public static class Curves
{
    /// <summary>Begins and ends gently. What lies beyond 0 or 1 counts as that end.</summary>
    public static float SmoothStep(float share)
    {
        share = Math.Clamp(share, 0f, 1f);
        return share * share * (3f - 2f * share);
    }
}
