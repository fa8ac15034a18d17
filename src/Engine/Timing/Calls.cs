/*
 * Plan puts a call into a queue ordered by due time, then by order of entry, and links it into its
 * owner's chain, where each call points to the one before. Cancelling only unlinks a call and
 * clears its method; Run, which takes out what is due, finds such an entry empty and recycles it.
 * An owner and method have at most one live call, since Plan cancels the earlier one.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Timing;

/// <summary>Methods that are to be called later, in game time. They outlive a deactivation of their owner.</summary>
internal sealed class Calls
{
    private readonly PriorityQueue<Call, (double Due, long Order)> _queue = new(); // cancelled ones stay until they are due
    private readonly Dictionary<EngineObject, Call> _byOwner = []; // the newest, which knows the one before
    private readonly Stack<Call> _spare = new();
    private long _lastOrder;

    public void Plan(EngineObject owner, Action method, float seconds, float every)
    {
        if (!owner.Exists())
            return;
        Cancel(owner, method);
        var call = _spare.TryPop(out var used) ? used : new Call();
        call.Owner = owner;
        call.Method = method;
        call.Every = every;
        call.Before = _byOwner.GetValueOrDefault(owner);
        _byOwner[owner] = call;
        var now = GameHost.Current.Clock.ExactNow;
        Enqueue(call, Math.Max(now + seconds, Math.BitIncrement(now))); // never in the round that plans it
    }

    public void Cancel(EngineObject owner, Action method)
    {
        Call? after = null;
        // Walks from the newest call back; after is the newer neighbour, whose link must skip the
        // removed one.
        for (var call = _byOwner.GetValueOrDefault(owner); call is not null; after = call, call = call.Before)
        {
            if (call.Method != method)
                continue;
            call.Method = null;
            if (after is not null)
                after.Before = call.Before;
            else if (call.Before is not null)
                _byOwner[owner] = call.Before;
            else
                _byOwner.Remove(owner);
            return;
        }
    }

    public void CancelAll(EngineObject owner)
    {
        if (!_byOwner.Remove(owner, out var newest))
            return;
        for (var call = newest; call is not null; call = call.Before)
            call.Method = null;
    }

    public void Run()
    {
        var now = GameHost.Current.Clock.ExactNow;
        while (_queue.TryPeek(out var call, out var at) && at.Due <= now)
        {
            _queue.Dequeue();
            var (owner, method) = (call.Owner!, call.Method);
            if (method is not null && call.Every > 0f)
            {
                // Keeps its beat while it can: due at 1 and every 0.5, it comes next at 1.5 when
                // now is 1.2, but at 2.5 when now is 2, so missed rounds are not made up.
                Enqueue(call, at.Due + call.Every > now ? at.Due + call.Every : now + call.Every);
            }
            else
            {
                // Unlinked before it runs, so the method can plan itself again; the object may be
                // reused only here, once it is out of the queue.
                if (method is not null)
                    Cancel(owner, method);
                call.Owner = null;
                _spare.Push(call);
            }

            try
            {
                method?.Invoke();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, owner);
            }
        }
    }

    private void Enqueue(Call call, double due) => _queue.Enqueue(call, (due, ++_lastOrder));

    private sealed class Call
    {
        public EngineObject? Owner { get; set; }

        /// <summary>Null once it is cancelled.</summary>
        public Action? Method { get; set; }

        public float Every { get; set; }
        public Call? Before { get; set; }
    }
}
