using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Timing;

/// <summary>Methods that are to be called later, in game time. They outlive a deactivation of their owner.</summary>
internal sealed class Calls
{
    private readonly PriorityQueue<Call, (double Due, long Order)> _queue = new();
    private readonly Dictionary<EngineObject, List<Call>> _byOwner = [];
    private long _lastOrder;

    public void Plan(EngineObject owner, Action method, float seconds, float every)
    {
        if (!owner.Exists())
            return;
        Cancel(owner, method);
        if (!_byOwner.TryGetValue(owner, out var calls))
            _byOwner[owner] = calls = [];
        var call = new Call(owner, method, every);
        calls.Add(call);
        var now = GameHost.Current.Clock.ExactNow;
        Enqueue(call, Math.Max(now + seconds, Math.BitIncrement(now))); // never in the round that plans it
    }

    public bool Has(EngineObject owner, Action method) => Find(owner, method) is not null;

    public void Cancel(EngineObject owner, Action method)
    {
        if (Find(owner, method) is { } call)
            Forget(call);
    }

    public void CancelAll(EngineObject owner)
    {
        if (!_byOwner.Remove(owner, out var calls))
            return;
        foreach (var call in calls)
            call.IsCancelled = true;
    }

    public void Run()
    {
        var now = GameHost.Current.Clock.ExactNow;
        while (_queue.TryPeek(out var call, out var at) && at.Due <= now)
        {
            _queue.Dequeue();
            if (call.IsCancelled)
                continue;
            if (call.Every > 0f)
                Enqueue(call, at.Due + call.Every > now ? at.Due + call.Every : now + call.Every);
            else
                Forget(call);

            try
            {
                call.Method();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, call.Owner);
            }
        }
    }

    private void Enqueue(Call call, double due) => _queue.Enqueue(call, (due, ++_lastOrder));

    private Call? Find(EngineObject owner, Action method) =>
        _byOwner.TryGetValue(owner, out var calls) ? calls.Find(call => call.Method == method) : null;

    private void Forget(Call call)
    {
        call.IsCancelled = true;
        var calls = _byOwner[call.Owner];
        calls.Remove(call);
        if (calls.Count == 0)
            _byOwner.Remove(call.Owner);
    }

    private sealed class Call(EngineObject owner, Action method, float every)
    {
        public EngineObject Owner => owner;
        public Action Method => method;
        public float Every => every;
        public bool IsCancelled { get; set; }
    }
}
