using Velmoor.Engine.Json;

namespace QV.GameData;

/// <summary>
/// The framework's own tables, for a user who brings none. A game with tables of its own hands its rows over instead,
/// and then there is no instance.
/// </summary>
public sealed class GameDataManager(IGameDataSource source)
{
    [ThreadStatic] private static GameDataManager? _instance;

    private readonly Dictionary<Type, IGameData[]> _tables = [];

    public static GameDataManager? Instance => _instance;

    /// <summary>Makes this the store that everybody asks, unless there is one.</summary>
    public void Initialize() => _instance ??= this;

    public void Shutdown()
    {
        Clear();
        if (_instance == this)
            _instance = null;
    }

    public void Clear() => _tables.Clear();

    /// <summary>Reads a table once; null when the source has no such text.</summary>
    public T[]? LoadGameData<T>(string path, bool force = false) where T : class, IGameData
    {
        if ((force || !_tables.ContainsKey(typeof(T))) && source.TryGetText(path, out var text)
            && JsonFormat.Rows.Read<T[]>(text) is { } rows)
            _tables[typeof(T)] = [.. rows];
        return GetAllGameData<T>();
    }

    public T[]? GetAllGameData<T>() where T : class, IGameData =>
        _tables.TryGetValue(typeof(T), out var rows) ? rows.Cast<T>().ToArray() : null;

    /// <summary>The first row of exactly this key.</summary>
    public T? GetGameDataWithKey<T>(string key) where T : class, IGameData =>
        _tables.TryGetValue(typeof(T), out var rows) ? (T?)Array.Find(rows, row => row.Key == key) : null;

    public T? GetGameDataWithID<T>(int id) where T : class, IGameData =>
        _tables.TryGetValue(typeof(T), out var rows) ? (T?)Array.Find(rows, row => row.ID == id) : null;
}
