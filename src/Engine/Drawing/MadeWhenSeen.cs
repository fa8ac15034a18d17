namespace Velmoor.Engine.Drawing;

/// <summary>
/// Something drawn that takes a while to make, such as a piece of ground. Another thread makes it when a camera comes
/// near, so that it is there in time; a game without a window never makes it.
/// </summary>
/// <param name="make">Runs on another thread: it may only use what never changes.</param>
internal sealed class MadeWhenSeen<T>(Func<T> make)
{
    private Task<T>? _making;

    public T Value
    {
        get
        {
            Prepare();
            return _making!.GetAwaiter().GetResult();
        }
    }

    public bool IsMade => _making is { IsCompleted: true };

    /// <returns>Whether it is there.</returns>
    public bool Prepare() => (_making ??= Makers.Tasks.StartNew(make)).IsCompleted;
}

/// <summary>The threads that make such things. They leave processors for the game's own thread and the graphics driver.</summary>
internal static class Makers
{
    [SharedByAllGames]
    public static readonly TaskFactory Tasks =
        new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount - 3)).ConcurrentScheduler);
}

/// <summary>A renderer that gets ready shortly before it is seen.</summary>
internal interface IPreparesItself
{
    float Reach { get; }

    bool IsMade { get; }

    /// <summary>Has it made on another thread, unless that has begun.</summary>
    /// <returns>Whether it is made.</returns>
    bool Prepare();
}
