namespace Velmoor.Game.Missions.Records;

/// <summary>Old saves number the dialogues of main missions one lower, from before a mission was put in front of the chain.</summary>
internal static class LegacyDialogueKeys
{
    private const string MainMissionDialoguePrefix = "MainMission_";
    private const int MainMissionDialogueIdOffset = 1;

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
