using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Timing;

/// <summary>All routines of a running game.</summary>
internal sealed class Routines
{
    private readonly List<Routine> _running = [];

    public Routine Start(Component owner, IEnumerator<Wait> steps)
    {
        var routine = new Routine(owner, steps);
        if (!owner.Exists() || !owner.Object.ActiveInHierarchy)
        {
            Log.Error("A routine can't start on an object that is not in play", owner);
            routine.Stop();
            return routine;
        }

        owner.HasRoutines = true;
        _running.Add(routine); // first, for it may take its own object out of play at once
        routine.Continue();
        return routine;
    }

    public void StopAll(Component owner)
    {
        if (!owner.HasRoutines)
            return;
        owner.HasRoutines = false;
        for (var i = _running.Count - 1; i >= 0; i--)
        {
            if (_running[i].Owner == owner)
                _running[i].Stop();
        }
    }

    public void Run(bool isFrameOver = false)
    {
        var count = _running.Count; // what starts meanwhile has had its first stretch
        for (var i = 0; i < count; i++)
            _running[i].Step(isFrameOver);
        _running.RemoveAll(static routine => !routine.IsRunning);
    }
}
