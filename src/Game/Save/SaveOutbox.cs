using System.Text.Json.Nodes;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// Sends an account's changes, one update after another. What changes within a frame arrives together or not at all, so
/// nobody ever pays and gets nothing. While an update is on its way the next one grows, and holds the newest values only.
/// </summary>
/// <param name="services">Know where to work, so that no frame waits.</param>
/// <param name="send">Replaces nodes of the account by path, all of them or none. Null deletes.</param>
internal sealed class SaveOutbox(ServiceHost services, Func<IReadOnlyDictionary<string, JsonNode?>, Task> send)
{
    private readonly Lock _gate = new();
    private readonly WorkLine<Dictionary<string, JsonNode?>?> _line = new(services.Start); // null: nothing may join
    private readonly Dictionary<string, JsonNode?> _refused = [];
    private Dictionary<string, JsonNode?> _frame = []; // belongs to the game's thread

    /// <summary>Sends a change together with the others of this frame. A refused one gets its next chance with a flush.</summary>
    public void Add(string path, JsonNode? value)
    {
        if (_frame.Count == 0)
            MainThreadQueue.Post(CloseFrame);
        _frame[path] = value;
    }

    /// <summary>Sends changes by themselves, all or none. A failure is the caller's.</summary>
    public Task CommitAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        CloseFrame();
        return _line.AddAsync(null, () => SendAsync(changes));
    }

    /// <summary>Comes back once all earlier changes are sent. Later ones wait until the result is disposed of.</summary>
    public async Task<IDisposable> HoldAsync()
    {
        CloseFrame();
        var hold = new Hold();
        _ = _line.AddAsync(null, hold.StayAsync);
        await hold.Turn.Task;
        return hold;
    }

    /// <summary>
    /// Waits until all earlier changes are sent, and tries again what was refused. It needs no help of the game's thread,
    /// which stands still at the end of a game.
    /// </summary>
    /// <param name="givesUp">Forgets what was refused: the account has gone on without it.</param>
    /// <returns>The paths that were refused again.</returns>
    public async Task<IReadOnlyList<string>> FlushAsync(bool givesUp)
    {
        SameThread.FromHere();
        CloseFrame();
        await _line.AddAsync(null, givesUp ? ForgetRefusedAsync : RepeatRefusedAsync);
        lock (_gate)
            return [.. _refused.Keys];
    }

    private void CloseFrame()
    {
        if (_frame.Count == 0)
            return;

        var changes = _frame;
        _frame = [];
        if (!_line.TryJoinLast(Join))
            _ = _line.AddAsync(changes, () => SendOrKeepAsync(changes));

        bool Join(Dictionary<string, JsonNode?>? growing)
        {
            if (growing is null)
                return false;
            foreach (var (path, value) in changes)
                growing[path] = value;
            return true;
        }
    }

    private async Task SendAsync(IReadOnlyDictionary<string, JsonNode?> changes)
    {
        await send(changes);
        lock (_gate)
        {
            foreach (var path in changes.Keys)
                _refused.Remove(path);
        }
    }

    /// <summary>One bad record must not keep the others from being saved, so after a refusal each goes alone.</summary>
    private async Task SendOrKeepAsync(Dictionary<string, JsonNode?> changes)
    {
        try
        {
            await SendAsync(changes);
            return;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied) // concerns the whole account
        {
            Keep(changes, refusal);
            return;
        }
        catch (Exception refusal)
        {
            Log.Warning($"{changes.Count} changes of the account were refused together: {refusal.Message}");
        }

        foreach (var (path, value) in changes)
        {
            var change = new Dictionary<string, JsonNode?> { [path] = value };
            try
            {
                await SendAsync(change);
            }
            catch (Exception refusal)
            {
                Keep(change, refusal);
            }
        }
    }

    private void Keep(Dictionary<string, JsonNode?> changes, Exception refusal)
    {
        Log.Error($"Firebase write failed for path '{string.Join("', '", changes.Keys)}': {refusal.Message}");
        lock (_gate)
        {
            foreach (var (path, value) in changes)
                _refused[path] = value;
        }
    }

    private Task RepeatRefusedAsync()
    {
        Dictionary<string, JsonNode?> refused;
        lock (_gate)
            refused = new(_refused);
        return refused.Count == 0 ? Task.CompletedTask : SendOrKeepAsync(refused);
    }

    private Task ForgetRefusedAsync()
    {
        lock (_gate)
            _refused.Clear();
        return Task.CompletedTask;
    }

    private sealed class Hold : IDisposable
    {
        private readonly TaskCompletionSource _end = new(TaskCreationOptions.None);

        public TaskCompletionSource Turn { get; } = new(TaskCreationOptions.None);

        public Task StayAsync()
        {
            Turn.TrySetResult();
            return _end.Task;
        }

        public void Dispose() => SameThread.Run(() => _end.TrySetResult());
    }
}
