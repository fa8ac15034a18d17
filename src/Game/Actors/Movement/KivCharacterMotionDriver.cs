using QV.CharacterActors;
using Velmoor.Engine.Tweens;

namespace Velmoor.Game.Actors.Movement;

/// <summary>Runs dashes and jumps as tweens. Its easing numbers are those of <see cref="Ease"/>.</summary>
public sealed class KivCharacterMotionDriver : ICharacterMotionDriver
{
    public static readonly KivCharacterMotionDriver Instance = new();

    public ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed) =>
        (actor.Object.Find<StraightMotion>() ?? actor.Object.Add<StraightMotion>()).Begin(destination, duration, (Ease)easing, completed);

    public ICharacterMotion Jump(Transform actor, Vector3 destination, float duration, int easing, JumpArc arc, Action? completed)
    {
        var jump = new Sequence().Append(actor.MoveTo(destination, duration).With((Ease)easing));
        if (arc is { Height: > 0f, Visual: { } visual })
        {
            var (rest, half) = (visual.LocalPosition.Y, duration * 0.5f);
            if (arc.Started is not null)
                jump.Insert(0f, arc.Started);
            jump.Insert(0f, visual.RiseTo(rest + arc.Height, half).With((Ease)arc.RiseEasing));
            jump.Insert(half, visual.RiseTo(rest, half).With((Ease)arc.FallEasing));
        }

        return new TweenMotion(completed is null ? jump.On(actor) : jump.On(actor).OnEnd(completed));
    }

    private sealed class TweenMotion(Tween tween) : ICharacterMotion
    {
        public bool IsActive() => tween.IsActive;
        public bool IsPlaying() => tween is { IsActive: true, IsPaused: false };
        public void Play() => tween.Play();
        public void Pause() => tween.Pause();
        public void Rewind() => tween.GoTo(0f);
        public void Kill() => tween.Kill();
    }

    /// <summary>A character dashes one way at a time, so all its dashes share one tween.</summary>
    private sealed class StraightMotion : Component
    {
        private Tween? _tween;
        private TweenMotion? _motion;
        private Vector3 _start;
        private Vector3 _destination;
        private Ease _ease;
        private Action? _completed;

        public ICharacterMotion Begin(Vector3 destination, float seconds, Ease ease, Action? completed)
        {
            (_start, _destination, _ease, _completed) = (Transform.Position, destination, ease, completed);
            _tween ??= new Tween(seconds, Step).With(Ease.Linear).On(Transform).OnEnd(Arrive);
            _tween.Seconds = seconds;
            _tween.Restart();
            return _motion ??= new TweenMotion(_tween);
        }

        private void Step(float part) => Transform.Position = Vector3.Lerp(_start, _destination, _ease.At(part));
        private void Arrive() => _completed?.Invoke();
    }
}
