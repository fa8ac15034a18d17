using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Data.Checks;

/// <summary>
/// Finds every mistake in the tables. A wrong cell is told and left out, so that the rest can still be read and looked at.
/// </summary>
internal sealed partial class TableCheck
{
    private readonly List<string> _mistakes = [];
    private readonly GameDataManager _tables = new();
    private readonly Dictionary<string, string> _placeOfAbility = [];
    private readonly List<(string File, string Key)> _unreadable = [];

    [ContentCheck(IsFirst = true)] // much is made from tables
    private static IEnumerable<string> FindMistakes()
    {
        var check = new TableCheck();
        check._tables.Initialize();
        foreach (var (key, rowType, isRequired) in GameDataTableRegistry.ReadTables)
            check.Read(key, rowType, isRequired);
        if (check._mistakes.Count > 0)
            ShippedTables.StandIn(check._tables);
        check.CheckCombat();
        foreach (var (key, rowType, _) in GameDataTableRegistry.ReadTables)
            check.CheckMeaning(key, rowType);
        check._mistakes.AddRange(new CombatNameCheck(check._tables, key => check._placeOfAbility[key]).FindMistakes());
        check.CheckKeysInCode();
        check.CheckPlaces();
        check._mistakes.RemoveAll(check.IsAboutUnreadableRow);
        if (check._mistakes.Count == 0)
            check._mistakes.AddRange(new MissionCheck(check._tables).FindMistakes());
        if (check._mistakes.Count == 0)
            check.CheckStart();
        return [.. TermCheck.FindMistakes(), .. check._mistakes]; // without its texts, much is missing in the tables
    }

    /// <summary>Of an ability whose row can't be read only the key is known.</summary>
    public static bool IsWhole(KivAbilityData ability) => ability.ID >= 0;

    private void Read(string tableKey, Type rowType, bool isRequired)
    {
        var file = FileOf(tableKey);
        var json = Content.Text(file);
        if (json is null && isRequired)
            _mistakes.Add($"{file}: the game needs this table");

        json = KeepRowsThatRead(file, json ?? "[]");
        var rows = Try(file, () => rowType == typeof(KivBuffData) ? ReadBuffs(file, json)
            : rowType == typeof(AbilityData) ? ReadAbilities(file, json)
            : ReadRows(file, json, rowType));
        _tables.Put(rowType, Table.Of(rowType, rows));
    }

    /// <summary>Of a row that can't be read its key stays, for whoever names it has made no mistake.</summary>
    private string KeepRowsThatRead(string file, string json)
    {
        try
        {
            JsonDocument.Parse(json, TableText.Leniency).Dispose();
            return json;
        }
        catch (JsonException mistake)
        {
            _mistakes.Add(DesignFile.Mistake(file, mistake).Message);
            return BrokenJson.KeepLinesThatRead(json, line =>
            {
                if (KeyInRow.Match(line) is not { Success: true } found)
                    return "";
                _unreadable.Add((file, found.Groups["key"].Value));
                return $$"""{ "ID": {{found.Groups["id"].Value}}, "Key": "{{found.Groups["key"].Value}}" }""";
            });
        }
    }

    private bool IsAboutUnreadableRow(string mistake) => _unreadable.Exists(row =>
        mistake.StartsWith(row.File, StringComparison.Ordinal) && (mistake.Contains($"\"{row.Key}\"") || mistake.Contains($"'{row.Key}'")));

    private Array? ReadRows(string file, string json, Type rowType)
    {
        var wrong = new List<WrongCell>();
        var rows = RowReader.Read(json, rowType, wrong);
        foreach (var cell in wrong)
            Report(file, ((IGameData)cell.Row).Key, cell.Column, cell.Found, cell.Expected);
        return rows;
    }

    /// <summary>The rows of a buff are read together.</summary>
    private KivBuffData[] ReadBuffs(string file, string json) =>
    [
        .. (TableText.ReadCells(json) ?? []).GroupBy(row => (row as JsonObject)?["Key"]?.ToString())
            .SelectMany(group => Try(file, () => BuffTable.Parse(TextOf(group))) ?? []),
    ];

    private AbilityData[] ReadAbilities(string file, string json)
    {
        var entries = TableText.ReadCells(json) ?? [];
        var hasCalls = entries.OfType<JsonObject>().Any(AbilityTable.IsRowOfCalls);
        var lines = TableText.FindLinesOfRows(json);
        var read = entries.Select(Read).ToList();
        _tables.Put(typeof(KivAbilityData), new Table<KivAbilityData>([.. read.SelectMany(rows => rows.Canonical ?? [])]));
        return [.. read.SelectMany(rows => rows.Legacy ?? [])];

        (AbilityData[]? Legacy, KivAbilityData[]? Canonical) Read(JsonNode? entry, int index)
        {
            var key = $"{(entry as JsonObject)?["Key"]}";
            var rows = Try(_placeOfAbility[key] = $"{file} line {lines[index]}, row \"{key}\"", () => AbilityTable.Parse(TextOf([entry]), hasCalls));
            return rows.Canonical is null && key.Length > 0
                ? (null, [new KivAbilityData { ID = -1 - index, Key = key }]) // not whole; but whoever names it has made no mistake
                : rows;
        }
    }

