namespace Velmoor.Game.Save;

/// <summary>The records of the player's account, kept in memory.</summary>
public sealed class SaveHandler
{
    [ThreadStatic] private static SaveHandler? _instance;

    private readonly Dictionary<(Type, string), ISaveDataInstance> _records = [];

    public static SaveHandler Instance => _instance ??= new SaveHandler();

    /// <summary>Whether the account lies on the test server.</summary>
    public static bool IsUsingTestDatabase => false;

    public T? GetWithKey<T>(string key) where T : class, ISaveDataInstance => (T?)_records.GetValueOrDefault((typeof(T), key));

    public void Set<T>(T record) where T : class, ISaveDataInstance => _records[(typeof(T), record.KEY)] = record;
}
