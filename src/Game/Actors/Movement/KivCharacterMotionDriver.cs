using QV.CharacterActors;
using Velmoor.Engine.Tweens;

namespace Velmoor.Game.Actors.Movement;

/// <summary>Runs dashes and jumps as tweens. Its easing numbers are those of <see cref="Ease"/>.</summary>
public sealed class KivCharacterMotionDriver : ICharacterMotionDriver
{
    public static readonly KivCharacterMotionDriver Instance = new();

    public ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed) =>
        new Motion(actor.MoveTo(destination, duration).With((Ease)easing), completed);

    public ICharacterMotion Jump(
        Transform actor,
        Transform? visual,
        Vector3 destination,
        float duration,
        float height,
        int easing,
        int riseEasing,
        int fallEasing,
        Action? started,
        Action? completed)
    {
        var jump = new Sequence().Append(actor.MoveTo(destination, duration).With((Ease)easing));
        if (height > 0f && visual is not null)
        {
            var (rest, half) = (visual.LocalPosition.Y, duration * 0.5f);
            if (started is not null)
                jump.Insert(0f, started);
            jump.Insert(0f, visual.RiseTo(rest + height, half).With((Ease)riseEasing));
            jump.Insert(half, visual.RiseTo(rest, half).With((Ease)fallEasing));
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
