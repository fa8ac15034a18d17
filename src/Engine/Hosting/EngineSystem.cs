namespace Velmoor.Engine.Hosting;

/// <summary>When in a frame a part of the engine works. Between them run the hooks of the components.</summary>
public enum FramePhase
{
    /// <summary>First of all.</summary>
    Input,

    /// <summary>After the physics steps' own hooks: loose bodies and agents. Also while paused, with no time passing.</summary>
    Movement,

    /// <summary>Triggers see where everybody has gone. Also while paused.</summary>
    Overlaps,

    /// <summary>After all <c>OnFrameUpdate</c>, routines and tasks.</summary>
    Tweens,

    /// <summary>Before all <c>OnLateFrameUpdate</c>.</summary>
    Animation,

    /// <summary>After the destroyed is gone, in frames that somebody sees.</summary>
    Drawing,

    /// <summary>Also while nobody looks.</summary>
    Sound,
}

/// <summary>
/// A part of the engine that works once a frame. It is made when the game first needs it and added with
/// <see cref="GameHost.Join{T}"/>, so a bare game carries none.
/// </summary>
public abstract class EngineSystem : IDisposable
{
    public abstract FramePhase Phase { get; }

    protected internal abstract void Step();

    /// <summary>Also runs in each physics step, after the components' hooks.</summary>
    protected internal virtual void StepPhysics() { }

    public virtual void Dispose() { }
}
