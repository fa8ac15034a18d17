using System.Runtime.InteropServices;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Hosting;

/// <summary>
/// Calls the per-frame hooks, round by round. Each round starts with <c>OnStarted</c> of what is new; what comes into
/// play during a round joins the next one.
/// </summary>
internal sealed class HookRounds
{
    private readonly HookRound _physicsStep = new(Hook.PhysicsStep, static component => component.CallPhysicsStep());
    private readonly HookRound _frameUpdate = new(Hook.FrameUpdate, static component => component.CallFrameUpdate());
    private readonly HookRound _lateFrameUpdate = new(Hook.LateFrameUpdate, static component => component.CallLateFrameUpdate());
    private List<Turn> _newcomers = [];
    private List<Turn> _joining = [];

    /// <summary>Registers a component that has just come into play.</summary>
    public void Add(Component component)
    {
        if (component.Hooks.HasAny(Hook.EveryRound))
            _newcomers.Add(new Turn(component));
    }

    public void RunPhysicsStep() => Run(_physicsStep);
    public void RunFrameUpdate() => Run(_frameUpdate);
    public void RunLateFrameUpdate() => Run(_lateFrameUpdate);

    private void Run(HookRound round)
    {
        StartNewcomers();
        round.Run();
    }

    private void StartNewcomers()
    {
        if (_newcomers.Count == 0)
            return;

        (_joining, _newcomers) = (_newcomers, _joining);
        SortByOrder(_joining);
        foreach (var turn in _joining)
        {
            if (turn.IsOver)
                continue;
            turn.Component.CallStarted();
            if (turn.IsOver)
                continue;
            _physicsStep.Join(turn);
            _frameUpdate.Join(turn);
            _lateFrameUpdate.Join(turn);
        }

        _joining.Clear();
    }

    private static void SortByOrder(List<Turn> turns)
    {
        for (var i = 1; i < turns.Count; i++) // stable, and nearly always a single pass
        {
            var turn = turns[i];
            var at = i;
            for (; at > 0 && turns[at - 1].Order > turn.Order; at--)
                turns[at] = turns[at - 1];
            turns[at] = turn;
        }
    }

    /// <summary>One stay of a component in play. It is over when the component leaves play, even if it comes back.</summary>
    private readonly struct Turn(Component component)
    {
        private readonly int _timesLeftPlay = component.TimesLeftPlay;

        public Component Component => component;
        public int Order => component.Hooks.Order;
        public bool IsOver => component.TimesLeftPlay != _timesLeftPlay;
    }

    /// <summary>The components that answer one per-frame hook, by order, then by when they came into play.</summary>
    private sealed class HookRound(Hook hook, Action<Component> call)
    {
        private readonly List<Turn> _turns = [];

        public void Join(Turn turn)
        {
            if (!turn.Component.Hooks.HasAny(hook))
                return;
            var at = _turns.Count;
            while (at > 0 && _turns[at - 1].Order > turn.Order)
                at--;
            _turns.Insert(at, turn);
        }

        public void Run()
        {
            var turns = CollectionsMarshal.AsSpan(_turns); // nobody joins while a round runs
            var kept = 0;
            for (var i = 0; i < turns.Length;)
            {
                try
                {
                    for (; i < turns.Length; i++)
                    {
                        if (turns[i].IsOver)
                            continue;
                        turns[kept++] = turns[i];
                        call(turns[i].Component);
                    }
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, turns[i].Component);
                    i++;
                }
            }

            _turns.RemoveRange(kept, _turns.Count - kept);
        }
    }
}
