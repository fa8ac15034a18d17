using System.Collections.Concurrent;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>The tables that ship with the game. Each is read once in a process and shared by all its games.</summary>
internal static class ShippedTables
{
    private static readonly LocalTxtGameDataSource Source = new();
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, Lazy<object?>> Known = new(StringComparer.Ordinal);

    /// <summary>For what is made before any game runs, such as families of templates.</summary>
    public static IReadOnlyList<T> RowsOf<T>(string tableKey) where T : class, IGameData => ((Table<T>?)Find(typeof(T), tableKey))?.Rows ?? [];

    /// <summary>
    /// What the first game of a process waits for. Abilities and buffs take as long as all other tables, so they are read on
    /// another thread meanwhile.
    /// </summary>
    public static void ReadAll()
    {
        if (Known.ContainsKey(NameOf(typeof(CombatDefinitions), "")))
            return;
        Task.Run(() => Find(typeof(CombatDefinitions), ""));
        foreach (var (key, rowType, _) in GameDataTableRegistry.ReadTables)
        {
            if (rowType != typeof(AbilityData) && rowType != typeof(KivBuffData))
                Find(rowType, key);
        }
    }

    /// <summary>Null when there is no such text.</summary>
    public static object? Find(Type rowType, string tableKey) =>
        Known.GetOrAdd(NameOf(rowType, tableKey), _ => new Lazy<object?>(() => Table.Read(Source, rowType, tableKey))).Value;

    /// <summary>What could be read of tables with mistakes, so that <c>--check</c> goes on with the rest.</summary>
    public static void StandIn(GameDataManager tables)
    {
        foreach (var (key, rowType, _) in GameDataTableRegistry.ReadTables)
            Put(rowType, key, tables.TableOf(rowType));
        Put(typeof(CombatDefinitions), "", new CombatDefinitions(
            (Table<AbilityData>)tables.TableOf(typeof(AbilityData)),
            (Table<KivAbilityData>)tables.TableOf(typeof(KivAbilityData)),
            (Table<KivBuffData>)tables.TableOf(typeof(KivBuffData))));

        static void Put(Type rowType, string tableKey, object table) => Known[NameOf(rowType, tableKey)] = new Lazy<object?>(table);
    }

    private static string NameOf(Type rowType, string tableKey) => $"{tableKey}:{rowType}";
}
