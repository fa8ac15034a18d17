using System.Collections.Concurrent;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>The tables that ship with the game. Each is read once in a process and shared by all its games.</summary>
internal static class ShippedTables
{
    private static readonly LocalTxtGameDataSource Source = new();
    private static readonly ConcurrentDictionary<string, Lazy<object?>> Known = new(StringComparer.Ordinal);

    /// <summary>For what is made before any game runs, such as families of templates.</summary>
    public static IReadOnlyList<T> RowsOf<T>(string tableKey) where T : class, IGameData => ((Table<T>?)Find(typeof(T), tableKey))?.Rows ?? [];

    /// <summary>Null when there is no such text.</summary>
    public static object? Find(Type rowType, string tableKey) =>
        Known.GetOrAdd($"{tableKey}:{rowType}", _ => new Lazy<object?>(() => Table.Read(Source, rowType, tableKey))).Value;
}
