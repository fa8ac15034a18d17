using Velmoor.Services;

namespace Velmoor.Game.Save;

/// <summary>Keeps the account's later changes from the database until it is disposed of, on the game's thread.</summary>
public sealed class SaveHold : IDisposable
{
    private readonly TaskCompletionSource _turn = new(TaskCreationOptions.None);
    private readonly TaskCompletionSource _end = new(TaskCreationOptions.None);
    private readonly Action _beforeEnd;

    /// <summary>Completes once all earlier changes are sent.</summary>
    public Task Turn => _turn.Task;

    public bool HasEnded => _end.Task.IsCompleted;

    internal SaveHold(Action beforeEnd) => _beforeEnd = beforeEnd;

    public void Dispose()
    {
        _beforeEnd();
        SameThread.Run(() => _end.TrySetResult());
    }

    internal Task StayAsync()
    {
        _turn.TrySetResult();
        return _end.Task;
    }
}
