using System.Net;
using System.Net.ServerSentEvents;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Velmoor.Services.Database;

/// <summary>Follows a node over a stream of its own, and takes up a broken one again.</summary>
internal sealed class ValueListener : IDisposable
{
    private static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(45); // the server says something every 30

    private readonly CancellationTokenSource _stop = new();
    private readonly DatabaseConnection _connection;
    private readonly string _path;
    private readonly Action<DataNode?> _onValue;
    private readonly Action<DatabaseException>? _onError;
    private readonly RetryDelay _retryDelay;
    private DataNode? _value;
    private string? _told;

    public ValueListener(DatabaseConnection connection, string path, Action<DataNode?> onValue, Action<DatabaseException>? onError)
    {
        _connection = connection;
        _path = path;
        _onValue = onValue;
        _onError = onError;
        _retryDelay = new RetryDelay(connection.Time);
        _ = FollowAsync();
    }

    public void Dispose() => SameThread.Run(_stop.Cancel);

    private async Task FollowAsync()
    {
        SameThread.FromHere();
        try
        {
            while (true)
            {
                try
                {
                    await ListenAsync();
                }
                catch (Exception line) when (!_stop.IsCancellationRequested
                    && line is HttpRequestException or IOException or OperationCanceledException or JsonException)
                {
                    // Lines break all the time. The next one begins with the whole value.
                }

                await _retryDelay.WaitAsync(_stop.Token);
            }
        }
        catch (OperationCanceledException) when (_stop.IsCancellationRequested)
        {
            // disposed of
        }
        catch (DatabaseException refusal)
        {
            _onError?.Invoke(refusal);
        }
    }

    private async Task ListenAsync()
    {
        using var silence = new CancellationTokenSource(LongestSilence, _connection.Time);
        using var line = CancellationTokenSource.CreateLinkedTokenSource(_stop.Token, silence.Token);
        using var answer = await _connection.OpenStreamAsync(_path, line.Token);
        if (answer.StatusCode == HttpStatusCode.Unauthorized)
            throw new DatabaseException(DatabaseError.PermissionDenied, "Permission denied");
        answer.EnsureSuccessStatusCode();

        await using var stream = await answer.Content.ReadAsStreamAsync(line.Token);
        await foreach (var news in SseParser.Create(stream).EnumerateAsync(line.Token))
        {
            silence.CancelAfter(LongestSilence);
            _retryDelay.Reset();
            _connection.HearServer();
            switch (news.EventType)
            {
                case "put":
                    Take(news.Data, isWhole: true);
                    break;
                case "patch":
                    Take(news.Data, isWhole: false);
                    break;
                case "cancel":
                    throw new DatabaseException(DatabaseError.PermissionDenied, news.Data);
                case "auth_revoked":
                    return; // the next line gets a new token
            }
        }
    }

    private void Take(string data, bool isWhole)
    {
        using var json = JsonDocument.Parse(data);
        var path = json.RootElement.GetProperty("path").GetString()!.Trim('/');
        var change = json.RootElement.GetProperty("data");
        if (isWhole)
        {
            _value = DataNode.Replace(_value, path, Read(change));
        }
        else
        {
            foreach (var entry in change.EnumerateObject())
                _value = DataNode.Replace(_value, DataPath.Join(path, entry.Name.Trim('/')), Read(entry.Value));
        }

        var text = DataJson.Write(_value);
        if (text == _told)
            return; // a new line repeats what we know
        _told = text;
        _onValue(_value);

        static DataNode? Read(JsonElement value) => DataJson.Parse(JsonMarshal.GetRawUtf8Value(value));
    }
}
