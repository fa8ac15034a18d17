using System.Text.Json;
using Velmoor.Engine.Json;

namespace QV.GameData;

/// <summary>
/// The framework's own tables, for a user who brings none. A game with tables of its own hands its rows over instead,
/// and then there is no instance.
/// </summary>
public sealed class GameDataManager
{
    [ThreadStatic] private static GameDataManager? _instance;

    private readonly Dictionary<Type, Array> _tables = [];
    private IGameDataSource? _source;

    public static GameDataManager? Instance => _instance;

    /// <summary>Gives a source to stores that were made without one.</summary>
    [field: ThreadStatic]
    public static Func<IGameDataSource?>? DefaultSourceFactory { get; set; }

    /// <summary>Serves rows to tools that show them without loading any table.</summary>
    [field: ThreadStatic]
    public static IGameDataPreviewProvider? PreviewProvider { get; set; }

    public GameDataManager() { }

    public GameDataManager(IGameDataSource source)
    {
        ArgumentNullException.ThrowIfNull(source);
        _source = source;
    }

    /// <summary>Makes this the store that everybody asks, unless there is one.</summary>
    public void Initialize()
    {
        _instance ??= this;
        if (_instance != this)
        {
            GameDataDiagnostics.ReportError(
                "Multiple instances of GameDataManager detected! This may cause unexpected behavior. Please ensure only one instance of GameDataManager exists.");
        }
    }

    public void Shutdown()
    {
        Clear();
        if (_instance == this)
            _instance = null;
    }

    public void Clear() => _tables.Clear();

    /// <summary>Reads a table once; null when the source has no such text.</summary>
    public T[]? LoadGameData<T>(string path, bool force = false) where T : class, IGameData => (T[]?)LoadGameData(path, typeof(T), force);

    /// <summary>Reads a table once, and gives one of its rows.</summary>
    public T? LoadGameData<T>(string path, int id, bool force = false) where T : class, IGameData
    {
        LoadGameData<T>(path, force);
        return GetGameDataWithID<T>(id);
    }

    /// <inheritdoc cref="LoadGameData{T}(string, bool)"/>
    public Array? LoadGameData(string path, Type gameDataType, bool force = false)
    {
        ArgumentNullException.ThrowIfNull(gameDataType);
        if (!typeof(IGameData).IsAssignableFrom(gameDataType))
            throw new ArgumentException($"{gameDataType.Name} must implement IGameData.", nameof(gameDataType));
        if (force || !_tables.ContainsKey(gameDataType))
        {
            if (GetJsonString(path) is not { } text || RowReader.Read(text, gameDataType) is not { } rows)
                return null;
            _tables[gameDataType] = rows;
        }

        return (Array)_tables[gameDataType].Clone();
    }

    /// <summary>Reads the table of the row class with this name.</summary>
    public bool LoadGameData(string path, bool force = false)
    {
        if (ResolveGameDataType(path) is { } rowType)
            return LoadGameData(path, rowType, force) is not null;
        GameDataDiagnostics.ReportError($"{path} does not match any loaded game data type.");
        return false;
    }

    public T[]? GetAllGameData<T>() where T : class, IGameData => (T[]?)_tables.GetValueOrDefault(typeof(T))?.Clone();

    /// <summary>The first row of exactly this key.</summary>
    public T? GetGameDataWithKey<T>(string key) where T : class, IGameData => Array.Find(RowsOf<T>(), row => row?.Key == key);

    public T? GetGameDataWithID<T>(int id) where T : class, IGameData => Array.Find(RowsOf<T>(), row => row?.ID == id);

    public static IGameData[]? GetPreviewGameData(Type rowType) => PreviewProvider?.GetRows(rowType);

    public static T[]? GetAllPreviewGameData<T>() where T : class, IGameData => GetPreviewGameData(typeof(T))?.Cast<T>().ToArray();

    public static T? GetPreviewGameDataWithID<T>(int id) where T : class, IGameData =>
        GetAllPreviewGameData<T>()?.FirstOrDefault(row => row.ID == id);

    public static T? GetPreviewGameDataWithKey<T>(string? key) where T : class, IGameData =>
        string.IsNullOrWhiteSpace(key) ? null : GetAllPreviewGameData<T>()?.FirstOrDefault(row => row.Key == key);

    public static void ClearPreviewGameDataCache() => PreviewProvider?.Clear();

    /// <summary>Whether a text holds rows of the class with this name, each with a key and an ID of its own.</summary>
    public static bool TryValidateGameDataArray(string gameDataName, string json, out string error)
    {
        error = FindFault(gameDataName, json) ?? "";
        return error.Length == 0;
    }

    private static string? FindFault(string name, string json)
    {
        if (ResolveGameDataType(name) is not { } rowType)
            return $"{name} does not match any loaded game data type.";
        try
        {
            if (RowReader.Read(json, rowType) is not IGameData?[] { Length: > 0 } rows)
                return $"{name} contains no rows.";
            var ids = new HashSet<int>();
            foreach (var (index, row) in rows.Index())
            {
                if (row is null)
                    return $"{name} contains an invalid row at index {index}.";
                if (string.IsNullOrWhiteSpace(row.Key))
                    return $"{name} contains a row with no Key at index {index}.";
                if (!ids.Add(row.ID))
                    return $"{name} contains duplicate ID {row.ID}.";
            }

            return null;
        }
        catch (JsonException exception)
        {
            return exception.GetBaseException().Message;
        }
    }

    private static Type? ResolveGameDataType(string name) => Marked.Assemblies
        .SelectMany(assembly => assembly.GetTypes())
        .FirstOrDefault(type => type.Name == name && !type.IsAbstract && typeof(IGameData).IsAssignableFrom(type));

    private string? GetJsonString(string path)
    {
        _source ??= DefaultSourceFactory?.Invoke()
            ?? throw new InvalidOperationException("No GameData source configured. Inject IGameDataSource or configure the host source factory.");
        if (_source.TryGetText(path, out var text))
            return string.IsNullOrWhiteSpace(text) ? null : text;
        GameDataDiagnostics.ReportError($"Cannot find GameData table '{path}' in the configured source.");
        return null;
    }

    /// <summary>A null in the text stays a null in the table.</summary>
    private T?[] RowsOf<T>() where T : class, IGameData
    {
        if (_tables.TryGetValue(typeof(T), out var rows))
            return (T[])rows;
        GameDataDiagnostics.ReportError($"{typeof(T).Name} can't be found, use LoadGameData first");
        return [];
    }
}
