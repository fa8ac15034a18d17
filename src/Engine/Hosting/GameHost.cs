using System.Diagnostics;
using System.Runtime.ExceptionServices;
using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Hosting;

/// <summary>
/// One running game. It lives on the thread that made it; a second game runs beside it on its own thread. Tests make
/// one, step its frames and read the state; the window does the same with real time.
/// </summary>
/// <remarks>
/// A frame: input; physics steps, agents, overlap hooks; all <c>OnFrameUpdate</c>; routines, delayed calls, awaited
/// tasks, tweens; animation; all <c>OnLateFrameUpdate</c>; what was destroyed goes; drawing; <c>Wait.EndOfFrame</c>.
/// </remarks>
public sealed class GameHost : IDisposable
{
    private const int MostStepsAFrame = 8;
    private const double MaxSpeedUp = 16d; // how many times faster than real a game plays that may wait for a worker thread
    private static readonly TimeSpan WorkerTimeout = TimeSpan.FromSeconds(20); // of a worker thread on a busy machine

    [ThreadStatic] private static GameHost? _current;

    private readonly List<EngineSystem> _systems = [];
    private readonly Stack<IDisposable> _owned = [];
    private readonly List<string> _expected = [];
    private readonly List<LogLine> _errors = [];
    private readonly MainThreadQueue _queue = new();
    private float _unsteppedSeconds;
    private bool _isInFrame;
    private bool _isClosed;

    public GameHost(GameOptions? options = null)
    {
        if (_current is not null)
            throw new InvalidOperationException("This thread already runs a game");

        Options = options ?? new GameOptions();
        Clock = new Clock(Options.StartUtc);
        _current = this;
        _queue.Open();
        if (Options.FailsOnErrors)
            Log.Listen(KeepError);
        Dice.Seed(Options.Seed);
        try
        {
            foreach (var hook in StartHooks.All)
                hook();
            Options.Begin?.Invoke(this);
        }
        catch
        {
            Close();
            throw;
        }
    }

    /// <summary>The game that runs on this thread.</summary>
    public static GameHost Current => _current ?? throw new InvalidOperationException("No game runs on this thread");

    public static bool IsRunning => _current is not null;

    public GameOptions Options { get; }
    public Clock Clock { get; }
    public float StepSeconds { get; set; } = 1f / 50f;
    public int TargetFrameRate { get; set; } = 60;

    /// <summary>Off plays on unseen, which is quicker.</summary>
    public bool IsDrawing { get; set; } = true;

    /// <summary>Asked when all has moved, before a picture is drawn. The window says no to one that nobody would miss.</summary>
    internal Func<bool>? NeedsPicture { get; set; }

    /// <summary>The game has asked to end; the window closes after this frame.</summary>
    public bool WantsToQuit { get; private set; }

    internal List<SceneObject> Roots { get; } = [];
    internal HookRounds Hooks { get; } = new();
    internal InPlayLists InPlay { get; } = new();
    internal Routines Routines { get; } = new();
    internal Calls Calls { get; } = new();
    internal Destruction Destruction { get; } = new();

    /// <summary>Adds a part of the engine. Within a phase the order of joining counts.</summary>
    public T Join<T>(T system) where T : EngineSystem
    {
        _systems.Add(system);
        return system;
    }

    /// <summary>Hands over what ends with the game, after everything in its scenes.</summary>
    public T Own<T>(T thing) where T : IDisposable
    {
        _owned.Push(thing);
        return thing;
    }

    /// <summary>The part of the engine of this type, or null when nobody has needed it yet.</summary>
    public T? FindSystem<T>() where T : EngineSystem => _systems.OfType<T>().FirstOrDefault();

    /// <summary>Plays one frame.</summary>
    public void Step(float? realSeconds = null)
    {
        if (_isInFrame)
            throw new InvalidOperationException("A frame can't be stepped from inside a frame");

        _isInFrame = true;
        try
        {
            Clock.Advance(realSeconds ?? Options.FrameSeconds, TimeScale.Current);
            Run(FramePhase.Input);
            StepPhysics();
            Run(FramePhase.Movement);
            Run(FramePhase.Overlaps);
            Hooks.RunFrameUpdate();
            Routines.Run();
            Calls.Run();
            Clock.Ring();
            _queue.Run();
            Run(FramePhase.Tweens);
            Run(FramePhase.Animation);
            Hooks.RunLateFrameUpdate();
            Destruction.Run();
            if (IsDrawing && NeedsPicture?.Invoke() != false)
                Run(FramePhase.Drawing);
            Run(FramePhase.Sound);
            Routines.Run(isFrameOver: true);
        }
        finally
        {
            _isInFrame = false;
        }

        ThrowOnErrors();
    }

    /// <summary>Plays frames for some real seconds, at least one frame.</summary>
    public void Run(float seconds)
    {
        var end = Clock.ExactRealNow + seconds - 0.0001;
        do
            Step();
        while (Clock.ExactRealNow < end);
    }

