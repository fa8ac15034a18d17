namespace Velmoor.Engine.Timing;

/// <summary>What a routine waits for: <c>yield return Wait.Seconds(0.5f)</c>. Every wait lasts into the next frame at least.</summary>
public readonly struct Wait
{
    internal enum Kind
    {
        Frame,
        EndOfFrame,
        GameTime,
        RealTime,
        Condition,
        Task,
        Nested,
    }

    private Wait(Kind kind, float seconds = 0f, object? target = null)
    {
        What = kind;
        Length = seconds;
        Target = target;
    }

    /// <summary>Until the next frame.</summary>
    public static Wait Frame => new(Kind.Frame);

    /// <summary>Until this frame has been drawn.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    internal Kind What { get; }
    internal float Length { get; }
    internal object? Target { get; }

    /// <summary>Game time: stands still while paused.</summary>
    public static Wait Seconds(float seconds) => new(Kind.GameTime, seconds);

    public static Wait RealSeconds(float seconds) => new(Kind.RealTime, seconds);

    public static Wait Until(Func<bool> condition) => new(Kind.Condition, target: condition);

    /// <summary>Until a task is done. When it failed, the routine fails with it.</summary>
    public static Wait For(Task task) => new(Kind.Task, target: task);

    /// <summary>Runs another routine as a part of this one.</summary>
    public static Wait For(IEnumerator<Wait> part) => new(Kind.Nested, target: part);
}
