namespace Velmoor.Game.Missions.Records;

/// <summary>What dialogues were called in old saves.</summary>
internal static class LegacyDialogueKeys
{
    private const string MainMissionDialoguePrefix = "MainMission_";
    private const int MainMissionDialogueIdOffset = 1;

    /// <summary>The supper was told after the last mission, and has one of its own now.</summary>
    [SharedByAllGames]
    private static readonly Dictionary<string, string[]> Renamed = new()
    {
        ["MainMission_330_Call"] = ["MainMission_331_Start"],
        ["MainMission_330_End"] = ["MainMission_331_Home", "MainMission_331_Reached"],
    };

    /// <returns>Whether any had an old name.</returns>
    public static bool Rename(List<string> keys)
    {
        var old = keys.FindAll(Renamed.ContainsKey);
        keys.RemoveAll(Renamed.ContainsKey);
        keys.AddRange(old.SelectMany(static key => Renamed[key]).Except(keys).ToList());
        return old.Count > 0;
    }

    /// <summary>They number the dialogues of main missions one lower, from before a mission was put in front of the chain.</summary>
    public static List<string> ShiftLegacyMainMissionDialogueKeys(IEnumerable<string> keys) =>
        [.. keys.Where(static key => !string.IsNullOrWhiteSpace(key)).Select(Shift).Distinct(StringComparer.OrdinalIgnoreCase)];

    private static string Shift(string key)
    {
        var start = MainMissionDialoguePrefix.Length;
        var end = key.StartsWith(MainMissionDialoguePrefix, StringComparison.OrdinalIgnoreCase) ? key.IndexOf('_', start) : -1;
        return end >= 0 && int.TryParse(key[start..end], out var missionId) && missionId >= 0
            ? $"{key[..start]}{missionId + MainMissionDialogueIdOffset}{key[end..]}"
            : key;
    }
}