    /// <summary>Plays until a condition holds, and fails when it does not within some real seconds.</summary>
    public void RunUntil(Func<bool> condition, float withinSeconds = 30f, string? what = null)
    {
        var end = Clock.ExactRealNow + withinSeconds;
        while (!condition())
        {
            if (Clock.ExactRealNow > end)
                throw new TimeoutException($"{what ?? "It"} did not happen within {withinSeconds} s of play");
            Step();
        }
    }

    /// <summary>Plays until a task is done and gives back its result.</summary>
    public T Await<T>(Task<T> task, float withinSeconds = 60f)
    {
        Await((Task)task, withinSeconds);
        return task.Result;
    }

    /// <inheritdoc cref="Await{T}"/>
    public void Await(Task task, float withinSeconds = 60f)
    {
        var end = Clock.ExactRealNow + withinSeconds;
        var watch = Stopwatch.StartNew();
        while (!task.IsCompleted)
        {
            var overdue = Clock.ExactRealNow - end;
            if (overdue > 0d && watch.Elapsed > WorkerTimeout)
                throw new TimeoutException($"The task did not end within {withinSeconds} s of play");
            if (overdue > MaxSpeedUp * watch.Elapsed.TotalSeconds)
                Task.WaitAny([task], 1);
            Step();
        }

        if (task.IsFaulted)
            ExceptionDispatchInfo.Throw(task.Exception!.InnerException!);
        task.GetAwaiter().GetResult();
    }

    /// <summary>Announces an error whose text holds the given words.</summary>
    public void Expect(string text) => _expected.Add(text);

    public SceneObject Instantiate(string template) => Template.Named(template).Instantiate();

    /// <summary>The component that must be somewhere in the scene.</summary>
    public T Get<T>() where T : class => Scene.Get<T>();

    /// <summary>The player puts the game aside, as by minimising its window, or takes it up again.</summary>
    public void Pause(bool paused)
    {
        Audio.Pause(paused);
        CallApp(Hook.AppPause, paused);
    }

    /// <summary>The player looks at the game or away. Who looks away has let go of everything.</summary>
    public void Focus(bool focused)
    {
        Controls.IsPlayerAway = !focused;
        if (focused)
            Controls.NotePresence();
        else
            Controls.ReleaseAll();
        CallApp(Hook.AppFocus, focused);
    }

    /// <summary>Asks for the end of the game.</summary>
    public void Quit() => WantsToQuit = true;

    /// <summary>Ends the game: everybody hears <c>OnAppQuit</c>, then everything is taken down.</summary>
    public void Dispose()
    {
        if (_isClosed)
            return;
        if (_current != this)
            throw new InvalidOperationException("A game ends on the thread that made it");

        try
        {
            CallApp(Hook.AppQuit, value: true);
            Destruction.Run();
            while (Roots.Count > 0)
                Roots[^1].DestroyNow();
            Destruction.Run();
            if (Options.FailsOnErrors)
            {
                foreach (var forgotten in GameStatics.FindForgottenListeners())
                    Log.Error(forgotten);
            }
        }
        finally
        {
            Close();
        }

        ThrowOnErrors();
    }

    private void Close()
    {
        _isClosed = true;
        foreach (var system in _systems)
            system.Dispose();
        while (_owned.TryPop(out var thing))
            thing.Dispose();
        MainThreadQueue.Close();
        GameStatics.Clear();
    }

    private void Run(FramePhase phase)
    {
        for (var i = 0; i < _systems.Count; i++) // more may join
        {
            if (_systems[i].Phase == phase)
                Guarded(_systems[i], static system => system.Step());
        }
    }

    private static void Guarded(EngineSystem system, Action<EngineSystem> step)
    {
        try
        {
            step(system);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }

    private void StepPhysics()
    {
        _unsteppedSeconds += Clock.Delta;
        for (var steps = 0; _unsteppedSeconds >= StepSeconds; steps++)
        {
            if (steps == MostStepsAFrame)
            {
                _unsteppedSeconds = 0f; // too slow to catch up
                return;
            }

            _unsteppedSeconds -= StepSeconds;
            Hooks.RunPhysicsStep();
            for (var i = 0; i < _systems.Count; i++)
                Guarded(_systems[i], static system => system.StepPhysics());
        }
    }

    private void CallApp(Hook hook, bool value)
    {
        foreach (var component in Scene.FindAll<Component>())
        {
            if (component.IsActivated && component.Hooks.HasAny(hook))
                component.CallApp(hook, value);
        }
    }

    private void KeepError(LogLine line)
    {
        if (line.Level < LogLevel.Error)
            return;
        if (_expected.FindIndex(text => line.Text.Contains(text, StringComparison.Ordinal)) is var announced and >= 0)
            _expected.RemoveAt(announced);
        else
            _errors.Add(line);
    }

    private void ThrowOnErrors()
    {
        if (_errors.Count == 0)
            return;
        var texts = _errors.Select(line => line.About is null ? $"{line.Text}\n{line.Stack}" : $"{line.About}: {line.Text}\n{line.Stack}");
        var message = "The game logged errors:\n" + string.Join('\n', texts);
        _errors.Clear();
        throw new LoggedErrorException(message);
    }
}

/// <summary>Ends a headless game's step in which somebody logged an error.</summary>
public sealed class LoggedErrorException(string message) : Exception(message);
