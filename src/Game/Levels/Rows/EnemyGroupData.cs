using System.Globalization;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Levels.Rows;

/// <summary>A pack: which foes come together, and how many.</summary>
[Table("EnemyGroupData")]
public sealed class EnemyGroupData : IGameData, ICheckedRow
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Foes and how often each is drawn: "Wolf(2); Magpie(0.5)".</summary>
    [KeyOf(typeof(CharacterData), IsList = true)]
    public string EnemyGroup { get; init; } = "";

    /// <summary>Where the pack may appear.</summary>
    [KeyOf(typeof(AreaData), IsList = true)]
    public string Areas { get; init; } = "";

    /// <summary>Foes keep coming until theirs sums up to more than this.</summary>
    [Within(0)]
    public int MaxBioMass { get; init; }

    public int AdditionalEnemyLevel { get; init; }

    public bool IsValidForArea(string areaKey) =>
        DelimitedStringParser.SplitEntries(Areas).Contains(areaKey.Trim(), StringComparer.OrdinalIgnoreCase);

    /// <summary>The packs that may appear in an area, in the order of the table.</summary>
    public static List<EnemyGroupData> OfArea(string areaKey) =>
        [.. GameDataManager.Instance.GetAllGameData<EnemyGroupData>()!.Where(group => group.IsValidForArea(areaKey))];

    /// <summary>The foes of a pack. An entry that can't be read is reported and left out.</summary>
    public static List<EnemySpawnData> GetSpawnDatas(string? text)
    {
        var enemies = new List<EnemySpawnData>();
        foreach (var entry in DelimitedStringParser.SplitEntries(text))
        {
            if (!TryParse(entry, out var name, out var weight))
                continue;
            if (GameDataManager.Instance.GetGameDataWithKey<CharacterData>(name) is not { } character)
                Log.Error($"{name}Is Not Found in CharacterData Sheet.");
            else if (Enemy.FindTemplate(character) is not { } enemy)
                Log.Warning($"Enemy with name {name} not found in entry: {entry}");
            else
                enemies.Add(new EnemySpawnData(enemy, weight));
        }

        return enemies;
    }

    public string? FindMistake() => DelimitedStringParser.SplitEntries(EnemyGroup).Find(entry => !TryParse(entry, out _, out _)) is { } wrong
        ? $"EnemyGroup: found \"{wrong}\", expected a foe and its weight such as Wolf(2)"
        : null;

    private static bool TryParse(string entry, out string name, out float weight)
    {
        name = "";
        weight = 0f;
        var open = entry.IndexOf('(');
        var close = entry.IndexOf(')');
        if (open < 1 || close < open)
        {
            Log.Warning($"Invalid format in enemy group entry: {entry}");
            return false;
        }

        name = entry[..open].Trim();
        if (float.TryParse(entry.AsSpan(open + 1, close - open - 1), NumberStyles.Float, CultureInfo.InvariantCulture, out weight))
            return true;
        Log.Warning($"Invalid weight format in entry: {entry}");
        return false;
    }
}
