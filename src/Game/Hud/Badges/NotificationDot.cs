using Velmoor.Engine.Ui;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Lets a badge swell and shrink.</summary>
public sealed class NotificationDot : Component
{
    public Vector3 MinScale { get; set; } = Vector3.One;
    public Vector3 MaxScale { get; set; } = new(1.2f);

    /// <summary>From the smallest to the largest.</summary>
    public float AnimationDuration { get; set; } = 1f;

    protected override void OnFrameUpdate()
    {
        var share = Backdrop.Dims(this) ? 0f : 1f - MathF.Abs(Time.UnscaledNow / AnimationDuration % 2f - 1f);
        Transform.LocalScale = Vector3.Lerp(MinScale, MaxScale, share);
    }
}
