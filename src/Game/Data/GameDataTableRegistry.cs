using System.Collections.Frozen;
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

    private static readonly FrozenDictionary<string, (Type RowType, TableKind Kind)> Tables = Marked.Types<TableAttribute>()
        .Select(row => (Mark: row.GetCustomAttribute<TableAttribute>()!, Row: row))
        .ToFrozenDictionary(table => table.Mark.Key, table => (table.Row, table.Mark.Kind), StringComparer.OrdinalIgnoreCase);

    /// <summary>The tables of a published set. Those that only ship with the game are not among them.</summary>
    public static IReadOnlyList<string> TableKeys { get; } =
        [.. Tables.Where(table => table.Value.Kind is TableKind.Required or TableKind.Optional).Select(table => table.Key).Order(StringComparer.Ordinal)];

    public static bool Contains(string? tableKey) =>
        tableKey is not null && Tables.TryGetValue(tableKey, out var table) && table.Kind is TableKind.Required or TableKind.Optional;

    /// <summary>A table that only ships with the game. Its name must match to the letter.</summary>
    public static bool IsLocal(string? tableKey) =>
        tableKey is not null && Tables.TryGetValue(tableKey, out var table) && table.Kind == TableKind.Local
        && table.RowType.GetCustomAttribute<TableAttribute>()!.Key == tableKey;

    /// <summary>Older sets call the table of equipment otherwise.</summary>
    public static string? CanonicalTableKey(string? tableKey) =>
        EquipmentAlias.Equals(tableKey, StringComparison.OrdinalIgnoreCase) ? Equipment : tableKey;

    public static bool TryGetRowType(string? tableKey, [NotNullWhen(true)] out Type? rowType)
    {
        var isKnown = Tables.TryGetValue(CanonicalTableKey(tableKey) ?? "", out var table) && table.Kind != TableKind.Local;
        rowType = isKnown ? table.RowType : null;
        return isKnown;
    }

    public static HashSet<string> CreateKeySet() => new(TableKeys, StringComparer.OrdinalIgnoreCase);

    /// <summary>What a set of tables must hold, each once, to be complete: it may lack optional tables and have older ones.</summary>
    public static HashSet<string> CreateCompatibleKeySet(IEnumerable<string> incomingKeys)
    {
        var incoming = new HashSet<string>(incomingKeys, StringComparer.OrdinalIgnoreCase);
        var expected = CreateKeySet();
        foreach (var (key, (_, kind)) in Tables)
        {
            if (kind == TableKind.Optional && !incoming.Contains(key))
                expected.Remove(key);
            else if (kind == TableKind.Retired && incoming.Contains(key))
                expected.Add(key);
        }

        if (!incoming.Contains(Equipment) && incoming.Contains(EquipmentAlias))
        {
            expected.Remove(Equipment);
            expected.Add(EquipmentAlias);
        }

        return expected;
    }

    /// <summary>Whether a text reads as rows of the table.</summary>
    public static bool TryValidateTableJson(string tableKey, string? json, out string error)
    {
        error = "";
        if (!TryGetRowType(tableKey, out var rowType))
            error = $"Unknown Game Data table '{tableKey}'.";
        else if (string.IsNullOrWhiteSpace(json))
            error = $"Game Data table '{tableKey}' is empty.";
        else if (!TableText.TryRead(json, rowType, out var fault))
            error = fault is null ? $"Game Data table '{tableKey}' deserialized to null." : $"Game Data table '{tableKey}' is invalid. {fault}";
        return error.Length == 0;
    }
}
