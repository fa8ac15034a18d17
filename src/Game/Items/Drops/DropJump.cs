using Velmoor.Engine.Areas;

namespace Velmoor.Game.Items.Drops;

/// <summary>The arc of a drop from its source to where it lands.</summary>
internal sealed class DropJump(Vector3 launch, Vector3 landing, float height, float seconds)
{
    private readonly Vector3 _from = Slopes.Level(launch);
    private readonly Vector3 _to = Slopes.Level(landing);
    private float _progress;

    public Vector3 Landing => landing;

    /// <summary>A parabola that is so high in its middle.</summary>
    public static Vector3 Lift(float peak, float progress) => Vector3.UnitY * (4f * peak * progress * (1f - progress));

    public float Advance(float passedSeconds) => _progress = MathF.Min(1f, _progress + passedSeconds / seconds);

    public Vector3 PlaceAt(float progress) => Slopes.Raise(Vector3.Lerp(_from, _to, progress) + Lift(height, progress));
}
