using System.Collections.Concurrent;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>
/// The tables of the running game. The start-up loads them once; from then on everybody finds their rows here, by key,
/// by ID or all of them. The rows themselves are read once in a process and shared by all games.
/// </summary>
public sealed class GameDataManager : Component
{
    private static readonly ConcurrentDictionary<(Type, string), Lazy<object?>> Shipped = new();

    [ThreadStatic] private static GameDataManager? _instance;

    private readonly Dictionary<Type, object> _tables = [];

    public static bool IsInitialized => _instance is not null;

    public static GameDataManager Instance =>
        _instance ?? throw new InvalidOperationException("The game's tables are not there yet: the start-up initialises them");

    /// <summary>Where the texts come from; without one, from the game's own content.</summary>
    public IGameDataSource? Source { get; set; }

    public Task PrepareAsync()
    {
        Initialize();
        return Task.CompletedTask;
    }

    /// <summary>Makes this the store that everybody asks.</summary>
    public void Initialize()
    {
        _instance = this;
        GetSource();
    }

    /// <summary>Reads a table that the game needs, unless it is loaded already, and gives its rows.</summary>
    public IReadOnlyList<T>? LoadGameData<T>(string tableKey, bool force = false) where T : class, IGameData
    {
        Log.Info($"LoadGameData: {typeof(T).Name}, ForceUpdate: {force}");
        if (force || !_tables.ContainsKey(typeof(T)))
        {
            var table = Read<T>(tableKey);
            if (table is null)
            {
                Log.Error($"Can't find NewGameData TXT export for {tableKey} in Resources.");
                throw new InvalidOperationException($"The game needs the table {tableKey}");
            }

            _tables[typeof(T)] = table;
        }

        return GetAllGameData<T>();
    }

    /// <summary>Reads a table that the game can do without: it is empty then.</summary>
    /// <param name="validate">Throws when the rows are wrong; then the table stays as it was.</param>
    public IReadOnlyList<T> LoadOptionalGameData<T>(string tableKey, Action<IReadOnlyList<T>>? validate = null) where T : class, IGameData
    {
        var table = Read<T>(tableKey) ?? new Table<T>([]);
        validate?.Invoke(table.Rows);
        _tables[typeof(T)] = table;
        return table.Rows;
    }

    /// <summary>The first row of exactly this key.</summary>
    public T? GetGameDataWithKey<T>(string? key) where T : class, IGameData => key is null ? null : TableOf<T>()?.WithKey(key);

    public T? GetGameDataWithID<T>(int id) where T : class, IGameData => TableOf<T>()?.WithID(id);

    /// <summary>All rows in the order of the file, or null when the table was never loaded.</summary>
    public IReadOnlyList<T>? GetAllGameData<T>() where T : class, IGameData =>
        _tables.TryGetValue(typeof(T), out var table) ? ((Table<T>)table).Rows : null;

    /// <summary>Forgets all tables.</summary>
    public void Clear() => _tables.Clear();

    private IGameDataSource GetSource()
    {
        if (Source is null)
        {
            Source = new LocalTxtGameDataSource();
            Log.Info("[GameData] Source: bundled NewGameData TXT exports (no Sheet or Hosting request).");
        }

        return Source;
    }

    private Table<T>? TableOf<T>() where T : class, IGameData
    {
        if (_tables.TryGetValue(typeof(T), out var table))
            return (Table<T>)table;
        Log.Error($"{typeof(T).Name} can't be found, use LoadGameData first");
        return null;
    }

    /// <summary>Null when there is no such text.</summary>
    private Table<T>? Read<T>(string tableKey) where T : class, IGameData =>
        GetSource() is LocalTxtGameDataSource shipped
            ? (Table<T>?)Shipped.GetOrAdd((typeof(T), tableKey), key => new Lazy<object?>(() => ReadText<T>(shipped, key.Item2))).Value
            : ReadText<T>(Source!, tableKey);

    private static Table<T>? ReadText<T>(IGameDataSource source, string tableKey) where T : class, IGameData =>
        source.TryGetText(tableKey, out var text) ? new Table<T>(TableText.Read<T>(TableText.Normalize(tableKey, text))) : null;
}
