using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>A table for those who don't know the class of its rows.</summary>
internal interface ITable
{
    IReadOnlyList<IGameData> AllRows { get; }
    IGameData? FindRow(string key);
}

/// <summary>The rows of one table in the order of its file. Of several rows with the same key or ID the first is found.</summary>
internal sealed class Table<T> : ITable where T : class, IGameData
{
    private readonly Dictionary<string, T> _byKey = new(StringComparer.Ordinal);
    private readonly Dictionary<int, T> _byID = [];

    public IReadOnlyList<T> Rows { get; }

    IReadOnlyList<IGameData> ITable.AllRows => Rows;

    public Table(T?[] rows)
    {
        Rows = rows.OfType<T>().ToList().AsReadOnly(); // a stray null in the file is no row
        foreach (var row in Rows)
        {
            _byKey.TryAdd(row.Key, row);
            _byID.TryAdd(row.ID, row);
        }
    }

    public T? WithKey(string key) => _byKey.GetValueOrDefault(key);
    public T? WithID(int id) => _byID.GetValueOrDefault(id);
    IGameData? ITable.FindRow(string key) => WithKey(key);
}

internal static class Table
{
    /// <summary>The table of a row class, or null when the source has no such text.</summary>
    public static object? Read(IGameDataSource source, Type rowType, string tableKey)
    {
        if (rowType == typeof(CombatDefinitions))
            return CombatDefinitions.Read(source);
        if (TableText.Find(source, tableKey) is not { } json)
            return null;
        var rows = rowType == typeof(KivBuffData) ? BuffTable.Parse(json) : RowReader.Read(json, rowType);
        return Of(rowType, rows ?? throw new JsonException($"{tableKey} is no list of rows."));
    }

    /// <param name="rows">An array of this class, or null for none.</param>
    public static object Of(Type rowType, Array? rows) =>
        Activator.CreateInstance(typeof(Table<>).MakeGenericType(rowType), rows ?? Array.CreateInstance(rowType, 0))!;
}
