/*
 * Steps the animators once a frame. Add and Remove keep a list in which each animator knows its
 * own index, and Step walks it. Remove only blanks an entry, so the indices hold during a walk;
 * the next Step closes the gaps first.
 */
namespace Velmoor.Engine.Animation;

/// <summary>Moves all animators of a running game on, in the order in which they came into play.</summary>
internal sealed class AnimatorRunner : EngineSystem
{
    /// <summary>
    /// Each thread gets its own runner, joined to GameHost.Current at first use.
    /// </summary>
    [ThreadStatic] private static AnimatorRunner? _current;

    private readonly List<Animator?> _inPlay = [];
    private int _gaps;

    public static AnimatorRunner Current => _current ??= GameHost.Current.Join(new AnimatorRunner());

    public override FramePhase Phase => FramePhase.Animation;

    public void Add(Animator animator)
    {
        animator.Place = _inPlay.Count;
        _inPlay.Add(animator);
    }

    public void Remove(Animator animator)
    {
        _inPlay[animator.Place] = null;
        _gaps++;
    }

    protected internal override void Step()
    {
        CloseGaps();
        var count = _inPlay.Count; // who appears meanwhile begins with the next frame
        for (var i = 0; i < count; i++)
        {
            if (_inPlay[i] is not { } animator)
                continue;
            try
            {
                animator.Step();
            }
            catch (Exception exception)
            {
                // One animator that throws is logged, and the rest still get their step.
                Log.Exception(exception, animator);
            }
        }
    }

    private void CloseGaps()
    {
        if (_gaps == 0)
            return;
        _gaps = 0;
        _inPlay.RemoveAll(static animator => animator is null);
        // Remove finds its entry by Place, so every index must follow the shift.
        for (var i = 0; i < _inPlay.Count; i++)
            _inPlay[i]!.Place = i;
    }
}
