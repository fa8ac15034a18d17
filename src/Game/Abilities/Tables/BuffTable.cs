using System.Collections.Immutable;
using System.Globalization;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using static Velmoor.Game.Abilities.Tables.BuffCells;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>
/// Reads the table of buffs. Rows of one key are one buff: what concerns it as a whole is written on any of its rows, and
/// each row may change one stat. Tables of earlier forms still read; a table without any column of these forms holds the
/// game's own rows as they are.
/// </summary>
public static class BuffTable
{
    /// <summary>Starts the keys of rows that the game makes for itself.</summary>
    public const string PrivatePrefix = "$Buff:";

    /// <summary>The columns that designers write today.</summary>
    public static IReadOnlyList<string> Columns { get; } =
    [
        "ID", "Key", "Duration", "MaxStacks", "OnDurationExpired", "InitialStacks", "OnReApply", "StatusEffect", "TickInterval",
        "TickEffects", "IconPath", "Visuals", "Display", "StatTag", "CalculationType", "Value", "AnimationSpeedPercent",
    ];

    /// <summary>The names of all statuses, which everybody asks here. How one works is written in its rows.</summary>
    public static ImmutableArray<string> Statuses { get; } = ["Bleed", "Poison", "Ignite", "Stun", "Freeze", "Frost", "Fear", "Chill", "Slow"];

    private static readonly string[] StackingColumns = [.. Columns.Except(["OnDurationExpired", "InitialStacks"]), "Stacking"];
    private static readonly string[] EffectColumns = [.. StackingColumns.Except(["StatusEffect"]), "Effects", "EffectValue"];

    private static readonly string[] PreviousColumns =
        ["ID", "Key", "Duration", "MaxStacks", "Stacking", "Reapply", "Effects", "TickInterval", "TickEffects", "IconPath", "Visuals", "Display"];

    /// <summary>The other columns belong to the whole buff.</summary>
    private static readonly string[] RowColumns = ["StatusEffect", "ID", "Key", "Effects", "EffectValue", "StatTag", "CalculationType", "Value"];

    /// <summary>The first mistake throws and names its row.</summary>
    public static KivBuffData[] Parse(string json)
    {
        var rows = TableText.ReadCells(json) ?? throw new ArgumentException("BuffData must be an array.");
        if (!Has("OnDurationExpired", "StatusEffect", "Effects", "Stacking", "Reapply", "OnReApply"))
            return RowReader.Read<KivBuffData>(json)!;

        var isPrevious = Has("Reapply");
        var hasStatus = Has("StatusEffect");
        var isCurrent = Has("OnDurationExpired", "InitialStacks");
        Require(!isPrevious || !Has("OnReApply", "EffectValue", "StatusEffect"), "Cannot mix previous Reapply and current OnReApply/EffectValue schemas");
        Require(!hasStatus || !Has("Effects", "EffectValue"), "Cannot mix StatusEffect with historical Effects/EffectValue columns");
        Require(
            !isCurrent || !Has("Stacking", "Reapply", "Effects", "EffectValue"),
            "Cannot mix OnDurationExpired with historical Stacking/Reapply/Effects columns");

        var translation = new BuffTranslation
        {
            Form = isCurrent ? BuffTableForm.Current : isPrevious ? BuffTableForm.Previous : BuffTableForm.Stacking,
            Columns = isCurrent ? Columns : isPrevious ? PreviousColumns : hasStatus ? StackingColumns : EffectColumns,
            HasStatColumns = hasStatus || Has("CalculationType", "StatTag", "Value", "AnimationSpeedPercent"),
        };
        if (!isPrevious)
            ShareSettings(rows, translation);
        foreach (var row in rows)
            translation.Add(row);
        return RowReader.Read<KivBuffData>(translation.Output.ToJsonString())!;

        bool Has(params string[] columns) => rows.OfType<JsonObject>().Any(row => columns.Any(row.ContainsKey));
    }

    /// <summary>Runs what may fail for one key, and names the key in the error.</summary>
    internal static void Naming(string key, Action action)
    {
        try
        {
            action();
        }
        catch (Exception exception) when (exception is ArgumentException or FormatException or OverflowException)
        {
            throw new ArgumentException($"BuffData '{key}': {exception.Message}", exception);
        }
    }

    /// <summary>Copies what one row says about the whole buff to its other rows.</summary>
    private static void ShareSettings(JsonArray rows, BuffTranslation translation)
    {
        foreach (var row in rows)
        {
            Require(row is JsonObject, "BuffData rows must be objects");
            var key = row.Cell("Key");
            Require(key.Length > 0, "BuffData requires a nonempty Key");
            var unexpected = row.AsObject().FirstOrDefault(cell => !translation.Columns.Contains(cell.Key)).Key;
            Require(unexpected is null, $"BuffData '{key}': unexpected column {unexpected}");
        }

        foreach (var group in rows.GroupBy(row => row.Cell("Key"), row => row!))
        {
            Naming(group.Key, () =>
            {
                foreach (var column in translation.Columns.Except(RowColumns))
                    Share(column, [.. group]);
                translation.AddGroup(group.Key, group);
            });
        }
    }

    private static void Share(string column, List<JsonNode> group)
    {
        var written = group.Select(row => row.Cell(column)).Where(cell => cell.Length > 0).ToList();
        Require(written.Select(cell => NormalizeMetadata(column, cell)).Distinct().Count() <= 1, "Conflicting group setting " + column);
        foreach (var row in group)
        {
            if (written.Count > 0)
                row[column] = written[^1];
        }
    }

    /// <summary>5 and 5.0 say the same, and so do selections in another order.</summary>
    private static string NormalizeMetadata(string column, string cell)
    {
        if (column == "OnReApply")
            return string.Join(';', Selections(cell).Order(StringComparer.Ordinal));
        return float.TryParse(cell, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number.ToString() : cell;
    }
}

internal enum BuffTableForm
{
    Previous,
    Stacking,
    Current,
}
