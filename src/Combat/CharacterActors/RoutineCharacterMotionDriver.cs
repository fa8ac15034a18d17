namespace QV.CharacterActors;

/// <summary>Moves things evenly, frame by frame, as long as a component is in play. Easings make no difference to it.</summary>
public sealed class RoutineCharacterMotionDriver(Component runner) : ICharacterMotionDriver
{
    public ICharacterMotion Move(Transform actor, Vector3 destination, float duration, int easing, Action? completed) =>
        Jump(actor, visual: null, destination, duration, height: 0f, easing, riseEasing: 0, fallEasing: 0, started: null, completed);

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
        var motion = new Motion();
        runner.Start(Animate(motion, actor, visual, destination, duration, height, started, completed));
        return motion;
    }

    private static IEnumerator<Wait> Animate(
        Motion motion, Transform actor, Transform? visual, Vector3 destination, float duration, float height, Action? started, Action? completed)
    {
        var origin = actor.Position;
        var ground = visual?.LocalPosition.Y ?? 0f;
        if (visual is not null && height > 0f)
            started?.Invoke();
        yield return Wait.Frame;

        for (var passed = 0f; motion.IsActive() && actor.Exists() && passed < duration;)
        {
            if (motion.TakeRewind())
                passed = 0f;
            if (motion.IsPlaying())
            {
                passed += Time.Delta;
                var share = MathF.Min(passed / duration, 1f);
                actor.Position = Vector3.Lerp(origin, destination, share);
                Lift(MathF.Sin(share * MathF.PI) * height);
            }

            yield return Wait.Frame;
        }

        if (!motion.IsActive() || !actor.Exists())
            yield break;
        actor.Position = destination;
        Lift(0f);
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
        private bool _isToRewind;

        public bool IsActive() => _isActive;
        public bool IsPlaying() => _isActive && _isPlaying;
        public void Play() => _isPlaying = true;
        public void Rewind() => _isToRewind = true;
        public void Kill() => _isActive = false;

        public bool TakeRewind()
        {
            var isToRewind = _isToRewind;
            _isToRewind = false;
            return isToRewind;
        }
    }
}
