using Velmoor.Engine.Timing;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Turns a thing slowly, so that it is seen from all sides.</summary>
public sealed class Turntable : Component
{
    public float DegreesASecond { get; set; } = 30f;

    protected override void OnFrameUpdate() => Transform.LocalRotation *= Angle.AroundUp(DegreesASecond * Time.Delta);
}
