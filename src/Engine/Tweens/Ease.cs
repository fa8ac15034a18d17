namespace Velmoor.Engine.Tweens;

/// <summary>How a movement gains and loses speed. "In" begins slowly, "Out" ends slowly.</summary>
public enum Ease
{
    Linear,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InCubic,
    OutCubic,
    InExpo,
    InCirc,
    OutCirc,
    InBack,
    OutBack,
    OutElastic,

    /// <summary>There and back: ends where it began.</summary>
    OutFlash,
}

public static class Eases
{
    private const float Overshoot = 1.70158f;

    /// <summary>How far a movement is after a part of its time, both 0 to 1.</summary>
    public static float At(this Ease ease, float time) => ease switch
    {
        Ease.Linear => time,
        Ease.OutSine => MathF.Sin(time * MathF.PI / 2f),
        Ease.InOutSine => 0.5f - MathF.Cos(time * MathF.PI) / 2f,
        Ease.InQuad => time * time,
        Ease.InCubic => time * time * time,
        Ease.InExpo => time <= 0f ? 0f : MathF.Pow(2f, 10f * (time - 1f)),
        Ease.InCirc => 1f - MathF.Sqrt(MathF.Max(0f, 1f - time * time)),
        Ease.InBack => time * time * ((Overshoot + 1f) * time - Overshoot),
        Ease.OutQuad => Reversed(Ease.InQuad, time),
        Ease.OutCubic => Reversed(Ease.InCubic, time),
        Ease.OutCirc => Reversed(Ease.InCirc, time),
        Ease.OutBack => Reversed(Ease.InBack, time),
        Ease.OutElastic => time <= 0f ? 0f : time >= 1f ? 1f
            : MathF.Pow(2f, -10f * time) * MathF.Sin((time - 0.075f) * 2f * MathF.PI / 0.3f) + 1f,
        Ease.OutFlash => Reversed(Ease.InQuad, 1f - MathF.Abs(2f * time - 1f)),
    };

    private static float Reversed(Ease ease, float time) => 1f - ease.At(1f - time);
}
