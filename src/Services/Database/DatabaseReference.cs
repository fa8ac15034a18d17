using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Velmoor.Services.Database;

/// <summary>
/// A place in a database, whether or not anything is there. Writes are sent in the order of the calls, wait while the
/// game is offline, and complete when the server has confirmed them. A read sees all that was written before it.
/// </summary>
public sealed class DatabaseReference
{
    private static readonly JsonSerializerOptions ValueOptions =
        new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, IncludeFields = true };

    private readonly DatabaseConnection _connection;
    private readonly string _path;

    internal DatabaseReference(DatabaseConnection connection, string path)
    {
        _connection = connection;
        _path = path;
    }

    /// <summary>The node's name; empty for the root.</summary>
    public string Key => DataPath.ToGame(DataPath.LastKey(_path));

    /// <summary>The node's whole address. With <c>.json</c> behind, anybody can read it there.</summary>
    public string Url => _connection.Address(_path);

    public override string ToString() => Url;

    /// <summary>Doubled and trailing slashes do no harm.</summary>
    public DatabaseReference Child(string path) => new(_connection, DataPath.Join(_path, DataPath.FromGame(path)));

    /// <summary>Whatever waits for its next attempt at this database tries at once.</summary>
    public void RetryNow() => _connection.RetryNow();

    public async Task<DatabaseSnapshot> ReadAsync(DatabaseQuery? query = null)
    {
        SameThread.FromHere();
        await _connection.Writes.SettleAsync(path => DataPath.Overlap(path, _path));
        var answer = await _connection.ExchangeAsync(new DatabaseCall(HttpMethod.Get, _path)
        {
            Options = query?.ToString() ?? "",
            TimeLimit = DatabaseConnection.ReadTimeLimit,
        });
        return new DatabaseSnapshot(Key, DataJson.Parse(answer.Body));
    }

    /// <summary>Replaces the node, with everything below it, by a JSON text.</summary>
    public Task SetRawJsonAsync(string json) => WriteAsync(HttpMethod.Put, json);

    /// <summary>Replaces the node by a number, text, truth value, list or dictionary. Null deletes it.</summary>
    /// <param name="givenUp">For a value that must not arrive late.</param>
    public Task SetValueAsync(object? value, CancellationToken givenUp = default) => WriteAsync(HttpMethod.Put, ToJson(value), givenUp);

    /// <inheritdoc cref="SetValueAsync"/>
    public Task RemoveAsync(CancellationToken givenUp = default) => WriteAsync(HttpMethod.Put, "null", givenUp);

    /// <summary>
    /// Replaces the nodes at several paths below this one: all together, or none. Null deletes a node, and a
    /// <see cref="ServerValue"/> may stand anywhere.
    /// </summary>
    public Task UpdateAsync(IReadOnlyDictionary<string, object?> changes) =>
        WriteAsync(HttpMethod.Patch, ToJson(changes.ToDictionary(change => DataPath.FromGame(change.Key), change => change.Value)));

    /// <summary>
    /// Changes the node by what it holds now. The function runs again when somebody else wrote in between, so it may
    /// touch nothing but its argument. Ends normally when the function aborts.
    /// </summary>
    /// <returns>Whether a new value was written.</returns>
    public async Task<bool> TransactAsync(Func<DatabaseSnapshot, Transaction> change)
    {
        var hasWritten = false;
        await _connection.Writes.AddAsync(_path, async () => hasWritten = await TryAsync(change));
        return hasWritten;
    }

    /// <summary>
    /// Hands over the current value and then each new one, until the result is disposed of. The first may come before
    /// this returns, the others on any thread.
    /// </summary>
    /// <param name="onError">Hears why nothing more will come.</param>
    public IDisposable Listen(Action<DatabaseSnapshot> onValue, Action<DatabaseException>? onError = null) =>
        new ValueListener(_connection, _path, node => onValue(new DatabaseSnapshot(Key, node)), onError);

    /// <summary>What must be added to the device's clock to get the server's.</summary>
    public Task<TimeSpan> ReadServerTimeOffsetAsync() => _connection.ReadServerTimeOffsetAsync();

    private static string ToJson(object? value) => JsonSerializer.Serialize(value, ValueOptions);

    private Task WriteAsync(HttpMethod method, string json, CancellationToken givenUp = default) => _connection.Writes.AddAsync(_path, () =>
        _connection.ExchangeAsync(new DatabaseCall(method, _path)
        {
            Options = "print=silent",
            Body = Encoding.UTF8.GetBytes(json),
            MayRepeat = !json.Contains("\".sv\"") || !json.Contains("\"increment\""), // added twice is wrong
            GivenUp = givenUp,
        }));

    private async Task<bool> TryAsync(Func<DatabaseSnapshot, Transaction> change)
    {
        const int mostRounds = 25;
        var (body, tag) = await ReadTaggedAsync();
        for (var round = 0; round < mostRounds; round++)
        {
            var transaction = change(new DatabaseSnapshot(Key, DataJson.Parse(body)));
            if (!transaction.Commits)
                return false;

            var value = Encoding.UTF8.GetBytes(ToJson(transaction.Value));
            try
            {
                var answer = await _connection.ExchangeAsync(new DatabaseCall(HttpMethod.Put, _path)
                {
                    Body = value,
                    NeedsTag = tag,
                    MayRepeat = false,
                });
                if (answer.HasApplied)
                    return true;
                (body, tag) = (answer.Body, answer.Tag);
            }
            catch (DatabaseException lost) when (lost.Error is DatabaseError.Disconnected or DatabaseError.Unavailable)
            {
                (body, tag) = await ReadTaggedAsync();
                if (DataJson.Write(DataJson.Parse(body)) == DataJson.Write(DataJson.Parse(value)))
                    return true; // it arrived, only the answer was lost
            }
        }

        throw new DatabaseException(DatabaseError.OperationFailed, $"{Url} changes faster than it can be written");
    }

    private async Task<(byte[] Body, string? Tag)> ReadTaggedAsync()
    {
        var answer = await _connection.ExchangeAsync(new DatabaseCall(HttpMethod.Get, _path) { WantsTag = true });
        return (answer.Body, answer.Tag);
    }
}
