namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>
/// The effect of a kill may kill again. Those effects wait in line and a few run in each frame, so that a fire which
/// runs through a crowd makes neither a deep stack nor a slow frame.
/// </summary>
internal sealed class KillChain
{
    private const int EffectsPerFrame = 2;

    private readonly Queue<CoreEffects> _waiting = new();
    private int _ranInFrame;
    private bool _isRunning;

    public void Add(CoreEffects effect)
    {
        _waiting.Enqueue(effect);
        Run();
    }

    public void BeginFrame()
    {
        _ranInFrame = 0;
        Run();
    }

    public void Clear() => _waiting.Clear();

    private void Run()
    {
        if (_isRunning)
            return;

        _isRunning = true;
        try
        {
            for (; _ranInFrame < EffectsPerFrame && _waiting.TryDequeue(out var next); _ranInFrame++)
                next.Execute();
        }
        finally
        {
            _isRunning = false;
        }
    }
}
