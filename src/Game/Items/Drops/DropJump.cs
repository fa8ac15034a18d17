namespace Velmoor.Game.Items.Drops;

/// <summary>The arc of a drop from its source to where it lands.</summary>
internal sealed class DropJump(Vector3 launch, Vector3 landing, float height, float seconds)
{
    private float _progress;

    public Vector3 Landing => landing;

    /// <summary>A parabola that is so high in its middle.</summary>
    public static Vector3 Lift(float peak, float progress) => Vector3.UnitY * (4f * peak * progress * (1f - progress));

    public float Advance(float passedSeconds) => _progress = MathF.Min(1f, _progress + passedSeconds / seconds);

    public Vector3 PlaceAt(float progress) => Vector3.Lerp(launch, landing, progress) + Lift(height, progress);
}
