using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Data.Checks;

/// <summary>
/// Finds every mistake in the tables. A wrong cell is told and left out, so that the rest can still be read and looked at.
/// </summary>
internal sealed class TableCheck
{
    private static readonly JsonSerializerOptions Rows = JsonFormat.Rows.Options;

    private readonly List<string> _mistakes = [];
    private readonly GameDataManager _tables = new();

    [ContentCheck]
    private static IEnumerable<string> FindMistakes()
    {
        var check = new TableCheck();
        check._tables.Initialize();
        foreach (var (key, rowType, isRequired) in GameDataTableRegistry.ReadTables)
            check.Read(key, rowType, isRequired);
        check.CheckCombat();
        foreach (var (key, rowType, _) in GameDataTableRegistry.ReadTables)
            check.CheckMeaning(key, rowType);
        check.CheckPlaces();
        return [.. check._mistakes, .. TermCheck.FindMistakes()];
    }

    private void Read(string tableKey, Type rowType, bool isRequired)
    {
        var file = FileOf(tableKey);
        var entries = new JsonArray();
        if (Content.Text(file) is not { } json)
        {
            if (isRequired)
                _mistakes.Add($"{file}: the game needs this table");
        }
        else
        {
            try
            {
                entries = JsonFormat.Rows.Read<JsonArray>(json) ?? [];
            }
            catch (Exception exception) when (exception is JsonException or InvalidOperationException)
            {
                _mistakes.Add(exception is JsonException mistake ? DesignFile.Mistake(file, mistake).Message : $"{file}: expected a list of rows");
            }
        }

        var table = rowType == typeof(KivBuffData) ? new Table<KivBuffData>(ReadBuffs(entries))
            : rowType == typeof(AbilityData) ? ReadAbilities(entries)
            : ReadRows(file, rowType, entries);
        _tables.Put(rowType, table);
    }

    private object ReadRows(string file, Type rowType, JsonArray entries)
    {
        var columns = Rows.GetTypeInfo(rowType).Properties.ToDictionary(column => column.Name);
        foreach (var entry in entries.OfType<JsonObject>())
        {
            foreach (var (name, cell) in entry.ToList())
            {
                if (columns.TryGetValue(name, out var column) && Fits(cell, column.PropertyType))
                    continue;
                Report(file, entry, name, cell?.ToJsonString() ?? "null", column is null ? "a column of this table" : WordFor(column.PropertyType));
                entry.Remove(name);
            }
        }

        var rows = Array.CreateInstance(rowType, 0);
        if (entries.Deserialize(rowType.MakeArrayType(), Rows) is Array read)
            rows = read;
        return Activator.CreateInstance(typeof(Table<>).MakeGenericType(rowType), rows)!;
    }

