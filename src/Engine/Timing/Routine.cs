/*
 * Keeps a stack of iterators, the innermost nested one on top, and moves the top one on when its
 * wait is over. Step asks IsDue, then Continue runs until a part yields a wait that isn't nested,
 * which Rest records with its due time. An end by itself, by Stop or by an exception leads to
 * CloseParts, which disposes what is left on the stack.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Timing;

/// <summary>A running routine. It ends with its object's time in play.</summary>
public sealed class Routine
{
    private readonly Stack<IEnumerator<Wait>> _parts = new();
    private Wait _wait;
    private double _due;
    private int _waitsSinceFrame;
    private bool _isStepping;

    public bool IsRunning { get; private set; } = true;

    internal Component Owner { get; }

    internal Routine(Component owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        _parts.Push(steps);
    }

    /// <summary>Ends it here, its finally blocks included.</summary>
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        // An iterator must not be disposed while its own MoveNext runs, so Continue closes the
        // parts afterwards.
        if (!_isStepping) // a routine that stops itself ends at its next wait
            CloseParts();
    }

    internal void Step(bool isFrameOver)
    {
        if (IsRunning && IsDue(isFrameOver))
            Continue();
    }

    /// <summary>Runs up to the next wait.</summary>
    internal void Continue()
    {
        _isStepping = true;
        try
        {
            // Rethrows the task's exception into the catch below: it is logged and the routine
            // ends without its code being resumed, though its finally blocks still run.
            if (_wait.Target is Task { IsFaulted: true } failed)
                failed.GetAwaiter().GetResult();
            while (IsRunning && _parts.TryPeek(out var part))
            {
                if (!part.MoveNext())
                {
                    // The outer part goes on in the same step, without a frame between.
                    _parts.Pop().Dispose();
                    continue;
                }

                if (part.Current.Target is not IEnumerator<Wait> nested)
                {
                    Rest(part.Current);
                    break;
                }

                _parts.Push(nested);
            }

            IsRunning = IsRunning && _parts.Count > 0;
        }
        catch (Exception exception)
        {
            IsRunning = false;
            Log.Exception(exception, Owner);
        }

        _isStepping = false;
        if (!IsRunning)
            CloseParts();
    }

    private void Rest(Wait wait)
    {
        var clock = GameHost.Current.Clock;
        _wait = wait;
        _waitsSinceFrame = clock.Frame;
        _due = wait.What == Wait.Kind.RealTime ? clock.ExactRealNow + wait.Length : clock.ExactNow + wait.Length;
    }

    private bool IsDue(bool isFrameOver)
    {
        // The pass with isFrameOver set resumes these waits alone, and the other pass leaves them.
        if (_wait.What == Wait.Kind.EndOfFrame)
            return isFrameOver;
        if (isFrameOver)
            return false;

        var clock = GameHost.Current.Clock;
        // Comparing frames first keeps even Seconds(0) from resuming in the frame it was made, and
        // a condition from being asked then.
        return clock.Frame > _waitsSinceFrame && _wait.What switch
        {
            Wait.Kind.GameTime => clock.ExactNow >= _due,
            Wait.Kind.RealTime => clock.ExactRealNow >= _due,
            Wait.Kind.Condition => IsMet((Func<bool>)_wait.Target!),
            Wait.Kind.Task => ((Task)_wait.Target!).IsCompleted,
            _ => true,
        };
    }

    private bool IsMet(Func<bool> condition)
    {
        try
        {
            return condition();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, Owner);
            // No step is under way here, so this closes the parts at once.
            Stop();
            return false;
        }
    }

    private void CloseParts()
    {
        while (_parts.TryPop(out var part))
        {
            try
            {
                part.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, Owner);
            }
        }
    }
}
