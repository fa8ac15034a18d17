using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Windows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Tutorial.Dialogue;

namespace Velmoor.Game.Actors.Cameras;

/// <summary>
/// Frames a talk: the hero, his boss, all who speak and what they speak of, near and above the paper. It goes there once and stays until the last
/// line. It also clears the smoke in which he got off his mount or struck his last blow.
/// </summary>
public sealed class TalkCamera : Component
{
    private const float LagSeconds = 0.12f;
    private const float Top = 0.94f; // of the picture's height
    private const float Foot = 0.04f; // above the paper, for the buttons on its edge
    private const float Side = 0.94f; // of its half width
    private const float Nearest = 0.6f; // of the usual distance
    private const float Breadth = 0.6f; // of their height, free on both sides of everybody
    private const float Headroom = 0.8f;
    private const float Sight = 20f;
    private const float HeightOfHero = 1.7f;
    private const float HeightOfThing = 3f;
    private const float Low = 0.7f; // where they stand in the room that is left: 0.5 is the middle

    private readonly List<(Transform Place, float Height)> _subjects = [];
    private (IReadOnlyList<TutorialDialogueLine> Lines, Vector2 Window)? _talk;
    private float _paper;

    public required Camera Camera { get; init; }
    public required FollowCamera Follower { get; init; }

    protected override void OnFrameUpdate()
    {
        var wanted = Vector3.Zero;
        if (Scene.InPlay<TutorialPanel>() is [var panel, ..] && PartyManager.Instance?.LeaderHeroPlayer is { } hero)
        {
            var talk = (panel.Lines, new Vector2(Screen.Width, Screen.Height));
            if (talk != _talk)
            {
                _talk = talk;
                _paper = panel.MeasureTop();
                FindSubjects(panel.Lines, hero);
            }

            wanted = FindShift(hero);
            ClearSmoke();
        }
        else
        {
            _talk = null;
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

    private void FindSubjects(IReadOnlyList<TutorialDialogueLine> talk, HeroPlayer hero)
    {
        _subjects.Clear();
        foreach (var line in talk)
        {
            if (Speaker.FindBody(line.SpeakerNameTerm) is { } speaker)
                _subjects.Add((speaker.Transform, speaker.Plan.Height));
            if (line.About.Length > 0 && LevelManager.Instance?.ClonedArea.OrNull()?.Object.FindChild("Things/" + line.About) is { } thing
                && Vector3.Distance(thing.Transform.Position, hero.Transform.Position) < Sight) // it may come by post
                _subjects.Add((thing.Transform, HeightOfThing));
        }

        foreach (var boss in Scene.InPlay<Boss>()) // who is spoken of, and may lie there beaten
        {
            if (Vector3.Distance(boss.Transform.Position, hero.Transform.Position) < Sight)
                _subjects.Add((boss.Transform, boss.FindInChildren<Model>()!.Plan.Height));
        }
    }

    private Vector3 FindShift(HeroPlayer hero)
    {
        var turn = Camera.Transform.Rotation;
        var eye = Camera.Transform.Position - Follower.Shift;
        var slope = MathF.Tan(Camera.FieldOfView * 0.5f * Angle.ToRadians);
        var across = new Room(Vector3.UnitX, -slope * Camera.Aspect * Side, slope * Camera.Aspect * Side);
        var upright = new Room(Vector3.UnitY, slope * (2f * (_paper + Foot) - 1f), slope * (2f * Top - 1f));
        Include(hero.Transform.Position, HeightOfHero);
        foreach (var (place, height) in _subjects)
        {
            if (place.Object.Exists())
                Include(place.Position, height);
        }

        var forward = MathF.Min(Follower.Distance * (1f - Nearest), MathF.Min(across.Step, upright.Step));
        return Vector3.Transform(new Vector3(across.ShiftAt(forward, 0.5f), upright.ShiftAt(forward, Low), forward), turn);

        void Include(Vector3 feet, float height)
        {
            var low = Vector3.Transform(feet - eye, Quaternion.Conjugate(turn));
            var high = Vector3.Transform(feet + Vector3.UnitY * (height + Headroom) - eye, Quaternion.Conjugate(turn));
            across.Include(low - Vector3.UnitX * Breadth * height);
            across.Include(low + Vector3.UnitX * Breadth * height);
            upright.Include(low);
            upright.Include(high);
        }
    }

    /// <summary>How far the camera may move along one axis of its picture so that all points lie between two slopes.</summary>
    private struct Room(Vector3 axis, float low, float high)
    {
        private float _least = float.NegativeInfinity;
        private float _most = float.PositiveInfinity;

        /// <summary>How far forward it may go at most; below 0 it must step back.</summary>
        public readonly float Step => (_most - _least) / (high - low);

        public void Include(Vector3 point)
        {
            var along = Vector3.Dot(point, axis);
            (_least, _most) = (MathF.Max(_least, along - high * point.Z), MathF.Min(_most, along - low * point.Z));
        }

        public readonly float ShiftAt(float step, float share) => float.Lerp(_least + high * step, _most + low * step, share);
    }
}
