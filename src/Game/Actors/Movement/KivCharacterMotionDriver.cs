using QV.CharacterActors;
using Velmoor.Engine.Tweens;

namespace Velmoor.Game.Actors.Movement;

/// <summary>Runs dashes and jumps as tweens. Its easing numbers are those of <see cref="Ease"/>.</summary>
public sealed class KivCharacterMotionDriver : ICharacterMotionDriver
{
    public static readonly KivCharacterMotionDriver Instance = new();

    public ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed) =>
        new Motion(actor.MoveTo(destination, duration).With((Ease)easing), completed);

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

        return new Motion(jump.On(actor), completed);
    }

    private sealed class Motion(Tween tween, Action? completed) : ICharacterMotion
    {
        private readonly Tween _tween = completed is null ? tween : tween.OnEnd(completed);

        public bool IsActive() => _tween.IsActive;

        public bool IsPlaying() => _tween is { IsActive: true, IsPaused: false };

        public void Play() => _tween.Play();

        public void Rewind() => _tween.GoTo(0f);

        public void Kill() => _tween.Kill();
    }
}
