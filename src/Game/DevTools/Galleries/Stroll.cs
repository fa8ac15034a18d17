/*
 * Moves its object along z between its first position and Metres beyond it, by the clock.
 */
using Velmoor.Engine.Timing;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Walks forward past everything and back again.</summary>
public sealed class Stroll : Component
{
    private Vector3 _start;

    public float Metres { get; set; }
    public float MetresASecond { get; set; } = 1.5f;

    protected override void OnCreated() => _start = Transform.LocalPosition;

    protected override void OnFrameUpdate()
    {
        // Without a distance the remainder below would be NaN and spoil the position.
        if (Metres <= 0f)
            return;
        var walked = Time.Now * MetresASecond % (Metres * 2f);
        // For 10 metres at 1.5 a second, time 8 gives 12 walked and min(12, 8) = 8, so it is on
        // its way back.
        Transform.LocalPosition = _start + Vector3.UnitZ * MathF.Min(walked, Metres * 2f - walked);
    }
}
