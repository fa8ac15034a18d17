using Velmoor.Game.Startup;

namespace Velmoor.Game.Save;

/// <summary>
/// Gives up on the database or the account service after 20 seconds. The call itself goes on, and a late failure is logged.
/// Records, session and login each have one with their own wording, so that support can tell them apart.
/// </summary>
/// <param name="message">Of the <see cref="TimeoutException"/>; {0} is the operation's name.</param>
/// <param name="lateOperation">Begins the log line about a late failure.</param>
internal sealed class ServiceTimeout(string message, string lateOperation)
{
    private const float Seconds = 20f;
    private const float SecondsWhenFull = 1f;

    public static readonly ServiceTimeout Save = new("{0} timed out.", "Late save operation");
    public static readonly ServiceTimeout Login = new("{0} timed out.", "[LoginView] Late operation");

    public static readonly ServiceTimeout Session =
        new("Timed out while attempting to {0}.", "[AccountSessionManager] Late Firebase operation");

    /// <summary>For a write that the player waits for. On a full disk, it would be refused for all of the 20 seconds.</summary>
    public async Task AwaitWriteAsync(Task write, string operationName)
    {
        for (var waited = 0f; waited < Seconds && !await write.EndsWithin(SecondsWhenFull); waited += SecondsWhenFull)
        {
            if (HostedServices.Host.IsDatabaseFull)
                break;
        }

        await AwaitWithTimeoutAsync(write, operationName, seconds: 0f);
    }

    public Task AwaitWithTimeoutAsync(Task operation, string operationName, float seconds = Seconds) => operation.Within(
        seconds,
        operationName,
        string.Format(message, operationName),
        onLateFailure: failure => ObserveLateOperation(failure, operationName));

    public async Task<T> AwaitWithTimeoutAsync<T>(Task<T> operation, string operationName)
    {
        await AwaitWithTimeoutAsync((Task)operation, operationName);
        return await operation;
    }

    private void ObserveLateOperation(Exception failure, string operationName)
    {
        if (failure is OperationCanceledException)
            Log.Warning($"{lateOperation} was canceled after timeout. operation='{operationName}'.");
        else
            Log.Write(DatabaseFailures.GetLogLevel(failure), $"{lateOperation} failed after timeout. operation='{operationName}', exception='{failure}'");
    }
}
