using QV.GameActors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Heroes.Rows;

/// <summary>What other stats a hero gains with an attribute: "Attack(10,Additive,3)" is 10 for every 3 points. Not in use.</summary>
[Table("HeroAttributeScalingData", IsLoadedAtStart = false)]
public sealed class HeroAttributeScalingData : IGameData
{
    /// <summary>The hero's.</summary>
    public int ID { get; init; }

    public string Key { get; init; } = "";
    public string Vitality { get; init; } = "";
    public string Strength { get; init; } = "";
    public string Dexterity { get; init; } = "";
    public string Intelligence { get; init; } = "";
    public string Agility { get; init; } = "";

    public static string GetAttributeScalingString(string attribute, int heroID)
    {
        var row = GameDataManager.Instance.GetGameDataWithID<HeroAttributeScalingData>(heroID);
        switch (attribute)
        {
            case "Vitality": return row?.Vitality ?? "";
            case "Strength": return row?.Strength ?? "";
            case "Dexterity": return row?.Dexterity ?? "";
            case "Intelligence": return row?.Intelligence ?? "";
            case "Agility": return row?.Agility ?? "";
            default:
                Log.Warning($"[AttributeScaling] Unknown primary attribute '{attribute}' for hero {heroID}. No secondary scaling applied.");
                return "";
        }
    }

    /// <summary>An entry that is not whole is left out.</summary>
    public static List<(string StatTag, int Value, CalculationType Type)> ExtratAttributeEntryToData(string? text)
    {
        var scaling = new List<(string, int, CalculationType)>();
        foreach (var entry in DelimitedStringParser.SplitEntries(text))
        {
            if (entry.Split('(') is not [var stat, var rest] || rest.TrimEnd(')').Split(',') is not [var amount, var type, ..] items)
                continue;
            var divisor = items.Length > 2 && int.TryParse(items[2], out var points) ? Math.Max(1, points) : 1;
            _ = int.TryParse(amount, out var value);
            scaling.Add((stat.Trim(), value / divisor, GameValue.GetCalculationType(type.Trim())));
        }

        return scaling;
    }
}
