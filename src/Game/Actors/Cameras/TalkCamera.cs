using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Windows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Missions.Tutorial.Dialogue;

namespace Velmoor.Game.Actors.Cameras;

/// <summary>
/// Shows who talks. It moves the picture, as little as it must, so that the hero and whoever speaks stand above the paper, and clears
/// the smoke in which he got off his mount or struck his last blow.
/// </summary>
public sealed class TalkCamera : Component
{
    private const float LagSeconds = 0.15f;
    private const float Top = 0.9f; // of the picture's height, below what the HUD shows there
    private const float TopOnTheLeft = 0.75f; // where the mission hangs
    private const float Left = 3f; // metres from the hero
    private const float Foot = 0.03f; // above the paper
    private const float Side = 0.84f; // of its half width

    private string _speakerTerm = "";
    private Model? _speaker;

    public required Camera Camera { get; init; }
    public required FollowCamera Follower { get; init; }

    protected override void OnFrameUpdate()
    {
        var wanted = Vector3.Zero;
        if (Scene.InPlay<TutorialPanel>() is [var panel, ..] && PartyManager.Instance?.LeaderHeroPlayer is { } hero)
        {
            wanted = FindShift(panel, hero);
            ClearSmoke();
        }
        else
        {
            (_speakerTerm, _speaker) = ("", null);
        }

        var shift = Vector3.Lerp(wanted, Follower.Shift, MathF.Exp(-Time.UnscaledDelta / LagSeconds)); // the game stands still
        Follower.Shift = Vector3.Distance(shift, wanted) < 0.01f ? wanted : shift;
    }

    private static void ClearSmoke()
    {
        var smoke = Scene.InPlay<ParticleSystem>();
        for (var i = 0; i < smoke.Count; i++)
            smoke[i].Settle(Time.UnscaledDelta - Time.Delta);
    }

    private Vector3 FindShift(TutorialPanel panel, HeroPlayer hero)
    {
        if (_speakerTerm != panel.SpeakerTerm)
        {
            _speakerTerm = panel.SpeakerTerm;
            _speaker = Speaker.FindBody(_speakerTerm) ?? _speaker; // he stays while the hero answers
        }

        Span<Vector3> points = stackalloc Vector3[4];
        var place = hero.Transform.Position;
        (points[0], points[1]) = (place, place + Vector3.UnitY * 2.5f); // with his bar
        (points[2], points[3]) = (points[0], points[1]);
        if (_speaker.OrNull() is { } speaker)
            (points[2], points[3]) = (speaker.Transform.Position, speaker.Transform.Position + Vector3.UnitY * speaker.Plan.Height);

        var turn = Camera.Transform.Rotation;
        var eye = Camera.Transform.Position - Follower.Shift;
        foreach (ref var point in points)
            point = Vector3.Transform(point - eye, Quaternion.Conjugate(turn));

        var slope = MathF.Tan(Camera.FieldOfView * 0.5f * Angle.ToRadians);
        var side = slope * Camera.Aspect * Side;
        var across = Room.For(points, Vector3.UnitX, -side, side);
        var top = points[2].X < points[0].X - Left ? TopOnTheLeft : Top;
        var upright = Room.For(points, Vector3.UnitY, slope * (2f * (panel.TopOfPaper + Foot) - 1f), slope * (2f * top - 1f));
        var back = MathF.Min(0f, MathF.Min(across.Step, upright.Step));
        return Vector3.Transform(new Vector3(across.ShiftAt(back), upright.ShiftAt(back), back), turn);
    }

    /// <summary>How far the camera may move along one axis of its picture so that all points lie between two slopes.</summary>
    private readonly record struct Room(float Low, float High, float Least, float Most)
    {
        /// <summary>How far forward it may go at most; below 0 it must step back.</summary>
        public float Step => (Most - Least) / (High - Low);

        public static Room For(ReadOnlySpan<Vector3> points, Vector3 axis, float low, float high)
        {
            var (least, most) = (float.NegativeInfinity, float.PositiveInfinity);
            foreach (var point in points)
            {
                var along = Vector3.Dot(point, axis);
                (least, most) = (MathF.Max(least, along - high * point.Z), MathF.Min(most, along - low * point.Z));
            }

            return new Room(low, high, least, most);
        }

        public float ShiftAt(float step)
        {
            var (least, most) = (Least + High * step, Most + Low * step);
            return least > most ? (least + most) * 0.5f : Math.Clamp(0f, least, most);
        }
    }
}
