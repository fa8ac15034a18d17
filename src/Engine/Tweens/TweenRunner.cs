/*
 * Keeps the started tweens in a list and advances them each step. Add lists a tween once, Step
 * moves the listed ones on and then drops those that ended or joined a sequence, and ForTarget
 * reaches active ones by their target.
 */
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Tweens;

/// <summary>Steps all tweens of a running game.</summary>
internal sealed class TweenRunner : EngineSystem
{
    [ThreadStatic] private static TweenRunner? _current;

    private readonly List<Tween> _running = [];

    public static TweenRunner Current => _current ??= GameHost.Current.Join(new TweenRunner());

    public override FramePhase Phase => FramePhase.Tweens;

    public void Add(Tween tween)
    {
        if (tween.IsListed || tween.IsPartOfSequence)
            return;
        tween.IsListed = true;
        _running.Add(tween);
    }

    public void ForTarget(object target, Action<Tween> act)
    {
        // Goes by index against the live Count, as act may add tweens, which would make a foreach
        // throw.
        for (var i = 0; i < _running.Count; i++)
        {
            if (_running[i].Target == target && _running[i].IsActive)
                act(_running[i]);
        }
    }

    protected internal override void Step()
    {
        var count = _running.Count; // what starts meanwhile begins with the next frame
        for (var i = 0; i < count; i++)
        {
            var tween = _running[i];
            if (!tween.IsActive || tween.IsPartOfSequence)
                continue;
            try
            {
                tween.Step(tween.IsUnscaled ? Time.UnscaledDelta : Time.Delta);
            }
            catch (Exception exception)
            {
                // Only the tween that threw is killed; the loop goes on with the rest.
                tween.Kill();
                Log.Exception(exception, tween.Target as Scenes.EngineObject);
            }
        }

        // The test also writes IsListed, so that Add accepts a dropped tween again.
        _running.RemoveAll(static tween => !(tween.IsListed = tween.IsActive && !tween.IsPartOfSequence));
    }
}
