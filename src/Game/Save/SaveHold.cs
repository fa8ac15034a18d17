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

    internal OpenPrice? Price { get; private set; }

    internal SaveHold(Action beforeEnd, OpenPrice? price) => (_beforeEnd, Price) = (beforeEnd, price);

    public void Dispose()
    {
        Price = null; // from here on what waits has paid it, if anybody had to
        _beforeEnd();
        SameThread.Run(() => _end.TrySetResult());
    }

    internal Task StayAsync()
    {
        _turn.TrySetResult();
        return _end.Task;
    }
}

/// <summary>What a write that is still unanswered takes out of a record in the database. If the game ends meanwhile, the next one looks for the proof.</summary>
/// <param name="Record">The record's save path.</param>
/// <param name="Proof">The value that lies at its place in the account once the price is paid.</param>
public sealed record OpenPrice(string Record, long Amount, string ProofPath, string Proof);
