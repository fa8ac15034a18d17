using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

public enum TutorialPointerMode
{
    /// <summary>Points down at the target.</summary>
    AboveTarget = 0,

    /// <summary>Comes from the middle of the screen.</summary>
    FromCenter = 1,
}

/// <summary>The hand that nods at what the player should press. Its pivot is the tip of its finger.</summary>
public sealed class TutorialPointer : UiComponent
{
    private const float MinDirectionSqrMagnitude = 0.001f;
    private const float PointerDurationSeconds = 0.8f;
    private const float Side = 190f;
    private static readonly Vector2 PointerImageTipNormalized = new(0.17f, 0.86f);

    private float _startedAt;

    public required Image PointerImage { get; set; }
    public float PointerMinDistance { get; set; } = 72f;
    public float PointerMaxDistance { get; set; } = 120f;
    public float AboveTargetMoveDistance { get; set; } = 120f;
    public float PointerButtonGap { get; set; } = 24f;

    /// <summary>0 far from the target, 1 at it, there and back for ever.</summary>
    private float Progress => 0.5f - 0.5f * MathF.Cos((Time.UnscaledNow - _startedAt) / PointerDurationSeconds * MathF.PI);

    public void Restart() => _startedAt = Time.UnscaledNow;

    /// <param name="target">Counted from the middle of the overlay.</param>
    public void PointAt(Rect target, TutorialPointerMode mode)
    {
        var hasRoomAbove = target.Center.Y + target.Size.Y / 2f + PointerButtonGap + Side < Box.Of(Object.Parent!).Height / 2f;
        var fromCenter = mode == TutorialPointerMode.FromCenter || !hasRoomAbove;
        var direction = !fromCenter ? -Vector2.UnitY
            : target.Center.LengthSquared() > MinDirectionSqrMagnitude ? target.Center.Normalized()
            : Vector2.UnitY;
        var stop = fromCenter ? DistanceToRim(target.Size, direction) : target.Size.Y / 2f + PointerButtonGap;
        var end = target.Center - direction * stop;
        var travel = fromCenter ? Math.Clamp(end.Length(), PointerMinDistance, PointerMaxDistance) : AboveTargetMoveDistance;
        Box.AnchoredPosition = end - direction * travel * (1f - Progress);

        var mirror = new Vector2(fromCenter && target.Center.X >= 0f ? -1f : 1f, 1f);
        var facing = (PointerImageTipNormalized - new Vector2(0.5f)) * mirror;
        PointerImage.Transform.LocalScale = new Vector3(mirror, 1f);
        var turn = MathF.Atan2(direction.Y, direction.X) - MathF.Atan2(facing.Y, facing.X);
        Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, turn);
    }

    /// <summary>From the middle. Beyond the rim the hand would point at the neighbour of a broad button, and within it cover the price.</summary>
    private static float DistanceToRim(Vector2 size, Vector2 direction) =>
        MathF.Min(size.X / MathF.Abs(direction.X), size.Y / MathF.Abs(direction.Y)) / 2f;

    internal static TutorialPointer Add(SceneObject parent)
    {
        var root = parent.AddChild("Pointer");
        var hand = Kit.Icon(root, "Hand", "PointingHand", Side);
        hand.Box.Pivot = PointerImageTipNormalized;
        return root.Add(new TutorialPointer { PointerImage = hand, PointerMaxDistance = 72f }).Sized(0f, 0f);
    }
}
