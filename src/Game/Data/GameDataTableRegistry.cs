using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using System.Text.Json;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Data;

/// <summary>
/// Which tables there are, and the row class of each. Row classes register themselves with <see cref="TableAttribute"/>.
/// Names of tables ignore case.
/// </summary>
public static class GameDataTableRegistry
{
    private const string Equipment = "EquipmentData";
    private const string EquipmentAlias = "UniqueEquipmentData";

    [SharedByAllGames]
    private static readonly Dictionary<string, Entry> Tables = ReadAll();

    /// <summary>The tables of a published set. Those that only ship with the game are not among them.</summary>
    public static IReadOnlyList<string> TableKeys { get; } =
        Tables.Values.Where(table => table.IsPublished).Select(table => table.Key).Order(StringComparer.Ordinal).ToList().AsReadOnly();

    /// <summary>All tables that the game reads.</summary>
    internal static IEnumerable<(string Key, Type RowType, bool IsRequired)> ReadTables =>
        Tables.Values.Where(table => table.Kind != TableKind.Retired).Select(table => (table.Key, table.RowType, table.Kind == TableKind.Required));

    public static bool Contains(string? tableKey) =>
        tableKey is not null && Tables.TryGetValue(tableKey, out var table) && table.IsPublished;

    /// <summary>A table that only ships with the game. Its name is case-sensitive.</summary>
    public static bool IsLocal(string? tableKey) =>
        tableKey is not null && Tables.TryGetValue(tableKey, out var table) && table.Kind == TableKind.Local && table.Key == tableKey;

    /// <summary>Older sets have another name for the equipment table.</summary>
    public static string? CanonicalTableKey(string? tableKey) =>
        EquipmentAlias.Equals(tableKey, StringComparison.OrdinalIgnoreCase) ? Equipment : tableKey;

    public static bool TryGetRowType(string? tableKey, [NotNullWhen(true)] out Type? rowType)
    {
        rowType = Tables.TryGetValue(CanonicalTableKey(tableKey) ?? "", out var table) && table.Kind != TableKind.Local ? table.RowType : null;
        return rowType is not null;
    }

    public static HashSet<string> CreateKeySet() => new(TableKeys, StringComparer.OrdinalIgnoreCase);

    /// <summary>What a set of tables must hold, each once, to be complete: it may lack optional tables and have older ones.</summary>
    public static HashSet<string> CreateCompatibleKeySet(IEnumerable<string> incomingKeys)
    {
        var incoming = new HashSet<string>(incomingKeys, StringComparer.OrdinalIgnoreCase);
        var expected = CreateKeySet();
        foreach (var table in Tables.Values)
        {
            if (table.Kind == TableKind.Optional && !incoming.Contains(table.Key))
                expected.Remove(table.Key);
            else if (table.Kind == TableKind.Retired && incoming.Contains(table.Key))
                expected.Add(table.Key);
        }

        if (!incoming.Contains(Equipment) && incoming.Contains(EquipmentAlias))
        {
            expected.Remove(Equipment);
            expected.Add(EquipmentAlias);
        }

        return expected;
    }

    /// <summary>Whether a complete set can have so many tables.</summary>
    internal static bool CanBeComplete(int tableCount) =>
        tableCount >= Tables.Values.Count(table => table.Kind == TableKind.Required)
        && tableCount <= Tables.Values.Count(table => table.Kind != TableKind.Local);

    /// <summary>Whether a text can be read as the rows of this table.</summary>
    public static bool TryValidateTableJson(string? tableKey, string? json, [NotNullWhen(false)] out string? error)
    {
        error = FindFault(tableKey, json);
        return error is null;
    }

    private static string? FindFault(string? tableKey, string? json)
    {
        if (!TryGetRowType(tableKey, out var rowType))
            return $"Unknown Game Data table '{tableKey}'.";
        if (string.IsNullOrWhiteSpace(json))
            return $"Game Data table '{tableKey}' is empty.";
        try
        {
            return RowReader.Read(json, rowType) is null ? $"Game Data table '{tableKey}' deserialized to null." : null;
        }
        catch (JsonException exception)
        {
            return $"Game Data table '{tableKey}' is invalid. {exception.Message}";
        }
    }

    private static Dictionary<string, Entry> ReadAll()
    {
        var tables = new Dictionary<string, Entry>(StringComparer.OrdinalIgnoreCase);
        foreach (var rowType in Marked.Types<TableAttribute>())
        {
            var mark = rowType.GetCustomAttribute<TableAttribute>()!;
            tables.Add(mark.Key, new Entry(mark.Key, rowType, mark.Kind));
        }

        return tables;
    }

    private sealed record Entry(string Key, Type RowType, TableKind Kind)
    {
        public bool IsPublished => Kind is TableKind.Required or TableKind.Optional;
    }
}
