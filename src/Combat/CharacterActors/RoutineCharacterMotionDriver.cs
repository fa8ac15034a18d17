/*
 * Moves an actor in a straight line over time and can lift a visual along half a sine wave
 * meanwhile. Move is a jump with an empty arc, so both run through Animate, a routine started on
 * the runner. The Motion returned to the caller is shared with that routine, which reads its flags
 * each frame, so pausing, rewinding and killing take effect at its next step.
 */
namespace QV.CharacterActors;

/// <summary>Runs linear motions as routines of a component. It ignores easing codes.</summary>
public sealed class RoutineCharacterMotionDriver(Component runner) : ICharacterMotionDriver
{
    public ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed) =>
        Jump(actor, destination, duration, easing, arc: default, completed);

    public ICharacterMotion Jump(Transform actor, Vector3 destination, float duration, int easing, JumpArc arc, Action? completed)
    {
        var motion = new Motion();
        runner.Start(Animate(motion, actor, destination, duration, arc, completed));
        return motion;
    }

    private static IEnumerator<Wait> Animate(
        Motion motion, Transform actor, Vector3 destination, float duration, JumpArc arc, Action? completed)
    {
        var origin = actor.Position;
        var visual = arc.Visual;
        var ground = visual?.LocalPosition.Y ?? 0f;
        if (visual is not null && arc.Height > 0f)
            arc.Started?.Invoke();
        // Waiting first keeps completion out of the starting call even for a duration of 0, which
        // skips the loop and its division.
        yield return Wait.Frame;

        for (var elapsed = 0f; motion.IsActive() && actor.Exists() && elapsed < duration;)
        {
            // The elapsed time is local to this routine, so Rewind only leaves a flag to be taken
            // here. In a paused motion the clock resets, but the actor stays put until it plays
            // on.
            if (motion.TakeRewind())
                elapsed = 0f;
            if (motion.IsPlaying())
            {
                elapsed += Time.Delta;
                var share = MathF.Min(elapsed / duration, 1f);
                actor.Position = Vector3.Lerp(origin, destination, share);
                // With a height of 2, a quarter of the way lifts by about 1.41 and halfway by 2.
                Lift(MathF.Sin(share * MathF.PI) * arc.Height);
            }

            yield return Wait.Frame;
        }

        if (!motion.IsActive() || !actor.Exists())
            yield break;
        actor.Position = destination;
        Lift(0f);
        // Ended before the callback, so IsActive is already false when the callback asks.
        motion.Kill();
        completed?.Invoke();

        void Lift(float by)
        {
            if (visual.Exists())
                visual.LocalPosition = visual.LocalPosition with { Y = ground + by };
        }
    }

    private sealed class Motion : ICharacterMotion
    {
        private bool _isActive = true;
        private bool _isPlaying = true;
        private bool _isRewindRequested;

        public bool IsActive() => _isActive;
        public bool IsPlaying() => _isActive && _isPlaying;
        public void Play() => _isPlaying = true;
        public void Pause() => _isPlaying = false;
        public void Rewind() => _isRewindRequested = true;
        public void Kill() => _isActive = false;

        public bool TakeRewind()
        {
            var isRequested = _isRewindRequested;
            _isRewindRequested = false;
            return isRequested;
        }
    }
}