    private static string TextOf(IEnumerable<JsonNode?> rows) => new JsonArray([.. rows.Select(row => row?.DeepClone())]).ToJsonString();

    private void CheckCombat()
    {
        var abilities = _tables.GetAllGameData<KivAbilityData>()!;
        var buffs = _tables.GetAllGameData<KivBuffData>()!;
        var validation = new CombatTableValidation(
            _tables.GetAllGameData<AbilityData>()!, abilities, buffs, _tables.GetAllGameData<AttackData>());
        CheckNames("AbilityData", abilities);
        TryEach("AbilityData", abilities, validation.Check);
        TryEach("AbilityData", abilities, CombatTableValidation.CheckTemplates);
        TryEach("BuffData", buffs, validation.Check);
        TryEach("EquipmentAffixData", _tables.GetAllGameData<EquipmentAffixData>()!, row => EquipmentAffixTable.Validate(row, _tables));
        TryEach("EquipmentSetAffixData", _tables.GetAllGameData<EquipmentSetAffixData>()!, row => AffixGrantData.Validate(row, _tables));
        TryEach("SkillAffixData", _tables.GetAllGameData<SkillAffixData>()!, row => SkillAffixTable.Validate(row, _tables));
    }

    private void TryEach<T>(string tableKey, IEnumerable<T> rows, Action<T> check)
    {
        foreach (var row in rows)
        {
            Try(row is KivAbilityData ability ? _placeOfAbility[ability.Key] : FileOf(tableKey), () =>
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
        catch (Exception exception) when (exception is ArgumentException or InvalidOperationException or FormatException or JsonException)
        {
            _mistakes.Add(exception is JsonException mistake ? DesignFile.Mistake(file, mistake).Message : $"{file}: {exception.Message}");
            return default;
        }
    }

    /// <summary>Looks whether what the cells name is there.</summary>
    private void CheckMeaning(string tableKey, Type rowType)
    {
        var columns = rowType.GetProperties()
            .SelectMany(column => column.GetCustomAttributes<ColumnAttribute>().Select(rule => (Column: column, Rule: rule)))
            .ToList();
        var rows = _tables.AllRowsOf(rowType);
        if (rowType != typeof(KivBuffData) && rowType != typeof(AbilityData)) // there several rows of one key belong together
            CheckNames(tableKey, rows);
        foreach (var row in rows)
        {
            foreach (var (column, rule) in columns)
                CheckCell(tableKey, row, column, rule);
            if ((row as ICheckedRow)?.FindMistake() is { } mistake)
                _mistakes.Add($"{FileOf(tableKey)}, row \"{row.Key}\", {mistake}");
        }
    }

    /// <summary>What the code does for a row would silently end with the row's old name.</summary>
    private void CheckKeysInCode()
    {
        foreach (var constant in Marked.Fields<KeyOfAttribute>())
        {
            var key = (string)constant.GetRawConstantValue()!;
            if (constant.GetCustomAttribute<KeyOfAttribute>()!.Expect(key) is { } expected)
                _mistakes.Add($"{constant.DeclaringType!.Name}.{constant.Name} in the code: found \"{key}\", expected {expected}");
        }
    }

    /// <summary>Missions lead to the places of an area by their numbers.</summary>
    private void CheckPlaces()
    {
        var missionsByArea = _tables.GetAllGameData<MissionData>()!.ToLookup(mission => mission.AreaKey);
        _mistakes.AddRange([.. ContentCheck.TryEach(_tables.GetAllGameData<AreaData>()!, area =>
        {
            var file = $"areas/{area.PrefabAddress}.json";
            if (Content.Text(file) is null)
                return; // told at the row of the area
            var places = DesignFile.Read<AreaFile>(file).Places.Length;
            var expected = $"one of the {places} places in {area.Key}";
            foreach (var mission in missionsByArea[area.Key].Where(mission => mission.GPSPoint < 0 || mission.GPSPoint >= places))
                Report(FileOf("MissionData"), mission.Key, nameof(mission.GPSPoint), $"{mission.GPSPoint}", expected);
        })]);
    }

    /// <summary>What only shows when the game itself reads all tables, and stops its start.</summary>
    private void CheckStart() => Try("tables", () =>
    {
        var tables = new GameDataManager();
        tables.LoadAll();
        _mistakes.AddRange(tables.FindUnloadedTables().Select(key => $"{FileOf(key)}: GameDataManager.LoadAll never loads it"));
        return tables;
    });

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
        var text = Convert.ToString(column.GetValue(row)) ?? "";
        if (text.Length == 0)
            return;
        foreach (var entry in rule.EntriesOf(text))
        {
            if (rule.Expect(entry) is { } expected)
                Report(FileOf(tableKey), row.Key, column.Name, column.PropertyType == typeof(string) ? $"\"{entry}\"" : entry, expected);
        }
    }

    private void Report(string file, string row, string column, string found, string expected) =>
        _mistakes.Add($"{file}, row \"{row}\", {column}: found {found}, expected {expected}");

    private static string FileOf(string tableKey) => $"tables/{tableKey}.json";

    [GeneratedRegex("""
        "ID\W*(?<id>\d+).*"Key\W*(?<key>\w+)
        """)]
    private static partial Regex KeyInRow { get; }
}