    private static bool Fits(JsonNode? cell, Type type)
    {
        try
        {
            cell.Deserialize(type, Rows);
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    private static string WordFor(Type type) => (Nullable.GetUnderlyingType(type) ?? type) switch
    {
        var flag when flag == typeof(bool) => "true or false",
        var whole when whole == typeof(int) || whole == typeof(long) => "a whole number",
        var number when number.IsPrimitive => "a number",
        { IsEnum: true } names => $"one of {string.Join(", ", Enum.GetNames(names))}",
        _ => "a text",
    };

    /// <summary>The rows of a buff are read together.</summary>
    private KivBuffData[] ReadBuffs(JsonArray entries) =>
    [
        .. entries.GroupBy(entry => entry?["Key"]?.ToString()).SelectMany(group =>
            Try(FileOf("BuffData"), () => BuffTable.Parse(new JsonArray([.. group.Select(row => row?.DeepClone())]).ToJsonString())) ?? []),
    ];

    private Table<AbilityData> ReadAbilities(JsonArray entries)
    {
        var hasCalls = entries.OfType<JsonObject>().Any(AbilityTable.IsRowOfCalls);
        var read = entries
            .Select(entry => Try(FileOf("AbilityData"), () => AbilityTable.Parse(new JsonArray(entry?.DeepClone()).ToJsonString(), hasCalls)))
            .ToList();
        _tables.Put(typeof(KivAbilityData), new Table<KivAbilityData>([.. read.SelectMany(rows => rows.Canonical ?? [])]));
        return new Table<AbilityData>([.. read.SelectMany(rows => rows.Legacy ?? [])]);
    }

    private void CheckCombat()
    {
        var validation = new CombatTableValidation(
            _tables.GetAllGameData<AbilityData>()!, _tables.GetAllGameData<KivAbilityData>()!, _tables.GetAllGameData<KivBuffData>()!, _tables.GetAllGameData<AttackData>());
        CheckNames("AbilityData", _tables.GetAllGameData<KivAbilityData>()!);
        TryEach("AbilityData", _tables.GetAllGameData<KivAbilityData>()!, validation.Check);
        TryEach("BuffData", _tables.GetAllGameData<KivBuffData>()!, validation.Check);
        TryEach("EquipmentAffixData", _tables.GetAllGameData<EquipmentAffixData>()!, row => EquipmentAffixTable.Validate(row, _tables));
        TryEach("EquipmentSetAffixData", _tables.GetAllGameData<EquipmentSetAffixData>()!, row => AffixGrantData.Validate(row, _tables));
        TryEach("SkillAffixData", _tables.GetAllGameData<SkillAffixData>()!, row => SkillAffixTable.Validate(row, _tables));
    }

    private void TryEach<T>(string tableKey, IEnumerable<T> rows, Action<T> check)
    {
        foreach (var row in rows)
        {
            Try(FileOf(tableKey), () =>
            {
                check(row);
                return row;
            });
        }
    }

    private T? Try<T>(string file, Func<T> read)
    {
        try
        {
            return read();
        }
        catch (Exception exception) when (exception is ArgumentException or InvalidOperationException or JsonException)
        {
            _mistakes.Add($"{file}: {exception.Message}");
            return default;
        }
    }

    /// <summary>Looks whether what the cells name is there.</summary>
    private void CheckMeaning(string tableKey, Type rowType)
    {
        var columns = rowType.GetProperties()
            .Select(column => (Column: column, Rule: column.GetCustomAttribute<ColumnAttribute>()))
            .Where(entry => entry.Rule is not null)
            .ToList();
        var rows = _tables.AllRowsOf(rowType);
        if (rowType != typeof(KivBuffData) && rowType != typeof(AbilityData)) // there several rows of one key belong together
            CheckNames(tableKey, rows);
        foreach (var row in rows)
        {
            foreach (var (column, rule) in columns)
                CheckCell(tableKey, row, column, rule!);
            if ((row as ICheckedRow)?.FindMistake() is { } mistake)
                _mistakes.Add($"{FileOf(tableKey)}, row \"{row.Key}\", {mistake}");
        }
    }

    /// <summary>Missions lead to the places of an area by their numbers.</summary>
    private void CheckPlaces()
    {
        var missionsByArea = _tables.GetAllGameData<MissionData>()!.ToLookup(mission => mission.AreaKey);
        _mistakes.AddRange([.. ContentCheck.TryEach(_tables.GetAllGameData<AreaData>()!, area =>
        {
            var places = DesignFile.Read<AreaFile>($"areas/{area.PrefabAddress}.json").Places.Length;
            foreach (var mission in missionsByArea[area.Key].Where(mission => mission.GPSPoint < 0 || mission.GPSPoint >= places))
                Report(FileOf("MissionData"), mission.Key, nameof(mission.GPSPoint), mission.GPSPoint.ToString(), $"one of the {places} places in {area.Key}");
        })]);
    }

    private void CheckNames(string tableKey, IEnumerable<IGameData> rows)
    {
        var ids = new HashSet<int>();
        var keys = new HashSet<string>();
        foreach (var row in rows)
        {
            if (!ids.Add(row.ID))
                Report(FileOf(tableKey), row.Key, "ID", row.ID.ToString(), "a number that no other row has");
            if (row.Key.Length == 0 || !keys.Add(row.Key))
                Report(FileOf(tableKey), row.Key, "Key", $"\"{row.Key}\"", "a name that no other row has");
        }
    }

    private void CheckCell(string tableKey, IGameData row, PropertyInfo column, ColumnAttribute rule)
    {
        var text = Convert.ToString(column.GetValue(row), System.Globalization.CultureInfo.InvariantCulture) ?? "";
        if (text.Length == 0)
            return;
        foreach (var entry in rule.IsList ? DelimitedStringParser.SplitEntries(text) : [text])
        {
            if (rule.Expect(entry) is { } expected)
                Report(FileOf(tableKey), row.Key, column.Name, column.PropertyType == typeof(string) ? $"\"{entry}\"" : entry, expected);
        }
    }

    private void Report(string file, JsonObject row, string column, string found, string expected) =>
        Report(file, row["Key"]?.ToString() ?? row["ID"]?.ToString() ?? "", column, found, expected);

    private void Report(string file, string row, string column, string found, string expected) =>
        _mistakes.Add($"{file}, row \"{row}\", {column}: found {found}, expected {expected}");

    private static string FileOf(string tableKey) => $"tables/{tableKey}.json";
}
