/*
 * Works out place, angles and scale from the time since activation, so each activation plays it
 * from the start. When its time is up it stays tiny but is not switched off here.
 */
namespace Velmoor.Game.Heroes.Skills.Looks;

/// <summary>A thing in an effect: it pops up, falls or swings into its place, stays a moment and shrinks away.</summary>
public sealed class Apparition : Component
{
    private const float PopSeconds = 0.1f;
    private const float ShrinkSeconds = 0.18f;

    private float _startTime;

    public Vector3 From { get; init; }
    public Vector3 To { get; init; }
    public Vector3 FromAngles { get; init; }
    public Vector3 ToAngles { get; init; }
    public float ArrivesAfter { get; init; } = 0.25f;
    public float Seconds { get; init; } = 0.75f;

    protected override void OnActivated()
    {
        _startTime = Time.Now;
        // Sets the pose for age 0 at once, instead of leaving an earlier one until the next
        // update.
        OnFrameUpdate();
    }

    protected override void OnFrameUpdate()
    {
        var age = Time.Now - _startTime;
        // Cubed, so it starts slowly: at half the time it has gone an eighth of the way.
        var way = MathF.Pow(MathF.Min(age / ArrivesAfter, 1f), 3f);
        Transform.LocalPosition = Vector3.Lerp(From, To, way);
        Transform.LocalAngles = Vector3.Lerp(FromAngles, ToAngles, way);
        // The smaller of growing and shrinking counts. With 0.75 seconds it is full from 0.1 to
        // 0.57, and half size at 0.66. The lower bound keeps the scale above zero afterwards.
        Transform.LocalScale = new Vector3(Math.Clamp(MathF.Min(age / PopSeconds, (Seconds - age) / ShrinkSeconds), 0.001f, 1f));
    }
}
