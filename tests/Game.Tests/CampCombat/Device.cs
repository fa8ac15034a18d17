using System.Collections.Concurrent;
using Velmoor.Game.Startup;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>A player's computer: a data folder, and a game on a thread of its own that does what it is told.</summary>
internal sealed class Device : IDisposable
{
    private readonly BlockingCollection<Action> _orders = [];
    private GameHost? _game;

    public string Folder { get; } = Directory.CreateTempSubdirectory("velmoor-camp").FullName;

    public Device() => new Thread(Obey) { IsBackground = true }.Start();

    /// <summary>Ends the game that runs, as a power cut does, and starts it again. A new account stands at mission 20.</summary>
    public void Start(EmbeddedServer server, DateTime now) => Order(() =>
    {
        Kill();
        _game = new GameHost(new GameOptions
        {
            StartUtc = now,
            DataFolder = Folder,
            Begin = _ => HostedServices.Connect(new ServiceSettings(), server: server),
        });
        Scene.Load("mission:20");
    }).GetAwaiter().GetResult();

    public Task Begin(Action<GameHost> deed) => Order(() => deed(_game!));

    public void Do(Action<GameHost> deed) => Begin(deed).GetAwaiter().GetResult();

    public T Ask<T>(Func<GameHost, T> question)
    {
        var answer = default(T);
        Do(game => answer = question(game));
        return answer!;
    }

    public void Dispose()
    {
        Order(Kill).GetAwaiter().GetResult();
        _orders.CompleteAdding();
        Directory.Delete(Folder, recursive: true);
    }

    private Task Order(Action deed)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _orders.Add(() =>
        {
            try
            {
                deed();
                done.SetResult();
            }
            catch (Exception failure)
            {
                done.SetException(failure);
            }
        });
        return done.Task;
    }

    private void Obey()
    {
        foreach (var order in _orders.GetConsumingEnumerable())
            order();
    }

    private void Kill()
    {
        if (_game is null)
            return;

        Line.IsOffline = true; // no last words reach the server
        _ = Record.Exception(_game.Dispose); // which it complains of
        _game = null;
    }
}
