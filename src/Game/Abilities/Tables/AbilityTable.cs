using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>
/// Reads the table of abilities, which is written in one of two forms: rows of calls ("canonical"), as the game ships it, or
/// the older rows of steps ("legacy"). A single row of calls makes it the former, and then every row must be one.
/// </summary>
public static class AbilityTable
{
    private static readonly string[] CallColumns = ["Triggers", "Conditions", "Effects"];
    private static readonly string[] Columns = ["ID", "Key", .. CallColumns];

    /// <summary>Gives the rows of the form that the table has, and none of the other. The first mistake throws.</summary>
    /// <param name="hasCalls">The text is a part of a table whose other rows are rows of calls.</param>
    public static (AbilityData[] Legacy, KivAbilityData[] Canonical) Parse(string json, bool hasCalls = false)
    {
        var entries = TableText.ReadCells(json)!
            .Select(entry => entry as JsonObject ?? throw new ArgumentException("AbilityData entries must be objects."))
            .ToList();
        if (!(hasCalls || entries.Any(IsRowOfCalls)))
            return (RowReader.Read<AbilityData>(json)!, []);

        foreach (var entry in entries)
            CheckColumns(entry);
        var rows = RowReader.Read<KivAbilityData>(json)!;
        var ids = new HashSet<int>();
        var keys = new HashSet<string>();
        foreach (var row in rows)
        {
            if (string.IsNullOrWhiteSpace(row.Key) || !ids.Add(row.ID) || !keys.Add(row.Key))
                throw new ArgumentException("Canonical AbilityData requires unique IDs and nonempty unique keys.");
            KivAbility.ValidateDefinition(row);
        }

        return ([], rows);
    }

    /// <summary>Whether there is an ability of this key, in either form.</summary>
    public static bool HasDefinition(GameDataManager store, string? key) =>
        !string.IsNullOrWhiteSpace(key)
        && (store.GetGameDataWithKey<KivAbilityData>(key) is not null || store.GetGameDataWithKey<AbilityData>(key) is not null);

    internal static bool IsRowOfCalls(JsonObject entry) => CallColumns.Any(entry.ContainsKey);

    private static void CheckColumns(JsonObject entry)
    {
        if (entry.FirstOrDefault(cell => !Columns.Contains(cell.Key)).Key is { } unexpected)
            throw new ArgumentException("Canonical AbilityData has unexpected column " + unexpected);
        foreach (var required in Columns[..2])
        {
            if (entry[required] is null)
                throw new ArgumentException("Canonical AbilityData is missing " + required);
        }
    }
}
